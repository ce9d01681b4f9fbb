#pragma once

#include "kit/basedialog.h"

#include <memory>

namespace Ui {
class FileSaveDialog;
}

/// Asks how a picture should be written. Each of the questions below shows its own page.
class CFileSaveDialog : public JUV_NAMESPACE::CBaseDialog
{
    Q_OBJECT

public:
    explicit CFileSaveDialog(QWidget *parent);
    ~CFileSaveDialog() override;

    /// The number of entries on the page for TIFF files, -1 on the other one.
    Q_INVOKABLE int tiffOptionsAmount() const;

private:
    friend bool askJpegSaveOptions(QWidget *, int *);
    friend bool askTiffSaveOptions(QWidget *, bool, bool *, bool *);

    const std::unique_ptr<Ui::FileSaveDialog> m_ui;
};

// They start from the last choice and remember the new one. When the user cancels, they return
// false and change nothing.

bool askJpegSaveOptions(QWidget *parent, int *quality);
bool askTiffSaveOptions(QWidget *parent, bool sixteenBitAllowed, bool *compressed,
                        bool *convertTo8Bit);
