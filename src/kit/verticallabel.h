#pragma once

#include <QLabel>

/// A label that reads from bottom to top.
class CVerticalLabel : public QLabel
{
    Q_OBJECT

public:
    explicit CVerticalLabel(QWidget *parent = nullptr);
    explicit CVerticalLabel(const QString &text, QWidget *parent = nullptr);

    void setLeftMargin(int margin) { m_leftMargin = margin; }
    void setTopMargin(int margin) { m_topMargin = margin; }

    QSize sizeHint() const override { return QLabel::sizeHint().transposed(); }
    QSize minimumSizeHint() const override { return QLabel::minimumSizeHint().transposed(); }

protected:
    void paintEvent(QPaintEvent *event) override;

private:
    int m_leftMargin = 0;
    int m_topMargin = 0;
};
