#include "support/testsuite.h"
#include "utils/languagemanager.h"
#include "utils/loggerstate.h"
#include "utils/settings.h"

#include <QLocale>
#include <QSignalSpy>
#include <QTest>

#include <stdexcept>

using namespace JUV_NAMESPACE;

// Stands here because the translations do.
class TestLanguageManager : public QObject
{
    Q_OBJECT

private slots:
    void init();
    void cleanupTestCase();
    void languagesAreFound();
    void choiceIsInstalledAndKept();
    void choiceOutsideTheListChangesNothing();
    void unknownLanguageLeavesEnglish();

private:
    CLanguageManager &m_languages = CLanguageManager::instance();
};

void TestLanguageManager::init()
{
    CSettings().remove("JuvAppLanguage");
    m_languages.loadLanguageForApp();
    takeCollectedLines();
}

void TestLanguageManager::cleanupTestCase()
{
    init();
}

void TestLanguageManager::languagesAreFound()
{
    QStringList rows;
    for (int row = 0; row < m_languages.langCount(); ++row) {
        const unsigned number = m_languages.getLangIdFromIndex(row);
        QCOMPARE(m_languages.getLanguageIndexFromID(number), row);
        rows += QString("%1 %2 %3")
                    .arg(m_languages.model()->index(row, 0).data().toString(),
                         QString::number(number), CLanguageManager::stringFromCodeLanguage(number));
    }
    QCOMPARE(rows, QStringList({"Deutsch 1031 de", "English 1033 en", "Français 1036 fr",
                                "日本語 1041 ja", "简体中文 2052 zh-CN"}));
    QCOMPARE(m_languages.currentLanguageIndex(), 1);
    QCOMPARE(m_languages.currentLanguageAbbrv(), "en");
}

void TestLanguageManager::choiceIsInstalledAndKept()
{
    const QSignalSpy changes(&m_languages, &CLanguageManager::languageChanged);
    const auto qtText = [] { return QCoreApplication::translate("QPlatformTheme", "Cancel"); };
    QVERIFY(!m_languages.changeLanguage(1)); // is English already
    QCOMPARE(qtText(), "Cancel");
    QVERIFY(m_languages.changeLanguage(4));
    QCOMPARE(changes.count(), 1);
    QCOMPARE(m_languages.loadedLanguageID(), 2052u);
    QCOMPARE(m_languages.currentLanguageAbbrv(), "zh-CN");
    QCOMPARE(QLocale().name(), "zh_CN");
    QCOMPARE(qtText(), "取消");
    QCOMPARE(QCoreApplication::translate("CLanguageManager", "language number"), "2052");
    QCOMPARE(CSettings().value("JuvAppLanguage").toUInt(), 2052u);
}

void TestLanguageManager::choiceOutsideTheListChangesNothing()
{
    QVERIFY(m_languages.changeLanguage(0));
    for (const int row : {-1, 5})
        QVERIFY(!m_languages.changeLanguage(row));
    QCOMPARE(CLanguageManager::currentLanguageNumber(), 1031u);
}

void TestLanguageManager::unknownLanguageLeavesEnglish()
{
    CSettings().setValue("JuvAppLanguage", 3082);
    m_languages.loadLanguageForApp();
    QCOMPARE(m_languages.loadedLanguageID(), 1033u);
    QCOMPARE(m_languages.currentLanguageIndex(), -1);
    QCOMPARE(m_languages.currentLanguageAbbrv(), "en");
    QCOMPARE(m_languages.settingsAbbrv(), "en");
    QVERIFY_THROWS_EXCEPTION(std::invalid_argument, CLanguageManager::stringFromCodeLanguage(3082));
    CSettings().setValue("JuvAppLanguage", "nonsense");
    QCOMPARE(CLanguageManager::currentLanguageNumber(), 1033u);
}

TEST_CLASS(TestLanguageManager)
#include "tst_languagemanager.moc"
