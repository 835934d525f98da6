#pragma once
#include "game/Game.h"

namespace game {

class IdentifierAsset;

/// One part of a skin, known by an id.
class UgcContent
{
public:
    Ref<class IdentifierAsset> identifierAsset; ///< Its name wins over the text.
    std::string identifier = "id";

    virtual ~UgcContent() = default;

    const std::string& Identifier() const;
    void Identifier(std::string value);
    class IdentifierAsset* IdentifierAsset() const { return identifierAsset; }
    void IdentifierAsset(class IdentifierAsset* value);
    /// It holds a change that its file lacks.
    bool Dirty() const { return dirty; }
    void Dirty(bool value) { dirty = value; }
    void OnChanged() { dirty = true; }

    std::string ToString() const { return Strings::Format("{0}[{1}]", Identifier(), KindName()); }
    virtual void ResetToDefault() = 0;

    DESCRIBE(UgcContent, void, (identifierAsset, identifier), ((bool() const)Dirty))

protected:
    virtual std::string_view KindName() const = 0;

    template<class T>
    void Change(T& field, std::type_identity_t<T> value)
    {
        if (field == value)
            return;
        field = std::move(value);
        OnChanged();
    }

private:
    bool dirty = false;
};

/// A part that lies in a file of its own, unless it has its default value. The files are the player's: what
/// is wrong with one costs that part and a warning. An empty folder path means that there are no files.
class UgcFileContent : public UgcContent, public std::enable_shared_from_this<UgcFileContent>
{
public:
    using Bytes = std::vector<uint8_t>;
    class FileWwwLoader;

    /// When reading has ended, at once or in the background.
    Event<UgcFileContent*> Loaded;

    /// Not on consoles.
    static bool AllowFileReadWrite();

    virtual std::string_view FileExtension() const = 0;
    std::string FileName() const { return Identifier() + "." + std::string(FileExtension()); }
    std::string GetFilePathInDirectory(std::string_view directoryPath) const;
    bool FileExist(std::string_view directoryPath) const;
    /// What could not be written stays dirty.
    void WriteToFile(std::string_view directoryPath);
    void ReadFromFile(std::string_view directoryPath);
    void DeleteFile(std::string_view directoryPath);
    /// Reads on a later frame. For parts that are held by shared pointers, as those of skins are.
    void LoadFromFile(std::string_view directoryPath);

    DESCRIBE(UgcFileContent, UgcContent, (), (FileName))

protected:
    /// None for the default value.
    virtual std::optional<Bytes> GetFileBytesToWrite() const = 0;
    /// Throws, and keeps its value, where the bytes make no sense.
    virtual void HandleFileBytesRead(const Bytes& bytes) = 0;
    virtual void HandleFileDeleted() { ResetToDefault(); }
    /// Anything larger is not even read.
    virtual size_t LargestFile() const { return 1 << 16; }

private:
    bool MayUseFile(std::string_view directoryPath) const;
    /// Gives what went wrong, or an empty text.
    std::string Read(const std::string& path);
    void Warn(std::string_view verb, std::string_view path, std::string_view problem) const;

    bool hasLoaded = false;
};

}
