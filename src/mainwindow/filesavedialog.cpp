#include "filesavedialog.h"

#include "controls/internalslider.h"
#include "ui_filesavedialog.h"
#include "utils/settings.h"

using JUV_NAMESPACE::CSettings;

namespace {

const QString kJpegQualityKey = QStringLiteral("appJPEGCompression");
const QString kTiffKindKey = QStringLiteral("appTIFFParams");
/// Whether that was chosen for a picture of 8 bits. It says nothing about those that have more.
const QString kTiffKindFor8BitKey = QStringLiteral("appTIFFParamsFor8Bit");

/// The entries for TIFF files, which the settings know by their numbers.
enum TiffKind { ConvertedAndCompressed, Converted, Normal };

/// The last choice. 16 bits are never lost unless that was chosen.
int proposedTiffKind(const CSettings &settings, bool sixteenBitAllowed)
{
    const QVariant stored = settings.value(kTiffKindKey);
    if (sixteenBitAllowed && (stored.isNull() || settings.value(kTiffKindFor8BitKey).toBool()))
        return Normal;
    return qBound(0, stored.toInt(), int(Normal));
}

} // namespace

CFileSaveDialog::CFileSaveDialog(QWidget *parent)
    : CBaseDialog(parent), m_ui(std::make_unique<Ui::FileSaveDialog>())
{
    m_ui->setupUi(this);
    setWindowModality(Qt::ApplicationModal);
    fixSize({466, 166});
}

CFileSaveDialog::~CFileSaveDialog() = default;

int CFileSaveDialog::tiffOptionsAmount() const
{
    const bool isShown = m_ui->saveDlgStackedWidget->currentWidget() == m_ui->tiffPage;
    return isShown ? m_ui->tiffComboBox->count() : -1;
}

bool askJpegSaveOptions(QWidget *parent, int *quality)
{
    CFileSaveDialog dialog(parent);
    const Ui::FileSaveDialog &ui = *dialog.m_ui;
    ui.saveDlgStackedWidget->setCurrentWidget(ui.jpegPage);
    ui.jpegSlider->initialize({{}, 0, 100, 80});
    ui.jpegSlider->slider()->setAccessibleName(ui.jpegLabel->text());
    ui.jpegSlider->setBubbleParent(&dialog);
    CSettings settings;
    if (const QVariant stored = settings.value(kJpegQualityKey); stored.isValid())
        ui.jpegSlider->slider()->setValue(stored.toInt());
    if (dialog.exec() != QDialog::Accepted)
        return false;
    *quality = ui.jpegSlider->getLogicValue();
    settings.setValue(kJpegQualityKey, *quality);
    return true;
}

bool askTiffSaveOptions(QWidget *parent, bool sixteenBitAllowed, bool *compressed,
                        bool *convertTo8Bit)
{
    CFileSaveDialog dialog(parent);
    const Ui::FileSaveDialog &ui = *dialog.m_ui;
    ui.saveDlgStackedWidget->setCurrentWidget(ui.tiffPage);
    CSettings settings;
    ui.tiffComboBox->setCurrentIndex(proposedTiffKind(settings, sixteenBitAllowed));
    if (!sixteenBitAllowed)
        ui.tiffComboBox->removeItem(Normal); // which falls back to the entry before it
    if (dialog.exec() != QDialog::Accepted)
        return false;
    const int kind = ui.tiffComboBox->currentIndex();
    *compressed = kind == ConvertedAndCompressed;
    *convertTo8Bit = kind != Normal;
    settings.setValue(kTiffKindKey, kind);
    settings.setValue(kTiffKindFor8BitKey, !sixteenBitAllowed);
    return true;
}
