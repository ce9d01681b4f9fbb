#include "keystoningtoolpane.h"

#include "controls/colorswatch.h"
#include "corrections/correctionids.h"
#include "utils/settings.h"

#include <QCheckBox>
#include <QHBoxLayout>
#include <QSvgWidget>

using namespace Keystoning;

namespace {

const QString kAutoPreviewKey = "JuvAutoPreview";

QString toolIcon(Mode mode)
{
    const char *const name = mode == Mode::HorizontalLines ? "horizontals"
                             : mode == Mode::VerticalLines ? "verticals"
                             : mode == Mode::Rectangle     ? "4points"
                                                           : "8points";
    return QString(":/icons/perspective/perspective_%1_idle.svg").arg(name);
}

QSvgWidget *createPicture(Mode mode)
{
    auto *picture = new QSvgWidget(toolIcon(mode));
    picture->setFixedSize(24, 24);
    return picture;
}

} // namespace

CKeystoningToolPane::CKeystoningToolPane(QWidget *parent, ICorrectionModuleHost *host)
    : LineToolPane(parent, host, CorrectionIds::Keystoning),
      m_verticalLines(new ColorSwatch("verticalColorPicker")),
      m_autoPreview(new QCheckBox)
{
    setObjectName("CKeystoningToolPane");
    m_eightPointsControls = {createPicture(Mode::VerticalLines), m_verticalLines,
                             createPicture(Mode::HorizontalLines)};
    int place = colorPlace();
    for (QWidget *control : m_eightPointsControls) {
        controls()->insertWidget(place++, control);
        controls()->insertSpacing(place++, 6);
    }
    m_autoPreview->setObjectName("autoPreviewCheckBox");
    m_autoPreview->setFocusPolicy(Qt::NoFocus);
    m_autoPreview->setChecked(isAutoPreviewOn());
    controls()->addSpacing(14);
    addBeforeButtons(m_autoPreview);

    connect(m_verticalLines, &ColorSwatch::colorChosen, this,
            &CKeystoningToolPane::verticalLinesColorChanged);
    connect(m_autoPreview, &QCheckBox::stateChanged, this,
            [](int state) { JUV_NAMESPACE::CSettings().setValue(kAutoPreviewKey, state); });
    retranslate();
}

bool CKeystoningToolPane::isAutoPreviewOn()
{
    return JUV_NAMESPACE::CSettings().value(kAutoPreviewKey).toInt() == Qt::Checked;
}

void CKeystoningToolPane::showMode(Mode displayedMode, const QColor &verticalLinesColor)
{
    setIcon(toolIcon(displayedMode));
    m_verticalLines->setColor(verticalLinesColor);
    for (QWidget *control : m_eightPointsControls)
        control->setVisible(displayedMode == Mode::EightPoints);
}

void CKeystoningToolPane::retranslate()
{
    LineToolPane::retranslate();
    m_autoPreview->setText(tr("Automatic preview"));
    m_verticalLines->setName(tr("Vertical lines"));
}
