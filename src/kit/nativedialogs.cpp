#include "nativedialogs.h"

#include "filefilters.h"
#include "messagebox.h"
#include "platform/silentshares.h"
#include "utils/filehelpers.h"
#include "windowhelpers.h"

#include <QApplication>
#include <QDialogButtonBox>
#include <QFileDialog>
#include <QFileSystemModel>
#include <QHeaderView>
#include <QLineEdit>
#include <QPushButton>
#include <QSettings>
#include <QSplitter>
#include <QStandardPaths>
#include <QTreeView>

#include <algorithm>
#include <memory>

namespace JUV_NAMESPACE {
namespace {

// The chooser's word for a folder, which most of Qt's own translations lack.
[[maybe_unused]] constexpr const char *kFolderType =
    QT_TRANSLATE_NOOP("QAbstractFileIconProvider", "Folder");

// The chooser opens too small to show places, and names beside sizes and dates.
void makeRoom(QFileDialog &dialog)
{
    dialog.resize(dialog.size().expandedTo({860, 540}).boundedTo(roomOn(*dialog.screen()).size()));
    if (auto *splitter = dialog.findChild<QSplitter *>(); splitter && splitter->sizes()[0] < 160)
        splitter->setSizes({160, 700});
    if (const auto *files = dialog.findChild<QTreeView *>())
        files->header()->setSectionResizeMode(QHeaderView::ResizeToContents);
}

/// Whether a chooser could hang at a folder where this or another program used it before. Only Qt's
/// chooser shows what it remembers.
bool mayHang()
{
    if (isAnyShareSilent())
        return true;
    QSettings settings(QSettings::UserScope, "QtProject");
    settings.beginGroup("FileDialog");
    const QStringList folders = settings.value("lastVisited").toStringList() +
                                settings.value("shortcuts").toStringList() +
                                settings.value("history").toStringList();
    return std::any_of(folders.begin(), folders.end(),
                       [](const QString &folder) { return isSilent(QUrl(folder).toLocalFile()); });
}

// Our own settings are of another format, and stay where they are.
void setFolderOfQtSettings(const QString &folder)
{
    QSettings::setPath(QSettings::NativeFormat, QSettings::UserScope, folder);
}

struct Dismiss
{
    /// Qt's chooser waits for its thread that looks at the files of a folder, which may hang on a
    /// silent share. Then it is never deleted, nor is one that would overwrite the folders that
    /// others remember.
    void operator()(QFileDialog *dialog) const
    {
        if (!hasNoMemories && !isAnyShareSilent()) {
            delete dialog;
            return;
        }
        dialog->setParent(nullptr);
        // Its list of proposed names would stay open, too, and take the next click.
        if (QWidget *names = QApplication::activePopupWidget())
            names->hide();
    }

    bool hasNoMemories = false;
};

template <class Chooser, class... Filter>
std::unique_ptr<Chooser, Dismiss> makeChooser(QWidget *parent, const QString &caption,
                                              const QString &folder, const Filter &...filter)
{
    if (!mayHang())
        return {new Chooser(parent, caption, folder, filter...), Dismiss()};

    // Qt's chooser must not find the remembered folders. It also replaces KDE's, which remembers
    // them elsewhere. GNOME's doesn't wait for a share.
    const bool isKde = qgetenv("XDG_CURRENT_DESKTOP").contains("KDE");
    QCoreApplication::setAttribute(Qt::AA_DontUseNativeDialogs, isKde);
    setFolderOfQtSettings("/dev/null"); // which holds no file, and gets none
    auto *chooser =
        new Chooser(parent, caption, isFolder(folder) ? folder : QDir::homePath(), filter...);
    setFolderOfQtSettings(QStandardPaths::writableLocation(QStandardPaths::GenericConfigLocation));
    QCoreApplication::setAttribute(Qt::AA_DontUseNativeDialogs, false);
    if (isKde)
        chooser->setOption(QFileDialog::DontUseNativeDialog);
    return {chooser, Dismiss{true}};
}

/// Qt's chooser takes double quotes for marks around several names. Here they may also belong to a
/// name.
class FileChooser : public QFileDialog
{
public:
    FileChooser(QWidget *parent, const QString &caption, const QString &folder)
        : QFileDialog(parent, caption, folder)
    {
        makeRoom(*this);
        const auto *buttons = findChild<QDialogButtonBox *>();
        if (!buttons) // it is the desktop's own chooser
            return;
        connect(nameEdit(), &QLineEdit::textChanged, this, [this, buttons] {
            unselectOthers();
            if (!nameWithQuotes().isEmpty())
                buttons->button(isSaving() ? QDialogButtonBox::Save : QDialogButtonBox::Open)
                    ->setEnabled(true);
        });
    }

    /// Null in the desktop's own chooser.
    QLineEdit *nameEdit() const { return findChild<QLineEdit *>("fileNameEdit"); }
    QString name() const { return nameEdit() ? nameEdit()->text() : selectedFiles().value(0); }
    void setName(const QString &name) { nameEdit() ? nameEdit()->setText(name) : selectFile(name); }

    QStringList chosenFiles() const
    {
        if (!m_fileWithQuotes.isEmpty())
            return {m_fileWithQuotes};
        QStringList files;
        for (const QUrl &url : selectedUrls())
            files += localPathOf(url);
        return files;
    }

protected:
    void accept() override
    {
        m_fileWithQuotes.clear();
        if (nameEdit() && !mayTouch(directory().path()))
            return setDirectory(QDir::homePath()); // from a share that fell silent
        const QString name = nameWithQuotes();
        if (name.isEmpty())
            return QFileDialog::accept();
        const QString path = directory().absoluteFilePath(name);
        if (QFileInfo(path).isDir())
            return setDirectory(path);
        if (isSaving() && QFileInfo::exists(path) && !CNativeDialogs::mayReplace(this, path))
            return;
        m_fileWithQuotes = path;
        QDialog::accept();
    }

private:
    bool isSaving() const { return acceptMode() == AcceptSave; }
    /// Qt's chooser selects each file whose path is typed. It doesn't always unselect that, and
    /// would take it later, also when the type has changed the name. A folder that was clicked
    /// stays selected until a name is typed.
    void unselectOthers()
    {
        const QString typed = nameEdit()->text();
        if (typed.contains('"')) // as several names have
            return;
        const QString path = QDir::cleanPath(directory().absoluteFilePath(typed));
        const auto *files = findChild<QFileSystemModel *>();
        QItemSelectionModel *const selection = findChild<QTreeView *>()->selectionModel();
        for (const QModelIndex &file : selection->selectedRows()) {
            if (files->filePath(file) != path && (nameEdit()->hasFocus() || !files->isDir(file)))
                selection->select(file, QItemSelectionModel::Deselect | QItemSelectionModel::Rows);
        }
    }
    /// Empty for a name without any, and for several names to open.
    QString nameWithQuotes() const
    {
        const QString name = nameEdit() ? nameEdit()->text() : QString();
        const bool isName = name.contains('"') && (isSaving() || directory().exists(name));
        return isName ? name : QString();
    }

    QString m_fileWithQuotes;
};

/// Shows the files of a folder, yet picks that folder or one in it.
class FolderBrowser : public QFileDialog
{
public:
    FolderBrowser(QWidget *parent, const QString &caption, const QString &folder,
                  const QString &filter)
        : QFileDialog(parent, caption, folder, filter)
    {
        setOption(DontUseNativeDialog);
        setOption(HideNameFilterDetails);
        setFileMode(ExistingFile);
        makeRoom(*this);

        auto *buttons = findChild<QDialogButtonBox *>();
        auto *select =
            buttons->addButton(CNativeDialogs::tr("Select Folder"), QDialogButtonBox::ActionRole);
        connect(select, &QPushButton::clicked, this, [this] { done(Accepted); });
        buttons->button(QDialogButtonBox::Open)->hide();
        findChild<QWidget *>("fileNameLabel")->hide();
        auto *fileName = findChild<QWidget *>("fileNameEdit");
        fileName->hide();
        fileName->setFocusProxy(select);
    }

    /// The selected one, else the one shown.
    QString folder() const
    {
        const auto *files = findChild<QFileSystemModel *>();
        const QModelIndexList rows = findChild<QTreeView *>()->selectionModel()->selectedRows();
        if (!rows.isEmpty() && files->isDir(rows.first()))
            return files->filePath(rows.first());
        return directory().absolutePath();
    }

protected:
    /// A file was activated: the dialog stays, as only its button ends it.
    void accept() override {}
};

/// The filters of one chooser, as the caller wrote them and as the chooser gets them.
class Filters
{
public:
    Filters(FileChooser &dialog, const QString &filter, const QString *selected)
        : m_dialog(dialog), m_given(filter.split(";;", Qt::SkipEmptyParts))
    {
        for (const QString &one : m_given)
            m_shown += FileFilters::withCapitals(one);
        // Qt's chooser gives a name the suffix of the type's first pattern, in place of all behind
        // the last dot. This pattern has none, and fits no file.
        if (dialog.nameEdit() && dialog.acceptMode() == QFileDialog::AcceptSave)
            m_shown.replaceInStrings("(*.", "(/ *.");
        dialog.setOption(QFileDialog::HideNameFilterDetails);
        dialog.setNameFilters(m_shown);
        if (selected && m_given.contains(*selected))
            dialog.selectNameFilter(m_shown.at(m_given.indexOf(*selected)));
    }

    // Some choosers return the whole filter, some only the description that they show.
    QString chosen() const
    {
        const QString selected = m_dialog.selectedNameFilter();
        const auto filter = std::find_if(m_shown.begin(), m_shown.end(), [&](const QString &one) {
            return one == selected || one.startsWith(selected + " (");
        });
        return m_given.value(filter - m_shown.begin());
    }

    // A name that was typed with the suffix of another filter means that one.
    QString chosenFor(const QString &fileName) const
    {
        const auto fits = [&fileName](const QString &filter) {
            return FileFilters::hasSuffix(fileName, filter);
        };
        const auto filter = std::find_if(m_given.begin(), m_given.end(), fits);
        return filter == m_given.end() || fits(chosen()) ? chosen() : *filter;
    }

private:
    const QFileDialog &m_dialog;
    const QStringList m_given;
    QStringList m_shown;
};

QStringList filesToOpen(QWidget *parent, const QString &caption, const QString &folder,
                        const QString &filter, QString *selectedFilter, QFileDialog::FileMode mode)
{
    const auto owner = makeChooser<FileChooser>(parent, caption, folder);
    FileChooser &dialog = *owner;
    dialog.setFileMode(mode);
    const Filters filters(dialog, filter, selectedFilter);
    if (!dialog.exec())
        return {};
    if (selectedFilter)
        *selectedFilter = filters.chosen();
    return dialog.chosenFiles();
}

} // namespace

QString CNativeDialogs::getOpenFileName(QWidget *parent, const QString &caption,
                                        const QString &folder, const QString &filter,
                                        QString *selectedFilter)
{
    return filesToOpen(parent, caption, folder, filter, selectedFilter, QFileDialog::ExistingFile)
        .value(0);
}

QStringList CNativeDialogs::getOpenFileNames(QWidget *parent, const QString &caption,
                                             const QString &folder, const QString &filter,
                                             QString *selectedFilter)
{
    return filesToOpen(parent, caption, folder, filter, selectedFilter, QFileDialog::ExistingFiles);
}

QString CNativeDialogs::getSaveFileName(QWidget *parent, const QString &caption,
                                        const QString &proposal, const QString &filter,
                                        QString *selectedFilter)
{
    const QFileInfo proposed(proposal);
    const QString folder = isFolder(proposal) ? proposal : proposed.path();
    const auto owner = makeChooser<FileChooser>(parent, caption, folder);
    FileChooser &dialog = *owner;
    dialog.setAcceptMode(QFileDialog::AcceptSave);
    if (folder != proposal)
        dialog.selectFile(proposed.fileName());
    const Filters filters(dialog, filter, selectedFilter);
    // Otherwise the suffix of the previous type would override the chosen filter.
    QObject::connect(&dialog, &QFileDialog::filterSelected, &dialog, [&] {
        const QString name = dialog.name();
        const QString chosen = filters.chosen();
        if (filters.chosenFor(name) != chosen)
            dialog.setName(FileFilters::withSuffix(name.left(name.lastIndexOf('.')), chosen));
    });

    // The chooser asks about the name as it was typed, not about the one with the suffix.
    while (dialog.exec()) {
        const QString typed = dialog.chosenFiles().value(0);
        const QString chosen = filters.chosenFor(typed);
        const QString fileName = FileFilters::withSuffix(typed, chosen);
        if (fileName != typed && QFileInfo::exists(fileName) && !mayReplace(parent, fileName))
            continue;
        if (selectedFilter)
            *selectedFilter = chosen;
        return fileName;
    }
    return {};
}

bool CNativeDialogs::mayReplace(QWidget *parent, const QString &path)
{
    const QString question =
        QFileDialog::tr("%1 already exists.\nDo you want to replace it?").arg(path);
    // Not by default: a hasty Return is meant for the dialog with the quality, which comes next.
    return CMessageBox::yesNoMessage(parent, question, CMessageBox::kUsualHeight,
                                     QMessageBox::No) == QMessageBox::Yes;
}

QString CNativeDialogs::getExistingDirectory(QWidget *parent, const QString &caption,
                                             const QString &folder)
{
    const auto dialog = makeChooser<QFileDialog>(parent, caption, folder);
    dialog->setFileMode(QFileDialog::Directory);
    dialog->setOption(QFileDialog::ShowDirsOnly);
    dialog->setSupportedSchemes({"file"});
    return dialog->exec() ? dialog->selectedFiles().value(0) : QString();
}

QString CNativeDialogs::getFileBrowserDirectory(QWidget *parent, const QString &caption,
                                                const QString &folder, const QString &patterns)
{
    const QString filter = FileFilters::withCapitals(tr("Image Files") + " (" + patterns + ')');
    const auto dialog = makeChooser<FolderBrowser>(parent, caption, folder, filter);
    return dialog->exec() ? QDir::toNativeSeparators(dialog->folder()) : QString();
}

} // namespace JUV_NAMESPACE
