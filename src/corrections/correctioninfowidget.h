#pragma once

#include <QWidget>

class LinkPainter;
class QTextEdit;

/// A message about the present picture, among the controls of a settings panel.
///
/// Below the text it has a link. Hidden at first.
class CorrectionInfoWidget : public QWidget
{
    Q_OBJECT

public:
    explicit CorrectionInfoWidget(QWidget *parent);

    QString message() const;
    void setMessage(const QString &message);
    /// The icon is one of "ok", "folder", "update" and "download".
    void setLink(const QString &text, const QString &icon);

signals:
    void linkActivated();

private:
    QTextEdit *m_message;
    LinkPainter *m_link;
};
