#pragma once

#include "errorcollection.h"
#include "remainingtimer.h"
#include "utils/singleshottimer.h"

#include <QPointer>
#include <QVariantAnimation>
#include <QWidget>

#include <memory>
#include <optional>

class CErrorDialog;

namespace Ui {
class BackgroundProgressWidget;
}

/// The strip that shows the progress of saving. It slides in when there is something to show, and
/// out when all is done, unless there are failed pictures to save again.
class CBackgroundSaverProgressWidget : public QWidget
{
    Q_OBJECT

public:
    CBackgroundSaverProgressWidget();
    ~CBackgroundSaverProgressWidget() override;

    /// Shows activity until the saver sends its first report.
    void showSaverStarting();
    /// The progress is that of one file, in percent. A total of 0 ends the batch.
    void updateProgress(double progress, int processedCount, int totalCount);
    void markCanceled();

    void onFileAdded(const PendingFile &file);
    void onImageSaveError(const PendingFile &file, ApplicationCommand::SaveErrorCode error);
    void onImageSaveComplete(const PendingFile &file);
    QList<PendingFile> failedFiles() const { return m_errors.errors().values(); }

signals:
    void cancelRequest();
    void saveAgainRequest(const PendingFile &file);

protected:
    void changeEvent(QEvent *event) override;
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    enum class State { Starting, Saving, Finished };

    void showWork(State state);
    void finish();
    void hideWhenDone();
    void slide(bool in);
    void endBatch();
    void showErrors();
    void saveAgain(const PendingFile &file);
    void saveElsewhere(PendingFile file);
    void updateLabels();
    QString resultText() const;

    std::unique_ptr<Ui::BackgroundProgressWidget> m_ui;
    State m_state = State::Finished;
    bool m_canceled = false;
    int m_totalCount = 0;
    int m_processedCount = 0;
    std::optional<CRemainingTimer> m_remainingTimer; // from the first report to the last

    ErrorCollection m_errors;
    bool m_errorsSeen = false; // and dismissed
    bool m_linkHovered = false;
    QPointer<CErrorDialog> m_errorDialog;

    QTimer m_refreshTimer;
    SingleshotTimer m_hideTimer{5000};
    QVariantAnimation m_slide;
};
