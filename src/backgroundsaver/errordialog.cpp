#include "errordialog.h"

#include "errorcollection.h"
#include "ui_errordialog.h"

#include <QFileInfo>
#include <QGridLayout>
#include <QKeyEvent>
#include <QPainter>
#include <QScreen>

using namespace ApplicationCommand;

namespace {

constexpr int kArrow = 10; // its height, and half its width
constexpr int kTipFromRight = 3 * kArrow;
constexpr int kIcon = 20;
constexpr int kSpacing = 10;

// What the links of a picture lead to.
const QString kAgain = QStringLiteral("again");
const QString kElsewhere = QStringLiteral("elsewhere");

QString reasonOf(int code)
{
    switch (code) {
    case InputNotFound:
        return CErrorDialog::tr("the input image could not be found.");
    case SameNameExists:
        return CErrorDialog::tr(
            "a file with the same name already exists in the destination folder.");
    case NoSpaceLeft:
        return CErrorDialog::tr("there's no more space on the destination drive.");
    case WriteProtected:
        return CErrorDialog::tr("the destination folder is write protected.");
    case FolderNotFound:
        return CErrorDialog::tr("the destination folder couldn't be found.");
    case NotEnoughMemory:
        return CErrorDialog::tr("there's not enough memory. Please close other programs and try "
                                "again.");
    case InputChanged:
        return CErrorDialog::tr("another program has changed the input image.");
    case Canceled:
        return CErrorDialog::tr("the operation was canceled.");
    default:
        return CErrorDialog::tr("a processing error occurred.");
    }
}

} // namespace

CErrorDialog::CErrorDialog(const ErrorCollection &errors, QWidget *window)
    : QWidget(window, Qt::Popup | Qt::FramelessWindowHint | Qt::NoDropShadowWindowHint),
      m_errors(errors),
      m_ui(std::make_unique<Ui::ErrorDialog>())
{
    setAttribute(Qt::WA_DeleteOnClose);
    m_ui->setupUi(this);
    connect(m_ui->closeButton, &QToolButton::clicked, this, &CErrorDialog::givenUp);
    connect(m_ui->closeButton, &QToolButton::clicked, this, &QWidget::close);
    connect(&errors, &ErrorCollection::errorsChanged, this, [this] {
        if (!m_errors.isErrorExist())
            return; // the user may still read the old ones
        fillErrorsList();
        fit();
    });
    fillErrorsList();
}

CErrorDialog::~CErrorDialog() = default;

QString CErrorDialog::textFor(SaveErrorCode code, qsizetype count)
{
    const QString start = count < 2 ? tr("1 image couldn't be saved as ")
                                    : tr("%1 images couldn't be saved as ").arg(count);
    return start + reasonOf(code);
}

void CErrorDialog::showAt(QPoint position)
{
    m_anchor = position;
    show();
}

void CErrorDialog::showEvent(QShowEvent *event)
{
    fit(); // the texts have their fonts by now
    QWidget::showEvent(event);
}

void CErrorDialog::fillErrorsList()
{
    while (const QLayoutItem *const item = m_ui->verticalLayout_4->takeAt(0)) {
        item->widget()->hide();
        item->widget()->deleteLater(); // its link may have caused this call
        delete item;
    }
    int code = NoError;
    for (const auto &[errorCode, file] : m_errors.errors().asKeyValueRange()) {
        if (errorCode != code)
            addTitle(errorCode);
        code = errorCode;
        addFile(code, file);
    }
}

void CErrorDialog::addTitle(int code)
{
    auto *const title = new QLabel(textFor(SaveErrorCode(code), m_errors.errors().count(code)));
    title->setObjectName("errorTitle");
    title->setWordWrap(true);
    title->setContentsMargins(0, kSpacing, 0, 0);
    m_ui->verticalLayout_4->addWidget(title);
    title->show(); // in a visible list, Qt would show it too late for `fit`
}

void CErrorDialog::addFile(int code, const PendingFile &file)
{
    auto *const row = new QWidget;
    auto *const layout = new QGridLayout(row);
    layout->setContentsMargins(0, 0, 0, 0);
    layout->setHorizontalSpacing(kSpacing);
    layout->setVerticalSpacing(2);
    layout->setColumnStretch(1, 1);
    auto *const icon = new QLabel;
    icon->setPixmap(QIcon(":/icons/image.svg").pixmap(QSize(kIcon, kIcon), devicePixelRatio()));
    icon->setFixedSize(kIcon, kIcon);
    auto *const name = new QLabel;
    name->setObjectName("errorFile");
    name->setToolTip(file.input());
    auto *const links = new QLabel;
    links->setObjectName("errorLinks");
    const auto link = [](const QString &target, const QString &text) {
        return QString("<a href=\"%1\" style=\"color:#ffffff;\">%2</a>").arg(target, text);
    };
    // In the same place it would replace a file that the user doesn't know of.
    const QString again = code == SameNameExists ? QString() : link(kAgain, tr("Save again"));
    links->setText(again + (again.isEmpty() ? "" : "&nbsp;&nbsp;&nbsp;") +
                   link(kElsewhere, tr("Save as...")));
    connect(links, &QLabel::linkActivated, this,
            [this, file](const QString &target) { follow(target, file); });
    layout->addWidget(icon, 0, 0);
    layout->addWidget(name, 0, 1);
    layout->addWidget(links, 1, 1);
    m_ui->verticalLayout_4->addWidget(row);
    row->show();

    name->ensurePolished(); // for the font of the style sheet
    const QMargins margins = m_ui->verticalLayout_4->contentsMargins();
    const int room = m_ui->lineWidget->maximumWidth() - margins.left() - kIcon - kSpacing;
    name->setText(
        name->fontMetrics().elidedText(QFileInfo(file.input()).fileName(), Qt::ElideMiddle, room));
}

void CErrorDialog::follow(const QString &link, const PendingFile &file)
{
    const PendingFile kept = file; // the row is deleted with the error
    if (link == kAgain) {
        emit saveAgainWanted(kept);
        if (!m_errors.isErrorExist())
            close();
        return;
    }
    close(); // a popup would keep all clicks from the next dialog
    emit otherPlaceWanted(kept);
}

// As high as the list needs, if there is room above the tip.
void CErrorDialog::fit()
{
    const auto heightWithList = [this](int listHeight) {
        m_ui->scrollArea->setFixedHeight(listHeight);
        m_ui->errorWidgetInternal->updateGeometry();
        return layout()->minimumSize().height();
    };
    const int room = std::min(maximumHeight(), m_anchor.y() - screen()->availableGeometry().top());
    const QMargins margins = m_ui->verticalLayout_3->contentsMargins();
    const int needed = m_ui->verticalLayout_4->totalHeightForWidth(minimumWidth() - margins.left() -
                                                                   margins.right());
    const int height = heightWithList(std::clamp(room - heightWithList(0), 0, needed));
    resize(width(), height);
    move(m_anchor.x() + kTipFromRight - width(), m_anchor.y() - kArrow / 2 - height);

    const QPolygon arrow = lowerEdge();
    setMask(QRegion(0, 0, width(), arrow.first().y() + 1) + QRegion(arrow.translated(0, 1)));
}

QPolygon CErrorDialog::lowerEdge() const
{
    const int bottom = height() - kArrow;
    const int tip = width() - kTipFromRight;
    return QPolygon({{0, bottom},
                     {tip - kArrow, bottom},
                     {tip, bottom + kArrow},
                     {tip + kArrow, bottom},
                     {width() - 1, bottom}});
}

void CErrorDialog::paintEvent(QPaintEvent *)
{
    QPainter painter(this);
    painter.fillRect(rect(), QColor(0x232323));
    painter.setPen(QColor(0x3b3b3b));
    painter.drawPolyline(lowerEdge());
}

void CErrorDialog::keyPressEvent(QKeyEvent *)
{
    close();
}

void CErrorDialog::hideEvent(QHideEvent *event)
{
    QWidget::hideEvent(event);
    emit closed();
}
