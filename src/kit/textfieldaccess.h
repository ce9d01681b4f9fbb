#pragma once

#include <QAbstractSpinBox>
#include <QAccessibleWidget>
#include <QLineEdit>

namespace JUV_NAMESPACE {

/// Gives screen readers and voice control access to a text field.
///
/// Qt 6.4's own hangs when asked for the last word of a text. What they write counts as typed.
class TextFieldAccess : public QAccessibleWidget,
                        public QAccessibleTextInterface,
                        public QAccessibleEditableTextInterface
{
public:
    explicit TextFieldAccess(QLineEdit &edit);

    void *interface_cast(QAccessible::InterfaceType type) override;
    QAccessible::State state() const override;
    QString text(QAccessible::Text part) const override;

    void selection(int index, int *start, int *end) const override;
    int selectionCount() const override;
    void addSelection(int start, int end) override;
    void removeSelection(int index) override;
    void setSelection(int index, int start, int end) override;

    int cursorPosition() const override;
    void setCursorPosition(int position) override;

    QString text(int start, int end) const override;
    QString textBeforeOffset(int offset, QAccessible::TextBoundaryType type, int *start,
                             int *end) const override;
    QString textAfterOffset(int offset, QAccessible::TextBoundaryType type, int *start,
                            int *end) const override;
    QString textAtOffset(int offset, QAccessible::TextBoundaryType type, int *start,
                         int *end) const override;
    int characterCount() const override;

    QRect characterRect(int offset) const override;
    int offsetAtPoint(const QPoint &point) const override;
    void scrollToSubstring(int start, int end) override;
    QString attributes(int offset, int *start, int *end) const override;

    void deleteText(int start, int end) override;
    void insertText(int offset, const QString &text) override;
    void replaceText(int start, int end, const QString &text) override;

protected:
    /// The line edit may be a part of the widget, which represents it.
    TextFieldAccess(QWidget &widget, QAccessible::Role role, QLineEdit &edit);

private:
    /// The character, word or sentence at the offset, or the one before (-1) or after it (1).
    QString unit(int offset, QAccessible::TextBoundaryType type, int distance, int *start,
                 int *end) const;

    QLineEdit &m_edit;
};

/// The same for a number in a spin box.
class SpinBoxAccess : public TextFieldAccess, public QAccessibleValueInterface
{
public:
    explicit SpinBoxAccess(QAbstractSpinBox &box);

    void *interface_cast(QAccessible::InterfaceType type) override;

    QVariant currentValue() const override;
    void setCurrentValue(const QVariant &value) override;
    QVariant minimumValue() const override;
    QVariant maximumValue() const override;
    QVariant minimumStepSize() const override;
};

} // namespace JUV_NAMESPACE
