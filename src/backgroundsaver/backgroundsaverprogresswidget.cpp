#include "backgroundsaverprogresswidget.h"

#include "bridge/imageformats.h"
#include "errordialog.h"
#include "kit/nativedialogs.h"
#include "ui_backgroundsaverprogresswidget.h"

#include <QEvent>
#include <QFileInfo>

using namespace ApplicationCommand;
using namespace JUV_NAMESPACE;

namespace {

constexpr int kHeight = 81;

} // namespace

CBackgroundSaverProgressWidget::CBackgroundSaverProgressWidget()
    : m_ui(std::make_unique<Ui::BackgroundProgressWidget>())
{
    m_ui->setupUi(this);
    m_ui->errorLabel->installEventFilter(this);
    connect(m_ui->errorLabel, &QLabel::linkActivated, this,
            &CBackgroundSaverProgressWidget::showErrors);
    connect(m_ui->cancelButton, &QToolButton::clicked, this,
            &CBackgroundSaverProgressWidget::cancelRequest);
    connect(&m_errors, &ErrorCollection::errorsChanged, this,
            &CBackgroundSaverProgressWidget::updateLabels);

    m_refreshTimer.setInterval(100);
    connect(&m_refreshTimer, &QTimer::timeout, this, &CBackgroundSaverProgressWidget::updateLabels);
    connect(&m_hideTimer, &QTimer::timeout, this, &CBackgroundSaverProgressWidget::endBatch);

    m_slide.setDuration(250);
    connect(&m_slide, &QVariantAnimation::valueChanged, this,
            [this](const QVariant &height) { setFixedHeight(height.toInt()); });
    connect(&m_slide, &QVariantAnimation::finished, this, [this] { setVisible(height() > 0); });
    setFixedHeight(0);
    hide();
}

CBackgroundSaverProgressWidget::~CBackgroundSaverProgressWidget() = default;

void CBackgroundSaverProgressWidget::showSaverStarting()
{
    m_ui->progressBar->setRange(0, 1);
    m_ui->progressBar->setValue(0);
    showWork(State::Starting);
}

void CBackgroundSaverProgressWidget::updateProgress(double progress, int processedCount,
                                                    int totalCount)
{
    if (totalCount == 0)
        return finish();
    if (m_totalCount == 0)
        return; // cancelled, which the saver didn't know yet
    m_processedCount = std::min(processedCount, m_totalCount - 1);
    m_ui->progressBar->setRange(0, m_totalCount * 100);
    m_ui->progressBar->setValue(m_processedCount * 100 + int(progress));
    const double percent = (processedCount * 100 + progress) / totalCount;
    if (m_remainingTimer)
        m_remainingTimer->setProgress(percent);
    else
        m_remainingTimer.emplace(percent);
    showWork(State::Saving);
}

void CBackgroundSaverProgressWidget::showWork(State state)
{
    m_state = state;
    m_hideTimer.stop();
    m_refreshTimer.start();
    m_ui->progressBar->startAnimation();
    updateLabels();
    slide(true);
}

void CBackgroundSaverProgressWidget::finish()
{
    if (m_state == State::Finished)
        return;
    m_state = State::Finished;
    m_totalCount = 0;
    m_remainingTimer.reset();
    m_refreshTimer.stop();
    m_ui->progressBar->setValue(m_ui->progressBar->maximum());
    m_ui->progressBar->stopAnimation();
    updateLabels();
    hideWhenDone();
}

void CBackgroundSaverProgressWidget::hideWhenDone()
{
    if (m_state == State::Finished && !m_errorDialog && (m_errorsSeen || !m_errors.isErrorExist()))
        m_hideTimer.start();
}

void CBackgroundSaverProgressWidget::markCanceled()
{
    m_canceled = true;
    m_totalCount = 0;
}

void CBackgroundSaverProgressWidget::slide(bool in)
{
    const int end = in ? kHeight : 0;
    if (m_slide.endValue() == end)
        return;
    m_slide.stop();
    m_slide.setStartValue(height());
    m_slide.setEndValue(end);
    show();
    m_slide.start();
}

void CBackgroundSaverProgressWidget::endBatch()
{
    slide(false);
    m_errors.clear();
    m_errorsSeen = false;
}

void CBackgroundSaverProgressWidget::onFileAdded(const PendingFile &file)
{
    ++m_totalCount;
    m_canceled = false;
    m_errors.forgetCanceled(file);
    m_errors.remove(file); // another try replaces one that failed
}

void CBackgroundSaverProgressWidget::onImageSaveError(const PendingFile &file, SaveErrorCode error)
{
    if (m_errors.addError(error, file))
        m_errorsSeen = false;
}

void CBackgroundSaverProgressWidget::onImageSaveComplete(const PendingFile &file)
{
    m_errors.removeErrors(file);
}

void CBackgroundSaverProgressWidget::showErrors()
{
    if (m_errorDialog || m_slide.state() == QVariantAnimation::Running)
        return;
    m_hideTimer.stop();
    const QLabel *const link = m_ui->errorLabel;
    m_errorDialog = new CErrorDialog(m_errors, window());
    connect(m_errorDialog, &CErrorDialog::saveAgainWanted, this,
            &CBackgroundSaverProgressWidget::saveAgain);
    connect(m_errorDialog, &CErrorDialog::otherPlaceWanted, this,
            &CBackgroundSaverProgressWidget::saveElsewhere);
    connect(m_errorDialog, &CErrorDialog::givenUp, this, [this] { m_errorsSeen = true; });
    connect(m_errorDialog, &CErrorDialog::closed, this, [this] {
        m_errorDialog.clear();
        hideWhenDone();
    });
    m_errorDialog->showAt(link->mapToGlobal(QPoint(link->width() / 2, 0)));
}

void CBackgroundSaverProgressWidget::saveAgain(const PendingFile &file)
{
    m_errors.remove(file);
    emit saveAgainRequest(file);
}

void CBackgroundSaverProgressWidget::saveElsewhere(PendingFile file)
{
    // Of the same format, for which the options were chosen.
    const QString filter = FileDialogUtils::filterForSuffix(QFileInfo(file.output()).suffix());
    const QString path = CNativeDialogs::instance().getSaveFileName(window(), tr("Save File As"),
                                                                    file.output(), filter);
    if (path.isEmpty())
        return;
    m_errors.remove(file);
    file.setOutput(path);
    emit saveAgainRequest(file);
}

void CBackgroundSaverProgressWidget::updateLabels()
{
    const bool isWorking = m_state != State::Finished;
    const bool hasErrors = m_errors.isErrorExist();
    m_ui->cancelButton->setVisible(isWorking);
    m_ui->doneButton->setVisible(!isWorking);
    m_ui->doneButton->setStyleSheet(hasErrors ? "image: url(:/icons/alert.svg);"
                                              : "image: url(:/icons/checkmark.svg);");
    m_ui->statusLabel->setVisible(isWorking);
    m_ui->statusLabel->setText(
        tr("Saving %1 of %2").arg(m_processedCount + 1).arg(std::max(m_totalCount, 1)));

    QString time;
    if (m_remainingTimer && m_remainingTimer->progress() > 0)
        time = CRemainingTimer::toText(m_remainingTimer->remainingTime());
    m_ui->timeLabel->setText(time.isEmpty() || !hasErrors ? time : time + " | ");
    m_ui->errorLabel->setText(resultText());
}

QString CBackgroundSaverProgressWidget::resultText() const
{
    if (const qsizetype count = m_errors.errorCount(); count > 0) {
        const QString text = count == 1 ? tr("Show %1 error") : tr("Show %1 errors");
        return QString("<a href=\"showErrorslink\" style=\"color:%1;\">%2</a>")
            .arg(m_linkHovered ? "#bbbbbb" : "#ffffff", text.arg(count));
    }
    if (m_state != State::Finished)
        return {};
    return m_canceled ? tr("Canceled") : tr("Done");
}

void CBackgroundSaverProgressWidget::changeEvent(QEvent *event)
{
    if (event->type() == QEvent::LanguageChange) {
        m_ui->retranslateUi(this);
        updateLabels();
    }
    QWidget::changeEvent(event);
}

bool CBackgroundSaverProgressWidget::eventFilter(QObject *watched, QEvent *event)
{
    if (event->type() == QEvent::Enter || event->type() == QEvent::Leave) {
        m_linkHovered = event->type() == QEvent::Enter;
        updateLabels();
    }
    return QWidget::eventFilter(watched, event);
}
