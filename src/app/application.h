#pragma once

#include "kit/errstrings.h"

#include <QApplication>

/// The program as the desktop sees it.
///
/// An exception in an event handler ends neither the program nor the picture that is open.
class CApplication : public QApplication
{
    Q_OBJECT

public:
    CApplication(int &argc, char **argv);
    ~CApplication() override;

    /// The settings must be known.
    void setUpAppearance();

    bool notify(QObject *receiver, QEvent *event) override;

private:
    JUV_NAMESPACE::CErrStrings m_errors;
};
