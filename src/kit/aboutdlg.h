#pragma once

#include "kit/basedialog.h"

#include <memory>

/// Product, version and licences. It closes when the user clicks elsewhere, and deletes itself.
class CAboutDlg : public JUV_NAMESPACE::CBaseDialog
{
    Q_OBJECT

public:
    explicit CAboutDlg(QWidget *parent = nullptr, Qt::WindowFlags flags = {});
    ~CAboutDlg() override;

    /// Adds a word to the product's name, such as the host application.
    void updateProductName(const QString &addition);

private:
    struct Private;
    const std::unique_ptr<Private> m_private;
};
