#pragma once
#include "framework/Framework.h"

namespace framework {

/// The save data of a console, as folders of files that must be mounted. This one stands for no console at
/// all: nothing is there, and nothing can be written.
class ConsoleSaveData
{
public:
    using Bytes = std::vector<uint8_t>;

    virtual ~ConsoleSaveData() = default;
    static ConsoleSaveData& Instance();
    /// None brings back the one that stands for no console.
    static void Instance(std::shared_ptr<ConsoleSaveData> console);

    virtual int UserId() const { return -1; }
    virtual std::optional<Bytes> Read(const std::string& /*folder*/, const std::string& /*file*/)
    {
        return {};
    }
    virtual bool Write(const std::string& /*folder*/, const std::string& /*file*/, const Bytes&)
    {
        return false;
    }
    virtual bool Exists(const std::string& /*folder*/, const std::string& /*file*/) { return false; }
    virtual bool Delete(const std::string& /*folder*/, const std::string& /*file*/) { return false; }
    /// How the preferences are listed among the console's save data; an empty text leaves what is there.
    virtual void NamePreferences(
        const std::string& /*title*/, const std::string& /*subTitle*/, const std::string& /*detail*/)
    {}
};

/// Texts as the bytes that such services store.
class SaveDataUtils
{
public:
    static int GetByteCount(std::string_view text) { return static_cast<int>(text.size()); }
    static std::vector<uint8_t> DataStringToBytes(std::string_view text)
    {
        return {text.begin(), text.end()};
    }
    static std::string BytesToDataString(std::span<const uint8_t> bytes)
    {
        return {bytes.begin(), bytes.end()};
    }
};

}
