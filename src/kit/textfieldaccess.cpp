#include "textfieldaccess.h"

#include <QTextBoundaryFinder>

#include <algorithm>

namespace JUV_NAMESPACE {
namespace {

/// Where characters, words or sentences begin or end, and what lies between them. All other units
/// are the whole line.
QList<int> edgesOf(const QString &text, QAccessible::TextBoundaryType type)
{
    QList<int> edges{0};
    if (type <= QAccessible::SentenceBoundary) {
        using Finder = QTextBoundaryFinder;
        Finder finder(Finder::BoundaryType(type), text); // both enums number these three alike
        while (finder.toNextBoundary() > 0) {
            if (finder.boundaryReasons() & (Finder::StartOfItem | Finder::EndOfItem))
                edges.append(int(finder.position()));
        }
    }
    if (edges.last() < text.size())
        edges.append(int(text.size()));
    return edges;
}

} // namespace

TextFieldAccess::TextFieldAccess(QLineEdit &edit)
    : TextFieldAccess(edit, QAccessible::EditableText, edit)
{
}

TextFieldAccess::TextFieldAccess(QWidget &widget, QAccessible::Role role, QLineEdit &edit)
    : QAccessibleWidget(&widget, role), m_edit(edit)
{
}

void *TextFieldAccess::interface_cast(QAccessible::InterfaceType type)
{
    if (type == QAccessible::TextInterface)
        return static_cast<QAccessibleTextInterface *>(this);
    if (type == QAccessible::EditableTextInterface)
        return static_cast<QAccessibleEditableTextInterface *>(this);
    return QAccessibleWidget::interface_cast(type);
}

QAccessible::State TextFieldAccess::state() const
{
    QAccessible::State state = QAccessibleWidget::state();
    state.editable = true;
    state.selectableText = true;
    state.readOnly = m_edit.isReadOnly();
    state.passwordEdit = m_edit.echoMode() != QLineEdit::Normal;
    return state;
}

QString TextFieldAccess::text(QAccessible::Text part) const
{
    if (part == QAccessible::Value)
        return m_edit.displayText();
    const QString text = QAccessibleWidget::text(part);
    return text.isEmpty() && part == QAccessible::Description ? m_edit.placeholderText() : text;
}

// ---- Selection and cursor

void TextFieldAccess::selection(int, int *start, int *end) const
{
    *start = m_edit.selectionStart();
    *end = m_edit.selectionEnd();
}

int TextFieldAccess::selectionCount() const
{
    return m_edit.hasSelectedText() ? 1 : 0;
}

void TextFieldAccess::addSelection(int start, int end)
{
    m_edit.setSelection(start, end - start);
}

void TextFieldAccess::removeSelection(int)
{
    m_edit.deselect();
}

void TextFieldAccess::setSelection(int, int start, int end)
{
    addSelection(start, end);
}

int TextFieldAccess::cursorPosition() const
{
    return m_edit.cursorPosition();
}

void TextFieldAccess::setCursorPosition(int position)
{
    m_edit.setCursorPosition(position);
}

// ---- Reading

QString TextFieldAccess::text(int start, int end) const
{
    return m_edit.displayText().mid(start, std::max(0, end - start));
}

QString TextFieldAccess::textBeforeOffset(int offset, QAccessible::TextBoundaryType type,
                                          int *start, int *end) const
{
    return unit(offset, type, -1, start, end);
}

QString TextFieldAccess::textAfterOffset(int offset, QAccessible::TextBoundaryType type, int *start,
                                         int *end) const
{
    return unit(offset, type, 1, start, end);
}

QString TextFieldAccess::textAtOffset(int offset, QAccessible::TextBoundaryType type, int *start,
                                      int *end) const
{
    return unit(offset, type, 0, start, end);
}

QString TextFieldAccess::unit(int offset, QAccessible::TextBoundaryType type, int distance,
                              int *start, int *end) const
{
    constexpr int kEnd = -1;
    constexpr int kCursor = -2;
    *start = *end = -1;
    const QString text = m_edit.displayText();
    const qsizetype place = offset == kEnd      ? text.size()
                            : offset == kCursor ? cursorPosition()
                                                : offset;
    if (place < 0 || place > text.size())
        return {};
    const QList<int> edges = edgesOf(text, type);
    qsizetype first = std::upper_bound(edges.begin(), edges.end(), place) - edges.begin() - 1;
    if (place == text.size() && type != QAccessible::CharBoundary)
        --first; // the end of a text belongs to its last word
    first += distance;
    if (first < 0 || first + 1 >= edges.size())
        return {};
    *start = edges[first];
    *end = edges[first + 1];
    return text.mid(*start, *end - *start);
}

int TextFieldAccess::characterCount() const
{
    return int(m_edit.displayText().size());
}

QRect TextFieldAccess::characterRect(int offset) const
{
    const QString text = m_edit.displayText();
    const QFontMetrics font = m_edit.fontMetrics();
    const QRect cursor = m_edit.inputMethodQuery(Qt::ImCursorRectangle).toRect();
    const int x = cursor.center().x() + font.horizontalAdvance(text.left(offset)) -
                  font.horizontalAdvance(text.left(cursorPosition()));
    return {m_edit.mapToGlobal(QPoint(x, cursor.y())),
            QSize(font.horizontalAdvance(text.mid(offset, 1)), cursor.height())};
}

int TextFieldAccess::offsetAtPoint(const QPoint &point) const
{
    return m_edit.cursorPositionAt(m_edit.mapFromGlobal(point));
}

void TextFieldAccess::scrollToSubstring(int start, int end)
{
    m_edit.setCursorPosition(end);
    m_edit.setCursorPosition(start);
}

QString TextFieldAccess::attributes(int offset, int *start, int *end) const
{
    *start = *end = offset;
    return {};
}

// ---- Writing

void TextFieldAccess::deleteText(int start, int end)
{
    replaceText(start, end, {});
}

void TextFieldAccess::insertText(int offset, const QString &text)
{
    replaceText(offset, offset, text);
}

void TextFieldAccess::replaceText(int start, int end, const QString &text)
{
    if (m_edit.isReadOnly())
        return;
    // With a place outside the text, the user's selection would stay, and be replaced.
    const int first = std::clamp(start, 0, characterCount());
    m_edit.setSelection(first, std::max(0, end - first));
    m_edit.insert(text);
}

// ---- Spin boxes

SpinBoxAccess::SpinBoxAccess(QAbstractSpinBox &box)
    : TextFieldAccess(box, QAccessible::SpinBox, *box.findChild<QLineEdit *>())
{
}

void *SpinBoxAccess::interface_cast(QAccessible::InterfaceType type)
{
    return type == QAccessible::ValueInterface ? static_cast<QAccessibleValueInterface *>(this)
                                               : TextFieldAccess::interface_cast(type);
}

QVariant SpinBoxAccess::currentValue() const
{
    return widget()->property("value");
}

void SpinBoxAccess::setCurrentValue(const QVariant &value)
{
    widget()->setProperty("value", value);
}

QVariant SpinBoxAccess::minimumValue() const
{
    return widget()->property("minimum");
}

QVariant SpinBoxAccess::maximumValue() const
{
    return widget()->property("maximum");
}

QVariant SpinBoxAccess::minimumStepSize() const
{
    return widget()->property("singleStep");
}

} // namespace JUV_NAMESPACE
