#include "keyboard.h"

#include "x11connection.h"

#include <cstdlib>

bool isKeyDown(quint32 scanCode)
{
    xcb_connection_t *connection = x11Connection();
    if (!connection)
        return false;
    auto *keys = xcb_query_keymap_reply(connection, xcb_query_keymap(connection), nullptr);
    const bool isDown =
        keys && scanCode < 8 * sizeof keys->keys && keys->keys[scanCode / 8] & (1 << scanCode % 8);
    std::free(keys);
    return isDown;
}
