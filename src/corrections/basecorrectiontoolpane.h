#pragma once

#include <QFrame>

class CUndoCommand;
class ICorrectionModuleHost;
class QHBoxLayout;
class QPushButton;
class QSvgWidget;

/// The bar over the picture that goes with the open tool of a correction module: the tool's icon,
/// its own controls, "Reset" and "Apply".
class CBaseCorrectionToolPane : public QFrame
{
    Q_OBJECT

public:
    CBaseCorrectionToolPane(QWidget *parent, ICorrectionModuleHost *host, const QString &moduleId);

    ICorrectionModuleHost *host() const { return m_host; }
    /// Of the module.
    const QString &name() const { return m_name; }
    void setIcon(const QString &resource);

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
    /// Where the tool's own controls stand, between its icon and the buttons.
    QHBoxLayout *controls() const { return m_controls; }
    /// Before "Reset" and "Apply".
    void addBeforeButtons(QWidget *widget);
    QPushButton *addButton(const char *name);
    /// Lets a narrow bar do without the widget.
    void hideWhenNarrow(QWidget *widget) { m_hiddenWhenNarrow.append(widget); }

    /// Sets all texts. Bars with texts of their own call it when they are built; after that it
    /// follows the language.
    virtual void retranslate();
    void changeEvent(QEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;

private:
    ICorrectionModuleHost *m_host;
    QString m_name;
    QSvgWidget *m_icon;
    QHBoxLayout *m_controls;
    QHBoxLayout *m_buttonRow;
    QList<QPushButton *> m_buttons;
    QList<QWidget *> m_hiddenWhenNarrow;
    QPushButton *m_apply;
    QPushButton *m_reset;
};
