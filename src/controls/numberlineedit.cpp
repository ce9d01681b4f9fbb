#include "numberlineedit.h"

#include "shortcutoverridefilter.h"

#include <QKeyEvent>
#include <QToolTip>

#include <algorithm>

NumberLineEdit::NumberLineEdit()
{
    setText("0");
    setValidator(&m_validator);
    ShortcutOverrideFilter::installAt(*this, {Qt::Key_Enter, Qt::Key_Return});
    connect(this, &QLineEdit::textChanged, this, &NumberLineEdit::check);
}

void NumberLineEdit::setRange(int bottom, int top)
{
    m_validator.setRange(bottom, top);
}

void NumberLineEdit::commit()
{
    bool isNumber = false;
    const int typed = text().trimmed().toInt(&isNumber);
    if (!isNumber)
        return;
    const int value = std::clamp(typed, m_validator.bottom(), m_validator.top());
    if (value == m_value)
        return;
    m_value = value;
    setText(QString::number(value));
    emit valueChanged(value);
}

void NumberLineEdit::check()
{
    const bool acceptable = hasAcceptableInput();
    if (acceptable == m_acceptable)
        return;
    m_acceptable = acceptable;
    if (!acceptable) {
        setToolTip(tr("Allowed values are from %1 to %2")
                       .arg(m_validator.bottom())
                       .arg(m_validator.top()));
        QToolTip::showText(mapToGlobal(rect().bottomLeft()), toolTip(), this);
    }
    setStyleSheet(acceptable ? "NumberLineEdit {}" : "NumberLineEdit { border-color: darkred; }");
}

void NumberLineEdit::focusOutEvent(QFocusEvent *event)
{
    QLineEdit::focusOutEvent(event);
    setText(QString::number(m_value));
}

void NumberLineEdit::keyPressEvent(QKeyEvent *event)
{
    // Not by `returnPressed`, which is silent while the number is outside the range.
    if (event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter)
        commit();
    QLineEdit::keyPressEvent(event);
}
