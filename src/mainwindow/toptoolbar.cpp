#include "toptoolbar.h"

#include <QActionEvent>
#include <QHelpEvent>
#include <QLabel>
#include <QRegularExpression>
#include <QStyleOptionToolButton>
#include <QToolButton>
#include <QToolTip>

namespace {

// Other buttons of a tool bar take its icon size, whatever their own is.
class WideButton : public QToolButton
{
public:
    using QToolButton::QToolButton;

protected:
    void initStyleOption(QStyleOptionToolButton *option) const override
    {
        QToolButton::initStyleOption(option);
        option->iconSize = {44, 18};
    }
};

} // namespace

QString toolTipWithShortcut(const QString &text, const QKeySequence &shortcut, const QString &mask)
{
    QString tip = text.trimmed();
    if (!tip.isEmpty() && !shortcut.isEmpty()) {
        const QString keys = shortcut.toString(QKeySequence::NativeText);
        tip += " (" + (mask.isEmpty() ? keys : mask.arg(keys)) + ')';
    }
    static const QRegularExpression s_mark("&(?=[^&])");
    return tip.remove(s_mark);
}

QString actionToolTipWithShortcut(const QAction *action, const QString &mask)
{
    return action ? toolTipWithShortcut(action->toolTip(), action->shortcut(), mask) : QString();
}

CMainWindowTopToolBar::CMainWindowTopToolBar(QWidget *parent) : QToolBar(parent)
{
    setFixedHeight(42);
}

void CMainWindowTopToolBar::addWideButton(QAction *action, QAction *before)
{
    auto *button = new WideButton(this);
    button->setDefaultAction(action);
    button->setAutoRaise(true);
    insertWidget(before, button);
    button->setObjectName(action->objectName() + "_button");
}

void CMainWindowTopToolBar::addImageCounter(QAction *before)
{
    if (m_imageCounter)
        return;
    m_imageCounter = new QLabel(this);
    m_imageCounter->setObjectName("actionImageCounterLabel_button");
    m_imageCounter->setAlignment(Qt::AlignCenter);
    insertWidget(before, m_imageCounter);
}

void CMainWindowTopToolBar::setImageCounter(const QString &text)
{
    if (m_imageCounter)
        m_imageCounter->setText(text);
}

void CMainWindowTopToolBar::actionEvent(QActionEvent *event)
{
    QToolBar::actionEvent(event);
    if (event->type() == QEvent::ActionAdded && !event->action()->isSeparator())
        setUpButton(event->action());
}

void CMainWindowTopToolBar::setUpButton(QAction *action)
{
    QWidget *button = widgetForAction(action);
    const QString name = action->objectName();
    if (!button)
        return;
    if (name == "action_Close") {
        if (auto *toolButton = qobject_cast<QToolButton *>(button))
            toolButton->setToolButtonStyle(Qt::ToolButtonTextBesideIcon);
    } else if (name == "actionSave_As") {
        auto *spacer = new QWidget;
        spacer->setFixedHeight(5);
        spacer->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
        insertWidget(action, spacer);
    }
    if (!name.isEmpty())
        button->setObjectName(name + "_button");
    button->installEventFilter(this);
}

bool CMainWindowTopToolBar::eventFilter(QObject *watched, QEvent *event)
{
    auto *button =
        event->type() == QEvent::ToolTip ? qobject_cast<QToolButton *>(watched) : nullptr;
    const QAction *action = button ? button->defaultAction() : nullptr;
    if (!action || !action->property("addShortcutForToolbarTip").toBool())
        return QToolBar::eventFilter(watched, event);
    const QString tip =
        actionToolTipWithShortcut(action, action->property("toolbarTipMask").toString());
    if (tip.isEmpty())
        return QToolBar::eventFilter(watched, event);
    QToolTip::showText(static_cast<QHelpEvent *>(event)->globalPos(), tip, button);
    event->accept();
    return true;
}
