#pragma once

#include "wheelnotches.h"

#include <QComboBox>
#include <QStyledItemDelegate>

/// Tells the style which item is first and which is last, for the round corners of the list.
class CStyledComboBoxDelegate : public QStyledItemDelegate
{
public:
    using QStyledItemDelegate::QStyledItemDelegate;

protected:
    void initStyleOption(QStyleOptionViewItem *option, const QModelIndex &index) const override;
};

/// A combo box whose list has no window frame and round corners.
///
/// The wheel is for the panel, so that nobody changes a value in passing, unless the list has the
/// focus or was the last that the user clicked.
class CStyledComboBox : public QComboBox
{
    Q_OBJECT

public:
    /// Takes the delegate; without one it makes its own.
    explicit CStyledComboBox(QWidget *parent = nullptr,
                             CStyledComboBoxDelegate *delegate = nullptr);

    void showPopup() override;
    bool eventFilter(QObject *watched, QEvent *event) override;

protected:
    void keyPressEvent(QKeyEvent *event) override;
    void wheelEvent(QWheelEvent *event) override;

private:
    void adjustStyleOfViewContainer();

    bool m_hasWheel = false;
    WheelNotches m_notches;
};
