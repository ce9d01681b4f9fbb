#pragma once

#include "calibration/afmodulesmanager.h"
#include "kit/basedialog.h"

class ModuleDownload;
class QLabel;
class QListWidget;
class QPushButton;

/// Lets the user pick the calibration module that fits the lens, and downloads it when needed.
class CCafDialog : public JUV_NAMESPACE::CBaseDialog
{
    Q_OBJECT

public:
    CCafDialog(const QList<CalibrationChoice> &choices, QWidget *parent);

    /// Installed, once the dialog is accepted.
    const CalibrationChoice &chosen() const;

private:
    void takeChosen();

    const QList<CalibrationChoice> m_choices;
    QListWidget *m_list;
    QLabel *m_message;
    QPushButton *m_ok;
    ModuleDownload *m_download = nullptr;
};

/// Finds a calibration module for the opened picture and takes it into use. Asks the user for what
/// only they know: the camera's own file, or which of several modules to take.
bool chooseCalibrationModule(QWidget *parent);
