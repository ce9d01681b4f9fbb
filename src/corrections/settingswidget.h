#pragma once

#include <QList>
#include <QWidget>

class ICorrectionModuleHost;
class QVBoxLayout;

/// The column with the settings of all corrections, one below the other.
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
    /// The controls that Tab goes to, in their order.
    QList<QWidget *> orderedControls() const;

    QWidget *m_content;
    QVBoxLayout *m_panels;
};
