#pragma once

#include "kit/basedialog.h"

#include <memory>
#include <optional>

class QPushButton;

namespace Ui {
class preferencesDlg;
}

/// The program's preferences.
///
/// The background follows its slider at once; all else changes when the user saves.
class CPreferencesDlg : public JUV_NAMESPACE::CBaseDialog
{
    Q_OBJECT

public:
    /// The controls for updates are hidden when it isn't known whether the program looks for them.
    CPreferencesDlg(QWidget *parent, std::optional<bool> checksForUpdates, int backgroundLevel);
    ~CPreferencesDlg() override;

    bool eventFilter(QObject *watched, QEvent *event) override;

signals:
    /// A level of grey. Only the last one of a saved dialog is to be kept.
    void backgroundChanged(int newBackgroundColor, bool saveChanges);
    void requestCheckForUpdate();
    void autoCheckForUpdateChanged(bool check);

public slots:
    void onCheckForUpdateRequestCompleted() { m_canCheckNow = true; }
    void accept() override;
    void reject() override;

private:
    QPushButton *addButton(const QString &name, const QString &text);
    void setUpSliders();
    void onCheckNow();

    const std::unique_ptr<Ui::preferencesDlg> m_ui;
    const int m_initialBackground;
    bool m_canCheckNow = true;
    bool m_isOverLink = false;
};
