#pragma once

#include <QDoubleValidator>
#include <QIntValidator>

/// Lets only those digits be typed that are a number of the range, or can still become one.
class CIntValidator : public QIntValidator
{
    Q_OBJECT

public:
    using QIntValidator::QIntValidator;

    State validate(QString &text, int &position) const override;
    /// Moves a number into the range.
    void fixup(QString &text) const override;
};

/// The same for numbers with decimals. Point and comma both become the decimal point of the locale.
class CDoubleValidator : public QDoubleValidator
{
    Q_OBJECT

public:
    CDoubleValidator(double bottom, double top, int decimals, QObject *parent);

    State validate(QString &text, int &position) const override;
};
