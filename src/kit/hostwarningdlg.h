#pragma once

#include "basedialog.h"

#include <memory>

namespace Ui {
class HostWarningDlg;
}

/// Warns that the host application can't take the edited picture back; run it with `exec`.
class CHostWarningDlg : public JUV_NAMESPACE::CBaseDialog
{
    Q_OBJECT

public:
    explicit CHostWarningDlg(QWidget *parent = nullptr);
    ~CHostWarningDlg() override;

    bool hasUserChosenToQuit() const { return m_userChoseToQuit; }

protected:
    void changeEvent(QEvent *event) override;

private:
    void fit();

    const std::unique_ptr<Ui::HostWarningDlg> m_ui;
    bool m_userChoseToQuit = false;
};
