#include "accessibility.h"

#include "textfieldaccess.h"

#include <QAccessible>

namespace JUV_NAMESPACE {
namespace {

/// Asked for all classes of a widget, the last one first. Without an answer Qt makes its own.
QAccessibleInterface *createAccess(const QString &, QObject *object)
{
    if (auto *const box = qobject_cast<QAbstractSpinBox *>(object))
        return new SpinBoxAccess(*box);
    if (auto *const edit = qobject_cast<QLineEdit *>(object))
        return new TextFieldAccess(*edit);
    return nullptr;
}

} // namespace

void setUpAccessibility()
{
    QAccessible::installFactory(&createAccess);
}

} // namespace JUV_NAMESPACE
