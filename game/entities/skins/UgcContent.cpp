/*
 * Reads, writes and deletes the files that hold parts of user-made content, each found by its
 * identifier. Calls that touch a file first ask MayUseFile, which refuses on some platforms,
 * without a directory, or for an unsuitable id. Reading can happen at once or on a later frame
 * through a loader object, and both ways go through Read. The dirty mark tells whether a part
 * still has changes to save, and Loaded tells listeners that reading has ended.
 */
#include "game/entities/skins/UgcContent.h"
#include "engine/system/Device.h"
#include "engine/system/Files.h"
#include "game/entities/identity/IdentifierAsset.h"
#include <filesystem>

namespace game {

/// Reads the file of a part on a later frame, and goes.
class UgcFileContent::FileWwwLoader : public Component
{
public:
    // Held weakly, as the part may be gone by the time the next frame comes; the loader then only
    // destroys itself.
    std::weak_ptr<UgcFileContent> content;
    std::string filePath;

    void OnStart() override { StartRoutine("Load", Load()); }

private:
    Routine Load()
    {
        Log::Info(this, "Loading {0}", filePath);
        co_await NextFrame();
        if (const std::shared_ptr<UgcFileContent> part = content.lock()) {
            // An empty string means success, as it does for Read.
            const std::string problem =
                Files::Exists(filePath) ? part->Read(filePath) : filePath + " is not there.";
            if (!problem.empty()) {
                Log::Warning(this, "Loading failed, error: {0}", problem);
                part->ResetToDefault();
            }
            part->Dirty(false);
            // Raised after a failure too, when the part has been reset to its default, so that
            // those who wait are not left waiting.
            part->Loaded.Raise(part.get());
        }
        Destroy(object);
    }

    DESCRIBE(FileWwwLoader, Component, ())
};

const std::string& UgcContent::Identifier() const
{
    // The asset's id takes precedence over the stored string.
    return identifierAsset ? identifierAsset->StringId() : identifier;
}

void UgcContent::Identifier(std::string value)
{
    if (identifierAsset)
        Log::Warning(identifierAsset,
            "Setting Identifier while IdentifierAsset is not null: {0}. IdentifierAsset will be removed.",
            identifierAsset);
    // The asset has to go, or Identifier would go on returning its id instead of the new value.
    identifierAsset = nullptr;
    identifier = std::move(value);
}

void UgcContent::IdentifierAsset(class IdentifierAsset* value) { identifierAsset = value; }

bool UgcFileContent::AllowFileReadWrite()
{
    const Platform platform = Device::RunningPlatform();
    return platform != Platform::PS4 && platform != Platform::PS5 && platform != Platform::Switch;
}

std::string UgcFileContent::GetFilePathInDirectory(std::string_view directoryPath) const
{
    return Files::Join(directoryPath, FileName());
}

bool UgcFileContent::FileExist(std::string_view directoryPath) const
{
    return MayUseFile(directoryPath) && Files::Exists(GetFilePathInDirectory(directoryPath));
}

void UgcFileContent::WriteToFile(std::string_view directoryPath)
{
    if (MayUseFile(directoryPath)) {
        const std::string path = GetFilePathInDirectory(directoryPath);
        // No bytes means that there is nothing to keep, so the file is deleted below instead of
        // written.
        const std::optional<Bytes> bytes = GetFileBytesToWrite();
        if (bytes && !Files::IsFolder(directoryPath))
            Log::Info({}, "Create directory: {0}", directoryPath);
        if (bytes)
            Log::Info({}, "Write {0:0.00} KB to file: {1}", bytes->size() / 1024, path);
        const FileResult result = bytes ? Files::WriteBytes(path, *bytes) : Files::Delete(path);
        // Deleting a file that isn't there counts as done. Any other failure returns before the
        // dirty mark is cleared, so the part still shows as unsaved.
        if (!result && (bytes || !result.IsMissing())) {
            Warn("write", path, result.message);
            return;
        }
    }
    // Also reached when files may not be used, so the part then counts as saved though nothing was
    // written.
    Dirty(false);
}

void UgcFileContent::ReadFromFile(std::string_view directoryPath)
{
    if (MayUseFile(directoryPath)) {
        const std::string path = GetFilePathInDirectory(directoryPath);
        // A missing file resets the part, while one that can't be read only gives a warning here;
        // the loader resets in both cases.
        if (!Files::Exists(path))
            ResetToDefault();
        else if (const std::string problem = Read(path); !problem.empty())
            Warn("read", path, problem);
    }
    // Only the first call clears the dirty mark at this point. Loaded is raised at each call, even
    // if no file was read.
    if (!std::exchange(hasLoaded, true))
        Dirty(false);
    Loaded.Raise(this);
}

void UgcFileContent::DeleteFile(std::string_view directoryPath)
{
    if (MayUseFile(directoryPath)) {
        const std::string path = GetFilePathInDirectory(directoryPath);
        if (const FileResult result = Files::Delete(path); !result && !result.IsMissing()) {
            Warn("delete", path, result.message);
            return;
        }
        HandleFileDeleted();
    }
    Dirty(false);
}

void UgcFileContent::LoadFromFile(std::string_view directoryPath)
{
    // When refused, no loader is made and Loaded is not raised.
    if (!MayUseFile(directoryPath))
        return;
    auto* loader =
        SceneObject::Make(Strings::Format("{0} file WWW Loader", Identifier()))->Add<FileWwwLoader>();
    // The part must be owned by a shared_ptr, or this pointer is empty and the loader does
    // nothing. Both fields must be set before the loader's OnStart, as Load begins by using them.
    loader->content = weak_from_this();
    loader->filePath = GetFilePathInDirectory(directoryPath);
}

bool UgcFileContent::MayUseFile(std::string_view directoryPath) const
{
    if (directoryPath.empty() || !AllowFileReadWrite())
        return false;
    // Checked last, so that a missing directory or a platform without files gives no warning about
    // the id.
    const bool isPlain = Files::IsPlainName(Identifier());
    if (!isPlain)
        Warn("name", FileName(), "An id must be the name of one file.");
    return isPlain;
}

std::string UgcFileContent::Read(const std::string& path)
{
    std::error_code error;
    // The size is asked before the file is read, so that one that is too large never gets into
    // memory. A file of exactly LargestFile bytes is still accepted. With the error code given, a
    // missing file yields a message and no exception.
    const uintmax_t size = std::filesystem::file_size(Files::Join(Files::DataFolder(), path), error);
    if (error)
        return error.message();
    if (size > LargestFile())
        return Strings::Format("It is larger than {0} KB.", LargestFile() / 1024);
    const FileContent<Bytes> file = Files::ReadBytes(path);
    if (!file)
        return file.message;
    // Content that the part rejects with a std::runtime_error becomes a message for the caller;
    // exceptions of other kinds, such as std::logic_error, pass through.
    try {
        HandleFileBytesRead(file.content);
    } catch (const std::runtime_error& nonsense) {
        return nonsense.what();
    }
    return {};
}

void UgcFileContent::Warn(std::string_view verb, std::string_view path, std::string_view problem) const
{
    Log::Warning(LogContext(ToString()), "Cannot {0} the skin file {1}: {2}", verb, path, problem);
}

}
