#pragma once

#include "saverlink/commands.h"

#include <QWidget>

#include <memory>

class ErrorCollection;
class PendingFile;

namespace Ui {
class ErrorDialog;
}

/// A bubble that shows which pictures could not be saved, and why, and offers to save them again.
/// Any key or click elsewhere closes it, and it deletes itself.
class CErrorDialog : public QWidget
{
    Q_OBJECT

public:
    /// The collection must outlive the dialog.
    CErrorDialog(const ErrorCollection &errors, QWidget *window);
    ~CErrorDialog() override;

    /// A whole sentence.
    static QString textFor(ApplicationCommand::SaveErrorCode code, qsizetype count = 1);

    /// The bubble's tip touches the global position.
    void showAt(QPoint position);

signals:
    void saveAgainWanted(const PendingFile &file);
    void otherPlaceWanted(const PendingFile &file);
    /// The user has closed the list with its button, and doesn't need it any more.
    void givenUp();
    void closed();

protected:
    void paintEvent(QPaintEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;
    void showEvent(QShowEvent *event) override;
    void hideEvent(QHideEvent *event) override;

private:
    void fillErrorsList();
    void addTitle(int code);
    void addFile(int code, const PendingFile &file);
    void follow(const QString &link, const PendingFile &file);
    void fit();
    QPolygon lowerEdge() const;

    const ErrorCollection &m_errors;
    std::unique_ptr<Ui::ErrorDialog> m_ui;
    QPoint m_anchor;
};
