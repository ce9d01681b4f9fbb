#include "commands.h"

#include "framework/luaserializer.h"
#include "utils/log.h"

#include <algorithm>

using namespace JUV_NAMESPACE;

namespace ApplicationCommand {

namespace {

constexpr const char *kDictionary = "Dictionary";

// The names of the commands in messages, each with an empty command of its kind.
const std::pair<QString, CApplicationCommand> kKinds[] = {
    {"CFileProcessCommand", CFileProcessCommand()},
    {"CCancelPendingTasksCommand", CCancelPendingTasksCommand()},
    {"CQuitCommand", CQuitCommand()},
    {"CCrashCommand", CCrashCommand()},
    {"CFileProcessingStartedCommand", CFileProcessingStartedCommand()},
    {"CFileProcessingFinishedCommand", CFileProcessingFinishedCommand()},
    {"CProcessingProgressCommand", CProcessingProgressCommand()},
};

// Every command's keys stand here once, for writing and reading.

template <typename Keys, typename Command>
void visitKeys(Keys &, Command &)
{
}

template <typename Keys>
void visitKeys(Keys &keys, CFileProcessCommand &command)
{
    keys("JpegQuality", command.jpegQuality);
    keys("Tiff8BitBool", command.tiff8Bit);
    keys("TiffCompressionBool", command.tiffCompression);
    keys(kDictionary, command.dictionary);
    keys("InputFileName", command.inputFileName);
    keys("OutputFileName", command.outputFileName);
    keys("InputFile", command.inputStamp);
    keys("CafFileName", command.cafFileName);
    keys("OriginalExifFileName", command.originalExifFileName);
    keys("ReplacedFile", command.replaced);
}

template <typename Keys>
void visitKeys(Keys &keys, CFileProcessingStartedCommand &command)
{
    keys("InputFileName", command.inputFileName);
    keys("OutputFileName", command.outputFileName);
}

template <typename Keys>
void visitKeys(Keys &keys, CFileProcessingFinishedCommand &command)
{
    keys("InputFileName", command.inputFileName);
    keys("OutputFileName", command.outputFileName);
    keys("ErrorCode", command.errorCode);
    keys("WrittenFile", command.written);
}

template <typename Keys>
void visitKeys(Keys &keys, CProcessingProgressCommand &command)
{
    keys("ProgressCount", command.progressCount);
    keys("ProcessedCount", command.processedCount);
    keys("TotalCount", command.totalCount);
}

class KeyWriter
{
public:
    explicit KeyWriter(IPC::CProtocolData &data) : m_data(data) {}

    template <typename Value>
    void operator()(const char *key, const Value &value)
    {
        m_data.addKey(key, QVariant::fromValue(value));
    }
    void operator()(const char *key, SaveErrorCode code) { m_data.addKey(key, int(code)); }
    void operator()(const char *key, const std::optional<Juv::Dictionary> &dictionary)
    {
        constexpr const char *kUnreadable = "?"; // so that no picture is saved uncorrected
        std::string text;
        const bool isWritten =
            dictionary && (dictionary->Count() == 0 ||
                           Juv::LuaSerializer().Write(kDictionary, *dictionary, text));
        m_data.addKey(key, isWritten ? QString::fromStdString(text) : kUnreadable);
    }
    void operator()(const char *key, const Juv::FileStamp &file)
    {
        m_data.addKey(key, QVariantList{qint64(file.size), qint64(file.modified),
                                        qint64(file.created), qint64(file.content)});
    }
    void operator()(const char *key, const std::optional<Juv::FileStamp> &file)
    {
        file ? (*this)(key, *file) : m_data.addKey(key, QVariantList());
    }

private:
    IPC::CProtocolData &m_data;
};

class KeyReader
{
public:
    explicit KeyReader(const IPC::CProtocolData &data) : m_data(data) {}

    template <typename Value>
    void operator()(const char *key, Value &value)
    {
        value = m_data.getKey(key).value<Value>();
    }
    void operator()(const char *key, SaveErrorCode &code)
    {
        code = SaveErrorCode(m_data.getKey(key).toInt());
    }
    void operator()(const char *key, std::optional<Juv::Dictionary> &dictionary)
    {
        const std::string text = m_data.getKey(key).toString().toStdString();
        dictionary = Juv::Dictionary();
        if (text.empty())
            return;
        const auto value = Juv::LuaSerializer().Read(kDictionary, text);
        dictionary =
            value && value->IsDictionary() ? std::optional(value->AsDictionary()) : std::nullopt;
    }
    void operator()(const char *key, Juv::FileStamp &file)
    {
        std::optional<Juv::FileStamp> known;
        (*this)(key, known);
        file = known.value_or(Juv::FileStamp());
    }
    void operator()(const char *key, std::optional<Juv::FileStamp> &file)
    {
        const QVariantList facts = m_data.getKey(key).toList();
        if (facts.size() == 4)
            file = {facts[0].toLongLong(), facts[1].toLongLong(), facts[2].toLongLong(),
                    facts[3].toLongLong()};
    }

private:
    const IPC::CProtocolData &m_data;
};

} // namespace

IPC::CProtocolData toProtocolData(const CApplicationCommand &command)
{
    const auto kind = std::ranges::find(kKinds, command.index(),
                                        [](const auto &entry) { return entry.second.index(); });
    IPC::CProtocolData data(kind->first);
    KeyWriter writer(data);
    std::visit([&](auto copy) { visitKeys(writer, copy); }, command);
    return data;
}

std::optional<CApplicationCommand> fromProtocolData(const IPC::CProtocolData &data)
{
    const auto kind = std::ranges::find(kKinds, data.id(), [](const auto &e) { return e.first; });
    if (kind == std::end(kKinds)) {
        writeLog('E', "ApplicationCommand::fromProtocolData",
                 "Unknown protocol command ID: " + data.id());
        return {};
    }
    CApplicationCommand command = kind->second;
    KeyReader reader(data);
    std::visit([&](auto &read) { visitKeys(reader, read); }, command);
    return command;
}

} // namespace ApplicationCommand
