#pragma once

#include "kit/basedialog.h"

class QCheckBox;

/// Tells that the host application can't take the edited picture back; run it with `exec`.
class CHostWarningDlg : public JUV_NAMESPACE::CBaseDialog
{
    Q_OBJECT

public:
    explicit CHostWarningDlg(QWidget *parent = nullptr);

    bool hasUserChosenToQuit() const { return m_userChoseToQuit; }

private slots:
    void onShowExplanatoryCheckBox(bool show);
    void onQuitClicked();

private:
    bool m_userChoseToQuit = false;
};
