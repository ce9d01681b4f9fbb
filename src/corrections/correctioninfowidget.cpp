#include "correctioninfowidget.h"

#include "linkpainter.h"

#include <QAbstractTextDocumentLayout>
#include <QIcon>
#include <QTextEdit>
#include <QVBoxLayout>

#include <cmath>

CorrectionInfoWidget::CorrectionInfoWidget(QWidget *parent)
    : QWidget(parent), m_message(new QTextEdit), m_link(new LinkPainter(this))
{
    m_message->setFrameShape(QFrame::NoFrame);
    m_message->setReadOnly(true);
    m_message->setTextInteractionFlags(Qt::NoTextInteraction);
    m_message->setVerticalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    m_message->setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    m_message->setFocusPolicy(Qt::NoFocus);
    m_message->viewport()->setCursor(Qt::ArrowCursor);
    m_message->document()->setDocumentMargin(0);
    m_message->setStyleSheet("border: none; background: transparent;");
    // As high as the text, which depends on the width.
    connect(m_message->document()->documentLayout(),
            &QAbstractTextDocumentLayout::documentSizeChanged, m_message,
            [this](const QSizeF &size) { m_message->setFixedHeight(std::ceil(size.height())); });

    auto *layout = new QVBoxLayout(this);
    layout->setContentsMargins(0, 10, 0, 15);
    layout->setSpacing(4);
    layout->addWidget(m_message);
    layout->addWidget(m_link);
    connect(m_link, &LinkPainter::clicked, this, &CorrectionInfoWidget::linkActivated);
    hide();
}

QString CorrectionInfoWidget::message() const
{
    return m_message->toPlainText();
}

void CorrectionInfoWidget::setMessage(const QString &message)
{
    m_message->setText(message);
}

void CorrectionInfoWidget::setLink(const QString &text, const QString &icon)
{
    const QString file = ":/icons/correctionInfo/distortion_" + icon + "_%1.svg";
    m_link->setIcons(QIcon(file.arg("idle")), QIcon(file.arg("hover")), QIcon(file.arg("down")));
    m_link->setText(text);
}
