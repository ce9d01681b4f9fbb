#pragma once

#include "kit/basedialog.h"

#include <memory>

namespace Ui {
class CrashPostDialog;
}

/// Shows the user what a crash report holds, and sends it with their comments.
///
/// When no service is set, the report is kept as a file, and the user sees where.
class CrashPostDialog : public JUV_NAMESPACE::CBaseDialog
{
    Q_OBJECT

public:
    CrashPostDialog();
    ~CrashPostDialog() override;

private:
    void makeReport();

    const std::unique_ptr<Ui::CrashPostDialog> m_ui;
    const bool m_canSend;
};
