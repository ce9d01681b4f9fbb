#pragma once

#include <QWidget>

#include <memory>

class ErrorCollection;

namespace Ui {
class ErrorDialog;
}

/// A bubble that tells which pictures could not be saved, and why. Any key or click elsewhere
/// closes it, and it deletes itself.
class CErrorDialog : public QWidget
{
    Q_OBJECT

public:
    /// The collection must outlive the dialog.
    CErrorDialog(const ErrorCollection &errors, QWidget *window);
    ~CErrorDialog() override;

    /// The bubble's tip touches the global position.
    void showAt(QPoint position);

signals:
    void closed();

protected:
    void paintEvent(QPaintEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;
    void showEvent(QShowEvent *event) override;
    void hideEvent(QHideEvent *event) override;

private:
    void fillErrorsList();
    void addTitle(int code);
    void addFile(const QString &path);
    void fit();
    QPolygon lowerEdge() const;

    const ErrorCollection &m_errors;
    std::unique_ptr<Ui::ErrorDialog> m_ui;
    QPoint m_anchor;
};
