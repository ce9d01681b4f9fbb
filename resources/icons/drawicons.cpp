// Draws all icons of icons.xml in all their states:
//     drawicons <icons.xml> <folder> <list.qrc>

#include <QDir>
#include <QDomDocument>
#include <QFile>
#include <QGuiApplication>
#include <QImage>
#include <QPainter>
#include <QRegularExpression>
#include <QSvgRenderer>

#include <stdexcept>

namespace {

/// The colours of one state, by the names that the drawings use.
struct Look
{
    const char *words; // that end the file names of this state
    const char *ink;
    const char *accent;
};

constexpr Look kIdle{"", "#b8b8b8", "#ebebeb"};
constexpr Look kLooks[] = {
    {"hover clickdown", "#e2e2e2", "#ffffff"},
    {"down pressed onpressed", "#8cbcda", "#c6e0ef"},
    {"checked selected focused 2", "#ffffff", "#a6d3ee"},
    {"active", "#8cbcda", "#c6e0ef"},
    {"disabled inactive", "#6c6c6c", "#757575"},
};

void check(bool condition, const QString &problem)
{
    if (!condition)
        throw std::runtime_error(problem.toStdString());
}

void save(const QString &fileName, const QByteArray &content)
{
    QFile file(fileName);
    check(file.open(QIODevice::WriteOnly) && file.write(content) == content.size(), fileName);
}

const Look &lookFor(const QString &word)
{
    for (const Look &look : kLooks) {
        if (QString(look.words).split(' ').contains(word, Qt::CaseInsensitive))
            return look;
    }
    return kIdle;
}

// "a-{x,y}.svg b.svg" stands for "a-x.svg", "a-y.svg" and "b.svg".
QStringList expanded(const QString &patterns)
{
    QStringList names;
    for (const QString &pattern : patterns.simplified().split(' ', Qt::SkipEmptyParts)) {
        const auto open = pattern.indexOf('{');
        const auto close = pattern.indexOf('}');
        for (const QString &part : pattern.mid(open + 1, close - open - 1).split(','))
            names += open < 0 ? pattern : pattern.left(open) + part + pattern.mid(close + 1);
    }
    return names;
}

QSize sizeFrom(const QString &text)
{
    const QStringList sides = text.split('x');
    return {sides.first().toInt(), sides.last().toInt()};
}

class Icon
{
public:
    Icon(const QDomElement &element, int scale)
        : m_size(sizeFrom(element.attribute("size"))),
          m_scale(scale),
          m_number(element.attribute("number")),
          m_outlined(element.hasAttribute("outlined")),
          m_pen(element.attribute("pen", "1.4"))
    {
        check(!m_size.isEmpty(), "no size: " + element.attribute("files"));
        QTextStream stream(&m_drawing);
        for (auto child = element.firstChild(); !child.isNull(); child = child.nextSibling())
            child.save(stream, 0);
    }

    void draw(const QString &fileName) const
    {
        const QFileInfo info(fileName);
        const QString word = info.completeBaseName().split(QRegularExpression("[-_]")).last();
        const QSize size = m_number == "size" ? sizeFrom(word) : m_size;
        const QByteArray svg = picture(lookFor(word), m_number == "turn" ? word.toInt() : 0);
        if (info.suffix() == "svg")
            return save(fileName, svg);

        QImage image(size, QImage::Format_ARGB32_Premultiplied);
        image.fill(Qt::transparent);
        QPainter painter(&image);
        QSvgRenderer(svg).render(&painter);
        check(image.save(fileName), fileName);
    }

private:
    QByteArray picture(const Look &look, int degrees) const
    {
        QString drawing = m_drawing;
        if (m_outlined) {
            static const QRegularExpression s_ownColor("stroke=\"[^\"]*\"");
            drawing = QString("<g stroke=\"#1b1b1b\" stroke-width=\"%1\">%2</g>%3")
                          .arg(m_pen.toDouble() + 2)
                          .arg(QString(m_drawing).remove(s_ownColor), m_drawing);
        }
        if (degrees != 0)
            drawing = QString("<g transform=\"rotate(%1 %2 %3)\">%4</g>")
                          .arg(degrees)
                          .arg(m_size.width() / 2.0)
                          .arg(m_size.height() / 2.0)
                          .arg(drawing);
        drawing = QString("<svg xmlns=\"http://www.w3.org/2000/svg\" width=\"%5\" height=\"%6\" "
                          "viewBox=\"0 0 %1 %2\"><g fill=\"none\" stroke=\"ink\" "
                          "stroke-width=\"%3\" stroke-linecap=\"round\" "
                          "stroke-linejoin=\"round\">%4</g></svg>")
                      .arg(m_size.width())
                      .arg(m_size.height())
                      .arg(m_pen, drawing)
                      .arg(m_size.width() * m_scale)
                      .arg(m_size.height() * m_scale);
        return drawing.replace("\"ink\"", QString("\"%1\"").arg(look.ink))
            .replace("\"accent\"", QString("\"%1\"").arg(look.accent))
            .toUtf8();
    }

    QSize m_size;
    int m_scale;
    QString m_number;
    bool m_outlined;
    QString m_pen;
    QString m_drawing;
};

void drawAll(const QString &source, const QString &folder, const QString &list)
{
    QFile file(source);
    QDomDocument document;
    QString error;
    int line = 0;
    check(file.open(QIODevice::ReadOnly) && document.setContent(&file, &error, &line),
          QString("%1:%2: %3").arg(source).arg(line).arg(error));

    QByteArray entries;
    const QDomElement root = document.documentElement();
    for (auto element = root.firstChildElement("icon"); !element.isNull();
         element = element.nextSiblingElement("icon")) {
        for (const auto &[attribute, scale] : {std::pair("files", 1), std::pair("large", 2)}) {
            const Icon icon(element, scale);
            for (const QString &name : expanded(element.attribute(attribute))) {
                const QString fileName = QDir(folder).filePath(name);
                QDir().mkpath(QFileInfo(fileName).path());
                icon.draw(fileName);
                entries += QString("<file alias=\"%1\">%2</file>\n").arg(name, fileName).toUtf8();
            }
        }
    }
    save(list, "<RCC><qresource prefix=\"/icons\">\n" + entries + "</qresource></RCC>\n");
}

} // namespace

int main(int argc, char *argv[])
{
    const QGuiApplication application(argc, argv);
    const QStringList arguments = application.arguments();
    try {
        check(arguments.size() == 4, "usage: drawicons <icons.xml> <folder> <list.qrc>");
        drawAll(arguments[1], arguments[2], arguments[3]);
        return 0;
    } catch (const std::exception &problem) {
        qCritical("drawicons: %s", problem.what());
        return 1;
    }
}
