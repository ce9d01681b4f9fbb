#pragma once

#include <QList>
#include <QWidget>

class ICorrectionModuleHost;
class ICorrectionModuleInterface;
class QVBoxLayout;

/// The column with the settings of all corrections, one below the other.
class CSettingsWidget : public QWidget
{
    Q_OBJECT

public:
    explicit CSettingsWidget(QWidget *parent = nullptr);

    /// Call it once. The panels keep the order of the modules.
    void addCorrectionModules(const QList<ICorrectionModuleInterface *> &modules,
                              ICorrectionModuleHost *host);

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
