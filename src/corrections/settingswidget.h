#pragma once

#include <QWidget>

class ICorrectionModuleHost;
class QVBoxLayout;

/// The column with the settings of all corrections, one below the other. Tab goes through them all.
class CSettingsWidget : public QWidget
{
    Q_OBJECT

public:
    explicit CSettingsWidget(QWidget *parent = nullptr);

    /// Shows the settings of the host's modules. Call it once, when the host has them all.
    void addCorrectionModules(ICorrectionModuleHost *host);

signals:
    void heightIsChanged(int height);

protected:
    void showEvent(QShowEvent *event) override;

private:
    void onChildWidgetHeightIsChanged();

    QWidget *m_content;
    QVBoxLayout *m_panels;
};
