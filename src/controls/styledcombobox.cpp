#include "styledcombobox.h"

#include "popupshape.h"

#include <QAbstractItemView>
#include <QApplication>
#include <QKeyEvent>
#include <QPainterPath>
#include <QWheelEvent>

void CStyledComboBoxDelegate::initStyleOption(QStyleOptionViewItem *option,
                                              const QModelIndex &index) const
{
    QStyledItemDelegate::initStyleOption(option, index);
    if (!index.isValid())
        option->viewItemPosition = QStyleOptionViewItem::Invalid;
    else if (index.row() == 0)
        option->viewItemPosition = QStyleOptionViewItem::Beginning;
    else if (index.row() == index.model()->rowCount(index.parent()) - 1)
        option->viewItemPosition = QStyleOptionViewItem::End;
    else
        option->viewItemPosition = QStyleOptionViewItem::Middle;
}

CStyledComboBox::CStyledComboBox(QWidget *parent, CStyledComboBoxDelegate *delegate)
    : QComboBox(parent)
{
    if (delegate)
        delegate->setParent(this);
    setItemDelegate(delegate ? delegate : new CStyledComboBoxDelegate(this));
    adjustStyleOfViewContainer();
    setFocusPolicy(Qt::StrongFocus);
}

void CStyledComboBox::adjustStyleOfViewContainer()
{
    makeFramelessPopup(*view()->parentWidget());
}

void CStyledComboBox::showPopup()
{
    // A change of style has created a new container.
    adjustStyleOfViewContainer();
    m_hasWheel = true;
    qApp->installEventFilter(this);
    QComboBox::showPopup();
    QPainterPath outline;
    outline.addRoundedRect(view()->parentWidget()->rect(), 4, 4);
    cutPopup(*view()->parentWidget(), outline);
}

// Return is for the dialog around, also on GNOME, where Qt would open the list.
void CStyledComboBox::keyPressEvent(QKeyEvent *event)
{
    const bool isReturn = event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter;
    if (isReturn && !isEditable())
        event->ignore();
    else
        QComboBox::keyPressEvent(event);
}

// Sees the whole application from then on, until the user presses the mouse elsewhere.
bool CStyledComboBox::eventFilter(QObject *watched, QEvent *event)
{
    if (event->type() == QEvent::MouseButtonPress && !view()->isVisible() && !underMouse()) {
        m_hasWheel = false;
        qApp->removeEventFilter(this);
    }
    return QComboBox::eventFilter(watched, event);
}

void CStyledComboBox::wheelEvent(QWheelEvent *event)
{
    if (!hasFocus() && !m_hasWheel) {
        event->ignore();
        return;
    }
    event->accept();
    // Qt takes the next item at each event, and a touchpad sends dozens of them.
    if (m_notches.turn(event->angleDelta().y()) != 0)
        QComboBox::wheelEvent(event);
}
