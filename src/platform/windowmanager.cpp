#include "windowmanager.h"

#include "x11connection.h"

#include <QWindow>

#include <cstring>

namespace {

xcb_atom_t atom(xcb_connection_t *connection, const char *name)
{
    const auto cookie = xcb_intern_atom(connection, false, uint16_t(std::strlen(name)), name);
    auto *reply = xcb_intern_atom_reply(connection, cookie, nullptr);
    const xcb_atom_t result = reply ? reply->atom : xcb_atom_t(XCB_ATOM_NONE);
    std::free(reply);
    return result;
}

} // namespace

void bringToFront(QWindow &window)
{
    window.raise();
    window.requestActivate();
    xcb_connection_t *connection = x11Connection();
    if (!connection)
        return;

    // GNOME refuses that to a program which was last used before the one in front, such as the file
    // manager that opens a picture. So this also asks as a task bar does for its user.
    constexpr uint32_t kTaskBar = 2;
    constexpr uint32_t kNow = 0;
    xcb_client_message_event_t event{};
    event.response_type = XCB_CLIENT_MESSAGE;
    event.format = 32;
    event.window = xcb_window_t(window.winId());
    event.type = atom(connection, "_NET_ACTIVE_WINDOW");
    event.data.data32[0] = kTaskBar;
    event.data.data32[1] = kNow;
    const xcb_window_t root = xcb_setup_roots_iterator(xcb_get_setup(connection)).data->root;
    xcb_send_event(connection, false, root,
                   XCB_EVENT_MASK_SUBSTRUCTURE_NOTIFY | XCB_EVENT_MASK_SUBSTRUCTURE_REDIRECT,
                   reinterpret_cast<const char *>(&event));
    xcb_flush(connection);
}

void preferDarkTitleBar(WId window)
{
    xcb_connection_t *connection = x11Connection();
    if (!connection)
        return;
    constexpr char kVariant[] = "dark";
    xcb_change_property(connection, XCB_PROP_MODE_REPLACE, xcb_window_t(window),
                        atom(connection, "_GTK_THEME_VARIANT"), atom(connection, "UTF8_STRING"), 8,
                        sizeof kVariant - 1, kVariant);
    xcb_flush(connection);
}

bool hasX11Compositor()
{
    xcb_connection_t *connection = x11Connection();
    if (!connection)
        return false;
    const auto cookie = xcb_get_selection_owner(connection, atom(connection, "_NET_WM_CM_S0"));
    auto *reply = xcb_get_selection_owner_reply(connection, cookie, nullptr);
    const bool isOwned = reply && reply->owner != XCB_WINDOW_NONE;
    std::free(reply);
    return isOwned;
}
