#include "accessibility.h"

#include "textfieldaccess.h"

#include <QAccessible>
#include <QTreeView>

namespace JUV_NAMESPACE {
namespace {

/// Readers get the rows of the last layout, and keep their indexes. Old ones would damage the
/// model, and a hidden tree isn't laid out anew until it shows.
void keepLaidOut(QTreeView *tree)
{
    const auto layOut = [tree] {
        tree->doItemsLayout();
        QObject::connect(tree->model(), &QAbstractItemModel::layoutChanged, tree,
                         &QTreeView::doItemsLayout);
    };
    // Readers may hear of a tree before it has its model.
    QMetaObject::invokeMethod(tree, layOut, Qt::QueuedConnection);
}

/// Asked for all classes of a widget, the last one first. Without an answer Qt makes its own.
QAccessibleInterface *createAccess(const QString &className, QObject *object)
{
    if (!object->isWidgetType()) // parts of web views would crash the cast, as they have no types
        return nullptr;
    if (auto *const provider = dynamic_cast<AccessProvider *>(object))
        return provider->createAccess();
    if (auto *const box = qobject_cast<QAbstractSpinBox *>(object))
        return new SpinBoxAccess(*box);
    if (auto *const edit = qobject_cast<QLineEdit *>(object))
        return new TextFieldAccess(*edit);
    if (className == QTreeView::staticMetaObject.className())
        keepLaidOut(static_cast<QTreeView *>(object));
    return nullptr;
}

} // namespace

void setUpAccessibility()
{
    QAccessible::installFactory(&createAccess);
}

} // namespace JUV_NAMESPACE
