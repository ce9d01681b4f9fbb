#include "languagemanager.h"

#include "log.h"
#include "settings.h"

#include <QCoreApplication>
#include <QDir>
#include <QFile>
#include <QLocale>
#include <QTranslator>

#include <stdexcept>

namespace JUV_NAMESPACE {

namespace {

constexpr char kFolder[] = ":/translations/";
constexpr char kSetting[] = "JuvAppLanguage";
constexpr unsigned kEnglish = 1033;

constexpr struct
{
    unsigned number;
    const char *code;
} kCodes[] = {{1031, "de"}, {kEnglish, "en"}, {1036, "fr"}, {1041, "ja"}, {2052, "zh-CN"}};

enum Column { Name, Number, Path, Code };

// "juv_zh_CN.qm" gives "zh-CN".
QString codeOfFile(const QString &fileName)
{
    QString code = fileName.section("juv_", -1).section('.', 0, -2);
    return code.replace('_', '-');
}

std::unique_ptr<QTranslator> installedTranslator(const QString &path)
{
    auto translator = std::make_unique<QTranslator>();
    CHECK("JUV_NAMESPACE::CLanguageManager::loadLanguageForApp", translator->load(path), path);
    QCoreApplication::installTranslator(translator.get());
    return translator;
}

} // namespace

CLanguageManager::CLanguageManager() = default;
CLanguageManager::~CLanguageManager() = default;

void CLanguageManager::loadLanguages()
{
    if (langCount() > 0)
        return;
    const QDir folder(kFolder, "*.qm", QDir::Name | QDir::IgnoreCase, QDir::Files);
    for (const QString &fileName : folder.entryList()) {
        const QString path = kFolder + fileName;
        QTranslator translator;
        if (!translator.load(path)) {
            writeLog('E', "JUV_NAMESPACE::CLanguageManager::loadLanguages",
                     "Cannot load translation file: " + path);
            continue;
        }
        // Only translations of the suite carry these two texts.
        const QString name = translator.translate("CLanguageManager", "language name");
        const QString number = translator.translate("CLanguageManager", "language number");
        if (name.isEmpty() || number.isEmpty())
            continue;
        QList<QStandardItem *> row;
        for (const QString &text : {name, number, path, codeOfFile(fileName)})
            row += new QStandardItem(text);
        m_model.appendRow(row);
    }
}

void CLanguageManager::loadLanguageForApp()
{
    loadLanguages();
    const int row = currentLanguageIndex();
    if (row < 0)
        return;

    m_qtTranslator.reset();
    m_translator.reset();
    m_translator = installedTranslator(text(row, Path));
    m_loadedLanguage = currentLanguageNumber();
    const QString code = text(row, Code);
    QLocale::setDefault(QLocale(code));
    if (m_loadedLanguage == kEnglish)
        return;

    const QString qtPath = QString("%1qtbase_%2.qm").arg(kFolder, QString(code).replace('-', '_'));
    if (QFile::exists(qtPath))
        m_qtTranslator = installedTranslator(qtPath);
    else
        writeLog('E', "JUV_NAMESPACE::CLanguageManager::loadLanguageForApp",
                 "Cannot find Qt translation file: " + qtPath);
}

bool CLanguageManager::changeLanguage(int index)
{
    const unsigned number = getLangIdFromIndex(index);
    if (number == 0 || number == currentLanguageNumber())
        return false;
    CSettings().setValue(kSetting, number);
    loadLanguageForApp();
    emit languageChanged();
    return true;
}

QStandardItemModel *CLanguageManager::model()
{
    return &m_model;
}

int CLanguageManager::langCount() const
{
    return m_model.rowCount();
}

unsigned CLanguageManager::currentLanguageNumber()
{
    bool readable = false;
    const unsigned number = CSettings().value(kSetting).toUInt(&readable);
    return readable ? number : kEnglish;
}

int CLanguageManager::currentLanguageIndex() const
{
    return getLanguageIndexFromID(currentLanguageNumber());
}

QString CLanguageManager::currentLanguageAbbrv() const
{
    const QString code = text(currentLanguageIndex(), Code);
    return code.isEmpty() ? "en" : code;
}

QString CLanguageManager::settingsAbbrv() const
{
    try {
        return stringFromCodeLanguage(currentLanguageNumber());
    } catch (const std::invalid_argument &exception) {
        writeLog('D', "JUV_NAMESPACE::CLanguageManager::settingsAbbrv", exception.what());
        return "en";
    }
}

unsigned CLanguageManager::loadedLanguageID() const
{
    return m_loadedLanguage;
}

int CLanguageManager::getLanguageIndexFromID(unsigned number) const
{
    for (int row = 0; row < langCount(); ++row) {
        if (getLangIdFromIndex(row) == number)
            return row;
    }
    writeLog('E', "JUV_NAMESPACE::CLanguageManager::getLanguageIndexFromID",
             QString("Cannot find language with ID: %1").arg(number));
    return -1;
}

unsigned CLanguageManager::getLangIdFromIndex(int index) const
{
    return text(index, Number).toUInt();
}

QString CLanguageManager::text(int row, int column) const
{
    return m_model.index(row, column).data().toString();
}

QString CLanguageManager::stringFromCodeLanguage(unsigned number)
{
    for (const auto &language : kCodes) {
        if (language.number == number)
            return language.code;
    }
    throw std::invalid_argument("The argument " + std::to_string(number) +
                                " does not refer to a valid language");
}

QString boolToString(bool value)
{
    return value ? "true" : "false";
}

QStringList argsToStringList(int argc, char **argv)
{
    QStringList arguments;
    for (int i = 0; i < argc; ++i)
        arguments += QString::fromUtf8(argv[i]);
    return arguments;
}

} // namespace JUV_NAMESPACE
