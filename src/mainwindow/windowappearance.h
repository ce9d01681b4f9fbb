#pragma once

#include "windowcontext.h"

#include <QByteArray>
#include <QObject>

/// How the window stands on the screen, and the grey around the pictures.
class WindowAppearance : public QObject
{
    Q_OBJECT

public:
    explicit WindowAppearance(const WindowContext &context);

public slots:
    /// A grey level of 0 to 255; a negative one stands for the stored one.
    void setBackgroundColor(int color, bool saveChanges);
    void onChangeScreenMode();
    void onExitFullScreenMode();

signals:
    void screenModeChanged();

private:
    const WindowContext m_context;
    QByteArray m_normalGeometry; // while full screen
    bool m_wasMaximized = false;
};
