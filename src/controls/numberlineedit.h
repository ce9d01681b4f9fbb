#pragma once

#include <QIntValidator>
#include <QLineEdit>

/// A line edit for a whole number, which counts once Return is pressed.
class NumberLineEdit : public QLineEdit
{
    Q_OBJECT

public:
    NumberLineEdit();

    void setRange(int bottom, int top);
    QSize sizeHint() const override { return {50, 25}; }

signals:
    void valueChanged(int value);

protected:
    void keyPressEvent(QKeyEvent *event) override;
    void focusOutEvent(QFocusEvent *event) override;

private:
    void commit();
    void check();

    QIntValidator m_validator;
    int m_value = 0;
    bool m_acceptable = true;
};
