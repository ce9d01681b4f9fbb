#include "accessibility.h"

#include "textfieldaccess.h"

#include <QAccessible>
#include <QTreeView>

namespace JUV_NAMESPACE {
namespace {

/// Screen readers get the rows of the last layout, and keep their indexes. Old ones would damage
/// the model, and a hidden tree isn't laid out again until it is shown.
void keepLaidOut(QTreeView *tree)
{
    const auto layOut = [tree] {
        tree->doItemsLayout();
        QObject::connect(tree->model(), &QAbstractItemModel::layoutChanged, tree,
                         &QTreeView::doItemsLayout);
    };
    // Screen readers may find a tree before it has its model.
    QMetaObject::invokeMethod(tree, layOut, Qt::QueuedConnection);
}

/// Called for each class of a widget, the most derived one first. For null Qt creates its own.
QAccessibleInterface *createAccess(const QString &className, QObject *object)
{
    if (!object->isWidgetType()) // the cast crashes for parts of web views, which have no RTTI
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
