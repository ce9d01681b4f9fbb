#include "cafdialog.h"

#include "bridge/imageformats.h"
#include "calibration/moduledownload.h"
#include "kit/messagebox.h"
#include "kit/nativedialogs.h"
#include "utils/settings.h"

#include <QBoxLayout>
#include <QLabel>
#include <QListWidget>
#include <QPushButton>

using namespace JUV_NAMESPACE;

namespace {

const QString kFolderKey = "defaultOpenedDirForExifOriginalFile";

// False when the user cancels.
bool askForOriginalPicture(QWidget *parent)
{
    CSettings settings;
    CAFModulesManager &manager = CAFModulesManager::instance();
    const QString pictureFolder = QFileInfo(manager.currentImage()->filePath()).path();
    const QStringList patterns = CeUtils::nameFiltersFromExtensions(
        CeUtils::extensionsForFormats(CeUtils::allFileFormats()));
    while (true) {
        const QString path = CNativeDialogs::instance().getOpenFileName(
            parent, CCafDialog::tr("Open original image"),
            settings.value(kFolderKey, pictureFolder).toString(),
            FileDialogUtils::imageFilesOpenFilterString(CCafDialog::tr("Images"),
                                                        patterns.join(' ')));
        if (path.isEmpty())
            return false;
        settings.setValue(kFolderKey, QFileInfo(path).path());
        if (manager.setOriginalFile(path))
            return true;
        CMessageBox::warning(parent, CCafDialog::tr("File does not contain any valid EXIF data"));
    }
}

} // namespace

CCafDialog::CCafDialog(const QList<CalibrationChoice> &choices, QWidget *parent)
    : CBaseDialog(parent),
      m_choices(choices),
      m_list(new QListWidget),
      m_message(new QLabel),
      m_ok(new QPushButton(tr("OK")))
{
    for (const CalibrationChoice &choice : choices) {
        const QString lens = QStringList{choice.camera, choice.lens}.join(", ");
        // Names tell files for the same lens apart.
        m_list->addItem(choice.content.isEmpty() ? lens + " (" + choice.id + ')' : lens);
    }
    m_list->setCurrentRow(0);
    m_message->setText(tr("Choose the module that fits your lens:"));
    m_message->setWordWrap(true);
    auto *cancel = new QPushButton(tr("Cancel"));
    m_ok->setDefault(true);
    for (QPushButton *button : {m_ok, cancel})
        button->setMinimumSize(100, 36);

    auto *frame = new QHBoxLayout(this);
    frame->setContentsMargins({});
    auto *panel = new QWidget;
    panel->setObjectName("wBackgroundWidget");
    frame->addWidget(panel);
    auto *layout = new QVBoxLayout(panel);
    layout->setContentsMargins(28, 24, 28, 20);
    layout->setSpacing(14);
    layout->addWidget(m_message);
    layout->addWidget(m_list);
    auto *buttons = new QHBoxLayout;
    buttons->setSpacing(11);
    buttons->addStretch();
    buttons->addWidget(cancel);
    buttons->addWidget(m_ok);
    layout->addLayout(buttons);

    connect(m_ok, &QPushButton::clicked, this, &CCafDialog::takeChosen);
    connect(m_list, &QListWidget::itemDoubleClicked, this, &CCafDialog::takeChosen);
    connect(cancel, &QPushButton::clicked, this, &QDialog::reject);
    fixSize({520, 300});
}

const CalibrationChoice &CCafDialog::chosen() const
{
    return m_choices[m_list->currentRow()];
}

void CCafDialog::takeChosen()
{
    if (!chosen().isRemote) {
        accept();
        return;
    }
    m_ok->setEnabled(false);
    m_list->setEnabled(false);
    m_message->setText(tr("The module is being downloaded..."));
    m_download = new ModuleDownload;
    m_download->setParent(this);
    connect(m_download, &ModuleDownload::finished, this, [this](bool success) {
        m_download->deleteLater();
        if (success) {
            accept();
            return;
        }
        m_ok->setEnabled(true);
        m_list->setEnabled(true);
        m_message->setText(tr("The module could not be downloaded. Please, try again later."));
    });
    m_download->start(chosen().id);
}

bool chooseCalibrationModule(QWidget *parent)
{
    CAFModulesManager &manager = CAFModulesManager::instance();
    if (!manager.currentImage() ||
        (!manager.isCurrentImageOriginal() && !askForOriginalPicture(parent)))
        return false;
    const QList<CalibrationChoice> choices = manager.choices();
    if (choices.isEmpty())
        return false;
    if (choices.size() == 1 && !choices.first().isRemote && choices.first().isCertain)
        return manager.loadCalibrationModule(choices.first());
    CCafDialog dialog(choices, parent);
    return dialog.exec() == QDialog::Accepted && manager.loadCalibrationModule(dialog.chosen());
}
