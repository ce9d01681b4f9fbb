#include "messagebox.h"

#include "utils/settings.h"

#include <QAbstractTextDocumentLayout>
#include <QApplication>
#include <QCheckBox>
#include <QGridLayout>
#include <QLabel>
#include <QPainter>
#include <QPushButton>
#include <QSvgWidget>
#include <QTextDocument>
#include <QTimer>

#include <cmath>
#include <memory>

using namespace std::chrono_literals;
using JUV_NAMESPACE::CSettings;

namespace {

constexpr auto kRememberKey = "JuvDontShowAgainWarp";

/// Fits any width: names of files that are longer than a line break between two letters.
class MessageText : public QLabel
{
public:
    explicit MessageText(const QString &text) : QLabel(text) { setWordWrap(true); }

    QSize minimumSizeHint() const override { return {0, 0}; }
    int heightForWidth(int width) const override
    {
        return int(std::ceil(brokenInto(width)->size().height()));
    }

protected:
    void paintEvent(QPaintEvent *) override
    {
        const auto lines = brokenInto(width());
        QAbstractTextDocumentLayout::PaintContext look;
        look.palette.setColor(QPalette::Text, palette().color(foregroundRole()));
        QPainter painter(this);
        painter.translate(0, std::round((height() - lines->size().height()) / 2));
        lines->documentLayout()->draw(&painter, look);
    }

private:
    std::unique_ptr<QTextDocument> brokenInto(int width) const
    {
        auto lines = std::make_unique<QTextDocument>();
        lines->setDocumentMargin(0);
        lines->setDefaultFont(font());
        QTextOption option;
        option.setWrapMode(QTextOption::WrapAtWordBoundaryOrAnywhere);
        lines->setDefaultTextOption(option);
        if (Qt::mightBeRichText(text()))
            lines->setHtml(text());
        else
            lines->setPlainText(text());
        lines->setTextWidth(width);
        return lines;
    }
};

} // namespace

CMessageBox::CMessageBox(QWidget *parent, const QString &text, Icon icon, RowPlace place)
    : CBaseDialog(parent)
{
    setObjectName("CMessageBox");
    auto *frame = new QHBoxLayout(this);
    frame->setContentsMargins({});
    auto *panel = new QWidget;
    panel->setObjectName("wBackgroundWidget");
    frame->addWidget(panel);

    const QString picture = icon == Icon::Information ? "info"
                            : icon == Icon::Alert     ? "alert"
                                                      : "question_mark";
    auto *iconWidget = new QSvgWidget(QString(":/icons/messagebox/%1_dark_icon.svg").arg(picture));
    iconWidget->setObjectName("iconWidget");
    iconWidget->setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed);
    auto *label = new MessageText(text);
    label->setObjectName("textLabel");
    m_buttons = new QHBoxLayout;
    m_buttons->setSpacing(11);

    auto *grid = new QGridLayout(panel);
    grid->setContentsMargins(28, 24, 21, 20);
    grid->setHorizontalSpacing(35);
    grid->setVerticalSpacing(0);
    grid->setColumnStretch(1, 1);
    grid->addWidget(iconWidget, 0, 0, Qt::AlignTop);
    grid->addWidget(label, 0, 1);
    grid->setRowMinimumHeight(1, 20);
    grid->setRowStretch(1, 1);
    if (place == RowPlace::BesideIcon)
        grid->addLayout(m_buttons, 2, 1);
    else
        grid->addLayout(m_buttons, 2, 0, 1, 2);
}

QPushButton *CMessageBox::addButton(const QString &name, const QString &text, Answer answer)
{
    auto *button = new QPushButton(text);
    button->setObjectName(name);
    button->setMinimumSize(80, 36);
    connect(button, &QPushButton::clicked, this, [this, answer] { done(answer); });
    m_buttons->addWidget(button);
    return button;
}

CMessageBox::Answer CMessageBox::ask(int height, Answer whenClosed)
{
    // One that stays on top may show already. It would hide this one, and couldn't be closed.
    const QWidget *const shown = QApplication::activeModalWidget();
    if (shown && shown->windowFlags().testFlag(Qt::WindowStaysOnTopHint))
        setWindowFlag(Qt::WindowStaysOnTopHint);
    fixSize({520, height});
    const int answer = exec();
    return answer == Rejected ? whenClosed : Answer(answer);
}

void CMessageBox::showSimpleMessageBox(QWidget *parent, const QString &text, Icon icon,
                                       const QString &buttonText, int height)
{
    CMessageBox box(parent, text, icon, RowPlace::FullWidth);
    box.setWindowFlag(Qt::WindowStaysOnTopHint);
    box.m_buttons->addStretch();
    box.addButton("mbSipleButton", buttonText, QMessageBox::Ok)->setDefault(true);
    box.m_buttons->addStretch();
    box.ask(height, QMessageBox::Ok);
}

void CMessageBox::information(QWidget *parent, const QString &text, int height)
{
    showSimpleMessageBox(parent, text, Icon::Information, tr("OK"), height);
}

void CMessageBox::warning(QWidget *parent, const QString &text, int height)
{
    showSimpleMessageBox(parent, text, Icon::Alert, tr("Close"), height);
}

void CMessageBox::critical(QWidget *parent, const QString &text, int height)
{
    warning(parent, text, height);
}

CMessageBox::Answer CMessageBox::yesNoMessage(QWidget *parent, const QString &text, int height,
                                              Answer byDefault)
{
    CMessageBox box(parent, text, Icon::Question, RowPlace::BesideIcon);
    box.m_buttons->addStretch();
    box.addButton("yesButton", tr("Yes"), QMessageBox::Yes)
        ->setDefault(byDefault == QMessageBox::Yes);
    box.addButton("noButton", tr("No"), QMessageBox::No)->setDefault(byDefault == QMessageBox::No);
    return box.ask(height, QMessageBox::No);
}

CMessageBox::Answer CMessageBox::okCancelRememberMessage(QWidget *parent, const QString &text,
                                                         int height)
{
    if (loadWarpCheckboxState())
        return QMessageBox::Ok;

    CMessageBox box(parent, text, Icon::Alert, RowPlace::FullWidth);
    auto *remember = new QCheckBox(tr("Remember my choice"));
    remember->setObjectName("rememberButton");
    box.m_buttons->addWidget(remember);
    box.m_buttons->addStretch();
    QPushButton *ok = box.addButton("okButton", tr("OK"), QMessageBox::Ok);
    ok->setDefault(true);
    ok->setFocus();
    box.addButton("cancelButton", tr("Cancel"), QMessageBox::Cancel);
    const Answer answer = box.ask(height, QMessageBox::Cancel);
    if (answer == QMessageBox::Ok && remember->isChecked())
        saveWarpCheckboxState(true);
    return answer;
}

CMessageBox::Answer CMessageBox::saveDiscardCancelMessage(QWidget *parent, const QString &text,
                                                          int height)
{
    CMessageBox box(parent, text, Icon::Question, RowPlace::BesideIcon);
    box.addButton("discardButton", tr("Don't save"), QMessageBox::Discard);
    box.m_buttons->addStretch();
    box.addButton("saveButton", tr("Save"), QMessageBox::Save)->setDefault(true);
    box.addButton("cancelButton", tr("Cancel"), QMessageBox::Cancel);
    return box.ask(height, QMessageBox::Cancel);
}

CMessageBox::Answer CMessageBox::overwriteMessage(QWidget *parent, const QString &text,
                                                  bool offerCopy, int height)
{
    CMessageBox box(parent, text, Icon::Alert, RowPlace::BesideIcon);
    box.addButton("overwriteButton", tr("Overwrite"), QMessageBox::Yes);
    box.m_buttons->addStretch();
    if (offerCopy)
        box.addButton("copyButton", tr("Save a copy"), QMessageBox::Save)->setDefault(true);
    box.addButton("cancelButton", tr("Cancel"), QMessageBox::Cancel)->setDefault(!offerCopy);
    return box.ask(height, QMessageBox::Cancel);
}

CMessageBox::Answer CMessageBox::putBackMessage(QWidget *parent, const QString &text, int height)
{
    CMessageBox box(parent, text, Icon::Alert, RowPlace::BesideIcon);
    box.addButton("deleteButton", tr("Delete the copy"), QMessageBox::Discard);
    box.m_buttons->addStretch();
    box.addButton("putBackButton", tr("Put back"), QMessageBox::Yes)->setDefault(true);
    box.addButton("laterButton", tr("Later"), QMessageBox::Cancel);
    return box.ask(height, QMessageBox::Cancel);
}

bool CMessageBox::rotateQuestion(QWidget *parent, const QString &text, int height)
{
    CMessageBox box(parent, text, Icon::Question, RowPlace::BesideIcon);
    box.m_buttons->addStretch();
    box.addButton("rotateButton", tr("Rotate"), QMessageBox::Yes)->setDefault(true);
    box.addButton("cancelButton", tr("Cancel"), QMessageBox::Cancel);
    return box.ask(height, QMessageBox::Cancel) == QMessageBox::Yes;
}

CMessageBox::Answer
CMessageBox::backgroundProcessingCancelMessage(QWidget *parent, const QString &text,
                                               const std::function<bool()> &isSaved)
{
    CMessageBox box(parent, text, Icon::Alert, RowPlace::BesideIcon);
    box.m_buttons->addStretch();
    box.addButton("dontQuitButton", tr("Don't quit"), QMessageBox::Cancel);
    box.addButton("quitWithoutSavingButton", tr("Quit without saving"), QMessageBox::Discard)
        ->setDefault(true);
    return box.askUntil(isSaved, QMessageBox::Discard);
}

bool CMessageBox::waitMessage(QWidget *parent, const QString &text,
                              const std::function<bool()> &isDone)
{
    CMessageBox box(parent, text, Icon::Information, RowPlace::BesideIcon);
    box.m_buttons->addStretch();
    box.addButton("cancelButton", tr("Cancel"), QMessageBox::Cancel)->setDefault(true);
    return box.askUntil(isDone, QMessageBox::Ok) == QMessageBox::Ok;
}

CMessageBox::Answer CMessageBox::askUntil(const std::function<bool()> &isDone, Answer answer)
{
    QTimer look;
    connect(&look, &QTimer::timeout, this, [&] {
        // A dialog that opened meanwhile comes first, such as the one with the options for saving.
        if (QApplication::activeModalWidget() == this && isDone())
            done(answer);
    });
    look.start(100ms);
    return ask(kUsualHeight, QMessageBox::Cancel);
}

void CMessageBox::saveWarpCheckboxState(bool remember)
{
    CSettings().setValue(kRememberKey, remember);
}

bool CMessageBox::loadWarpCheckboxState()
{
    return CSettings().value(kRememberKey, false).toBool();
}
