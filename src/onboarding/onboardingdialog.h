#pragma once

#include "kit/basedialog.h"

#include <QDate>

#include <memory>

class QUrl;

namespace Ui {
class OnboardingDialog;
}

/// Welcomes the user, who can choose here how often it appears.
///
/// It shows the program's own page at once. When the preferences file names a page of the maker,
/// that one takes its place as soon as its host has answered.
class COnboardingDialog : public JUV_NAMESPACE::CBaseDialog
{
    Q_OBJECT

public:
    /// The settings store these numbers.
    enum ShowFrequency { Everytime, Everyweek, FirstStart, Never };
    Q_ENUM(ShowFrequency)

    explicit COnboardingDialog(QWidget *parent);
    ~COnboardingDialog() override;

    /// Whether it is due at the start of the program.
    static bool shouldBeShown(const QDate &today = QDate::currentDate());

protected:
    void showEvent(QShowEvent *event) override;

private:
    void showOfflinePage();
    void showOnlinePageWhenReached();
    void setPage(QWidget *page);

    const std::unique_ptr<Ui::OnboardingDialog> m_ui;
    QWidget *m_page = nullptr;
};

/// The maker's page, filled into the template of the preferences file; empty when that has none.
QUrl getOnlineWebUrl(const QString &language);
