#pragma once

#include "singleton.h"

#include <QObject>
#include <QStandardItemModel>
#include <QStringList>

#include <memory>

class QTranslator;

namespace JUV_NAMESPACE {

/// The languages of the user interface, the chosen one, and its translators.
///
/// Languages go by a number (1033 is English) in the settings and by a code ("en") elsewhere.
/// Windows translate themselves again on `QEvent::LanguageChange` or `languageChanged`.
class CLanguageManager : public QObject, public Singleton<CLanguageManager>
{
    Q_OBJECT

public:
    /// Installs the translators of the chosen language.
    void loadLanguageForApp();
    void loadLanguages();

    /// One row a language, its own name in the first column.
    QStandardItemModel *model();
    int langCount() const;

    static unsigned currentLanguageNumber();
    int currentLanguageIndex() const;
    QString currentLanguageAbbrv() const;
    /// As `currentLanguageAbbrv`, also before languages are loaded.
    QString settingsAbbrv() const;
    /// The language whose translators are installed, all bits set before the first.
    unsigned loadedLanguageID() const;

    int getLanguageIndexFromID(unsigned number) const;
    unsigned getLangIdFromIndex(int index) const;
    /// Throws `std::invalid_argument` for an unknown number.
    static QString stringFromCodeLanguage(unsigned number);

public slots:
    /// Chooses the language of a row of the model; false when nothing changed.
    bool changeLanguage(int index);

signals:
    void languageChanged();

private:
    friend class Singleton<CLanguageManager>;
    CLanguageManager();
    ~CLanguageManager() override;
    QString text(int row, int column) const;

    QStandardItemModel m_model;
    std::unique_ptr<QTranslator> m_translator;
    std::unique_ptr<QTranslator> m_qtTranslator;
    unsigned m_loadedLanguage = ~0u;
};

// For other programs of the suite
QString boolToString(bool value);
QStringList argsToStringList(int argc, char **argv);

} // namespace JUV_NAMESPACE
