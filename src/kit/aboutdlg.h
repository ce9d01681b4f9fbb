#pragma once

#include "basedialog.h"

#include <memory>

class QThread;

namespace Ui {
class aboutDlg;
}

/// Product, version and licences. It closes when the user clicks elsewhere.
class CAboutDlg : public JUV_NAMESPACE::CBaseDialog
{
    Q_OBJECT

public:
    explicit CAboutDlg(QWidget *parent = nullptr, Qt::WindowFlags flags = {});
    ~CAboutDlg() override;

    /// Shows one and returns at once. It deletes itself when it is closed.
    static CAboutDlg *showOver(QWidget *parent);

    /// Adds a word to the product's name, such as the host application.
    void updateProductName(const QString &addition);

protected:
    bool event(QEvent *event) override;

private:
    void retranslate();
    void showLicenses();

    const std::unique_ptr<Ui::aboutDlg> m_ui;
    std::unique_ptr<QThread> m_licenseReader;
    bool m_wasActive = false;
};
