#pragma once

#include <QFrame>

class CUndoCommand;
class ICorrectionModuleHost;
class QPushButton;

/// The bar over the picture that goes with the open tool of a correction module.
class CBaseCorrectionToolPane : public QFrame
{
    Q_OBJECT

public:
    CBaseCorrectionToolPane(QWidget *parent, ICorrectionModuleHost *host, const QString &moduleId);

    ICorrectionModuleHost *host() const { return m_host; }
    /// Of the module.
    const QString &name() const { return m_name; }

public slots:
    /// Applies the tool's work and closes it.
    void apply();
    /// Undoes the tool's work and leaves it open.
    void reset();

signals:
    void preview();
    void onColorChanged(QColor color);
    void onCreateUndoCommand(QString text);
    void onPushUndoCommand(CUndoCommand *command);

protected:
    /// Sets all texts. Bars call it when they are built; after that it follows the language.
    virtual void retranslate() {}
    void changeEvent(QEvent *event) override;

    /// A narrower bar has to do without some texts.
    static constexpr int kWidthForAll = 820;
    static constexpr int kButtonWidth = 130;

    /// In the form that all buttons of these bars have.
    static QPushButton *createButton(const char *name);

private:
    ICorrectionModuleHost *m_host;
    QString m_name;
};
