#include "arwidget.h"

#include "shortcutoverridefilter.h"
#include "styledcombobox.h"
#include "utils/log.h"

#include <QAbstractItemView>
#include <QApplication>
#include <QHBoxLayout>
#include <QLineEdit>
#include <QMouseEvent>
#include <QPainter>
#include <QRegularExpressionValidator>
#include <QSignalBlocker>
#include <QStyleOptionComboBox>

namespace {

class ARDelegate : public CStyledComboBoxDelegate
{
public:
    void paint(QPainter *painter, const QStyleOptionViewItem &option,
               const QModelIndex &index) const override
    {
        if (index.flags() != Qt::NoItemFlags)
            CStyledComboBoxDelegate::paint(painter, option, index);
        else
            painter->fillRect(option.rect, QColor(0x66, 0x66, 0x66)); // the separator
    }
};

/// Photographers also write 5:7, or 13x18, as sizes of prints are called.
class RatioValidator : public QRegularExpressionValidator
{
public:
    explicit RatioValidator(QObject *parent)
        : QRegularExpressionValidator(QRegularExpression(ARModel::ratioPattern()), parent)
    {
    }

    State validate(QString &text, int &position) const override
    {
        for (const QChar sign : {u'x', u'X', u'×', u':'})
            text.replace(sign, '/');
        return QRegularExpressionValidator::validate(text, position);
    }
};

} // namespace

ARWidget::ARWidget(QWidget *parent)
    : QWidget(parent),
      m_comboBox(new CStyledComboBox(this, new ARDelegate)),
      m_edit(new QLineEdit(m_comboBox))
{
    setFocusPolicy(Qt::NoFocus);
    m_comboBox->setSizeAdjustPolicy(QComboBox::AdjustToContentsOnFirstShow);
    m_comboBox->setContextMenuPolicy(Qt::NoContextMenu);
    m_comboBox->setMaxVisibleItems(16);
    auto *layout = new QHBoxLayout(this);
    layout->setContentsMargins({});
    layout->addWidget(m_comboBox);

    m_edit->hide();
    m_edit->setObjectName("aspectRatioEdit");
    m_edit->setStyleSheet("QLineEdit { padding: 0px; border: none; background: transparent; }");
    m_edit->setContextMenuPolicy(Qt::NoContextMenu);
    m_edit->setValidator(new RatioValidator(m_edit));

    // The window's shortcuts for these keys would take them away.
    ShortcutOverrideFilter::installAt(*m_edit, {Qt::Key_Return, Qt::Key_Enter, Qt::Key_Escape});
    ShortcutOverrideFilter::installAt(*m_comboBox->view(), {Qt::Key_Return, Qt::Key_Enter});

    connect(m_comboBox, &QComboBox::activated, this, [this](int row) { selectEntry(row, true); });
    connect(m_edit, &QLineEdit::returnPressed, this, &ARWidget::confirmTyped);
    const auto setPromptItalic = [this] {
        QFont font;
        font.setItalic(m_edit->text().isEmpty());
        m_edit->setFont(font);
    };
    connect(m_edit, &QLineEdit::textChanged, this, setPromptItalic);
    setPromptItalic();
}

QComboBox *ARWidget::comboBox() const
{
    return m_comboBox;
}

void ARWidget::setAspectRatios(const QList<AspectRatio> &ratios)
{
    stopTyping();
    m_model = new ARModel(ratios, m_comboBox); // the combo box deletes the one before
    m_comboBox->setModel(m_model);
    showEntry(ratios.size() > 1 ? 1 : m_comboBox->currentIndex());
}

void ARWidget::showEntry(int row)
{
    m_row = row;
    const QSignalBlocker blocker(m_comboBox);
    m_comboBox->setCurrentIndex(row);
}

void ARWidget::selectEntry(int row, bool byUser)
{
    if (!m_model)
        return;
    if (row == m_model->addCustomRow()) {
        startTyping();
        return;
    }
    stopTyping();
    showEntry(row);
    if (byUser)
        emit aspectRatioChanged(m_model->ratioByIndex(row));
    else
        emit autoAspectRatioChanged(m_model->ratioByIndex(row));
}

double ARWidget::currentAspectRatio() const
{
    return m_model ? m_model->ratioByIndex(m_row) : AspectRatio::kUnconstrained;
}

int ARWidget::currentAspectRatioIndex() const
{
    return m_row < 0 ? 1 : m_row;
}

QString ARWidget::currentAspectRatioToString() const
{
    if (!CHECK("ARWidget::currentAspectRatioToString", m_model))
        return "Unknown";
    return m_model->ratioDisplayByIndex(m_row);
}

void ARWidget::setCurrentAspectRatio(double ratio)
{
    const int row = m_model ? m_model->indexOfRatio(ratio) : -1;
    if (row < 0 || row == m_row)
        return;
    stopTyping();
    showEntry(row);
}

void ARWidget::setCurrentAspectRatioAndEmitSignal(double ratio)
{
    setCurrentAspectRatio(ratio);
    emit aspectRatioChanged(currentAspectRatio());
}

void ARWidget::startTyping()
{
    const QSignalBlocker blocker(m_comboBox);
    m_comboBox->setCurrentIndex(-1); // shows no entry behind the typed text

    QStyleOptionComboBox option;
    option.initFrom(m_comboBox);
    m_edit->setGeometry(m_comboBox->style()->subControlRect(
        QStyle::CC_ComboBox, &option, QStyle::SC_ComboBoxEditField, m_comboBox));
    m_edit->setPlaceholderText(tr("Enter ratio (W/H)"));
    m_edit->clear();
    m_edit->show();
    m_focusBefore = QApplication::focusWidget();
    m_edit->setFocus();
    qApp->installEventFilter(this);
}

void ARWidget::stopTyping()
{
    if (m_edit->isHidden())
        return;
    qApp->removeEventFilter(this);
    if (m_edit->hasFocus())
        (m_focusBefore ? m_focusBefore : m_comboBox)->setFocus();
    m_edit->hide();
    showEntry(m_row);
}

void ARWidget::confirmTyped()
{
    if (const std::optional<AspectRatio> ratio = ARModel::parseRatio(m_edit->text()))
        selectEntry(m_model->addRatio(*ratio), true);
}

// Sees all events of the application while the user types: a click anywhere else ends this, as do
// the loss of the focus and the keys that would reach the list or the dialog around it.
bool ARWidget::eventFilter(QObject *watched, QEvent *event)
{
    if (m_edit->isHidden())
        return false;
    if (event->type() == QEvent::MouseButtonPress) {
        const QPointF mouse = static_cast<QMouseEvent *>(event)->globalPosition();
        if (!m_edit->rect().contains(m_edit->mapFromGlobal(mouse).toPoint()))
            stopTyping();
    } else if (event->type() == QEvent::FocusOut && watched == m_edit) {
        stopTyping();
    } else if (event->type() == QEvent::ShortcutOverride && watched == m_edit) {
        const int key = static_cast<QKeyEvent *>(event)->key();
        if (key == Qt::Key_Tab || key == Qt::Key_Backtab)
            m_comboBox->setFocus(Qt::TabFocusReason); // the key itself follows, and moves on
    } else if (event->type() == QEvent::KeyPress && watched == m_edit) {
        const int key = static_cast<QKeyEvent *>(event)->key();
        if (key == Qt::Key_Escape || key == Qt::Key_Up || key == Qt::Key_Down) {
            stopTyping();
            return true;
        }
    }
    return QWidget::eventFilter(watched, event);
}
