#pragma once

#include "armodel.h"

#include <QPointer>
#include <QWidget>

class CStyledComboBox;
class QComboBox;
class QLineEdit;

/// A list of ratios of width to height. The user can also type another one.
class ARWidget : public QWidget
{
    Q_OBJECT

public:
    explicit ARWidget(QWidget *parent = nullptr);

    /// Replaces the list, and chooses its second entry if there is one.
    void setAspectRatios(const QList<AspectRatio> &ratios);
    void selectEntry(int row, bool byUser);

    /// Of the current entry, also while a ratio is being typed.
    double currentAspectRatio() const;
    int currentAspectRatioIndex() const;
    QString currentAspectRatioToString() const;

    /// Emits no signal. A ratio that isn't in the list changes nothing.
    Q_INVOKABLE void setCurrentAspectRatio(double ratio);
    Q_INVOKABLE void setCurrentAspectRatioAndEmitSignal(double ratio);

    QComboBox *comboBox() const;

    bool eventFilter(QObject *watched, QEvent *event) override;

signals:
    void aspectRatioChanged(double value);
    /// The program chose, not the user.
    void autoAspectRatioChanged(double value);

private:
    void showEntry(int row);
    void startTyping();
    void stopTyping();
    void confirmTyped();

    CStyledComboBox *m_comboBox;
    QLineEdit *m_edit;               // lies over the combo box while the user types
    QPointer<QWidget> m_focusBefore; // what had the focus before the user typed
    ARModel *m_model = nullptr;
    int m_row = -1;
};
