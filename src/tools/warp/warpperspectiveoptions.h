#pragma once

#include "abstractwarpgridoptionswidget.h"

class QPushButton;
class QSvgWidget;

/// The options for straightening the picture by lines that the user draws on it.
class WarpPerspectiveOptions : public AbstractWarpGridOptionsWidget
{
    Q_OBJECT

public:
    explicit WarpPerspectiveOptions(QWidget *anchor);

    /// Takes the place of the help.
    void setWarning(const QString &text) override;
    void setApplyDisabled(bool disabled);
    void onShowGeometryWarning(bool hasWarning);

signals:
    // By the user
    void resetRequested();
    void applyRequested();

protected:
    QString title() const override { return modeText(editMode()); }
    QString modeText(EditMode mode) const override;
    void retranslate() override;

private:
    QString help() const;

    QLabel *m_help;
    QSvgWidget *m_warningIcon;
    QPushButton *m_reset;
    QPushButton *m_apply;
};
