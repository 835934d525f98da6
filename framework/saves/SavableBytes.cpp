/*
 * Keeps saved bytes in files, and turns pictures into such bytes and back. A write ends in the
 * file or, if it fails, in a table in memory that Read and Exists consult before the disk. A write
 * in the background marks its path until it is done. Reading, deleting and direct writing go
 * through Reach, which waits while the path is marked, and WriteAgain starts failed writes anew
 * from memory.
 */
#include "framework/saves/SavableBytes.h"
#include "engine/system/BackgroundWork.h"
#include "engine/system/Device.h"
#include "engine/system/Files.h"
#include "engine/system/Reset.h"

#include <set>

namespace framework {

namespace {

using Bytes = std::vector<uint8_t>;

// One entry for each running write, so a path written twice at once stays marked until both are
// done.
std::multiset<std::string> pathsBeingWritten;
// The bytes of failed writes by path. They are newer than whatever the file holds.
std::map<std::string, Bytes> unwritten;
ResetAtStart forget{[] {
    pathsBeingWritten.clear();
    unwritten.clear();
}};

void NoteWriting(const std::string& path, Bytes bytes, bool success)
{
    // A success makes kept bytes outdated. Empty bytes are not worth keeping either, since there
    // would be nothing to write again.
    if (success || bytes.empty())
        unwritten.erase(path);
    else
        unwritten[path] = std::move(bytes);
}

void StartWriting(const std::string& path, std::function<Bytes()> makeBytes)
{
    pathsBeingWritten.insert(path);
    // Shared by both functions below: the first fills it, the second takes the bytes out if they
    // must be kept.
    const auto bytes = std::make_shared<Bytes>();
    BackgroundWork::Start(
        [=, makeBytes = std::move(makeBytes)] {
            *bytes = makeBytes();
            // Nothing made counts as a failure, and the file is left alone. This function touches
            // neither table; only the one that follows does.
            return !bytes->empty() && bool(Files::WriteBytes(path, *bytes));
        },
        [=](bool success) {
            // Takes out a single entry, where erasing by key would also unmark another write of
            // the same path.
            pathsBeingWritten.extract(path);
            NoteWriting(path, std::move(*bytes), success);
            if (!success)
                Log::Warning({}, "A file could not be written: {0}", path);
        });
}

std::vector<uint8_t> EncodePicture(const Image& image, const PictureFormat& format)
{
    switch (format.encoding) {
    case PictureEncoding::Jpg:
        return Images::EncodeJpg(image, format.jpgQuality);
    case PictureEncoding::Png:
        return Images::EncodePng(image);
    default:
        return Images::EncodeTga(image);
    }
}

}

BytesFile::BytesFile(const std::string& directoryPath, const std::string& name) : directoryPath(directoryPath)
{
    // The path stays empty, which turns all later calls on this file into ones that do nothing or
    // find nothing.
    if (Device::RunningPlatform() == Platform::Web)
        return;
    // Keys come from saves too, and must not lead out of the folder.
    if (!Files::IsPlainName(name)) {
        Log::Warning({}, "The name of a saved file must not hold a folder: {0}", name);
        return;
    }
    path = Files::Join(directoryPath, name);
}

bool BytesFile::Reach() const
{
    if (pathsBeingWritten.contains(path))
        BackgroundWork::Finish();
    return !path.empty();
}

bool BytesFile::Exists() const { return Reach() && (unwritten.contains(path) || Files::Exists(path)); }

std::vector<uint8_t> BytesFile::Read() const
{
    if (!Reach())
        return {};
    // Must come before the disk, where an older file may still lie under this path.
    if (const auto kept = unwritten.find(path); kept != unwritten.end())
        return kept->second;
    FileContent<std::vector<uint8_t>> read = Files::ReadBytes(path);
    // A missing file is an ordinary case and stays quiet; only other failures are logged.
    if (!read && !read.IsMissing())
        Log::Warning(read.message);
    return std::move(read.content);
}

void BytesFile::AnnounceWrite() const
{
    const std::string name = path.substr(path.rfind('/') + 1);
    if (name.size() > MaxFileNameByteCount)
        Log::Warning({},
            "File name ({0}) is too long ({1} > {2} bytes)! It will cause error in some platforms (e.g. NS).",
            name, name.size(), MaxFileNameByteCount);
    if (!directoryPath.empty() && !Files::IsFolder(directoryPath))
        Log::Info({}, "Create directory: {0}", directoryPath);
}

void BytesFile::Write(const std::vector<uint8_t>& bytes) const
{
    if (!Reach())
        return;
    // Empty bytes stand for nothing saved, so the file goes away and Exists turns false.
    if (bytes.empty()) {
        Delete();
        return;
    }
    AnnounceWrite();
    Log::Info({}, "Write {0:0.00} KB to file: {1}", bytes.size() / 1024, path);
    const FileResult written = Files::WriteBytes(path, bytes);
    NoteWriting(path, bytes, bool(written));
    if (!written)
        Log::Warning(written.message);
}

void BytesFile::WriteInBackground(std::function<std::vector<uint8_t>()> makeBytes) const
{
    // Reach is not asked here, because it would hold up the caller until earlier writes are done.
    if (path.empty())
        return;
    AnnounceWrite();
    StartWriting(path, std::move(makeBytes));
}

void BytesFile::Delete() const
{
    if (!Reach())
        return;
    // Without this, Read would go on returning the kept bytes of a deleted file.
    unwritten.erase(path);
    Files::Delete(path);
}

bool BytesFile::AreAnyUnwritten() { return !unwritten.empty(); }

void BytesFile::WriteAgain()
{
    // A path that is being written already is left out, so that old bytes don't compete with that
    // write. The bytes are copied, and the entry stays readable until NoteWriting drops it on
    // success.
    for (const auto& [path, bytes] : unwritten)
        if (!pathsBeingWritten.contains(path))
            StartWriting(path, [bytes] { return bytes; });
}

// In the order of PictureEncoding, whose value is the index. The ending is part of the file's
// name, so another encoding looks for another file.
static const char* const extensions[] = {"jpg", "png", "tga"};

std::string SavableTexture2D::FileExtension() const { return extensions[static_cast<int>(format.encoding)]; }

std::vector<uint8_t> SavableTexture2D::ToBytes(const std::shared_ptr<Texture2D>& texture) const
{
    return texture && texture->IsAlive() ? EncodePicture(texture->Level(), format) : std::vector<uint8_t>();
}

void SavableTexture2D::WriteTo(const BytesFile& file, const std::shared_ptr<Texture2D>& texture) const
{
    // The pixels are copied here, before the work starts, so that it needs neither the texture nor
    // this object, which may be gone by then. Without a living texture the other branch is taken,
    // where ToBytes gives nothing and the file is deleted.
    if (format.isWrittenInBackground && texture && texture->IsAlive())
        file.WriteInBackground([image = std::make_shared<Image>(texture->Level()), format = format] {
            return EncodePicture(*image, format);
        });
    else
        SavableBytes::WriteTo(file, texture);
}

std::shared_ptr<Texture2D> SavableTexture2D::FromBytes(const std::vector<uint8_t>& bytes) const
{
    if (bytes.empty())
        return nullptr;
    std::string problem;
    std::optional<Image> read = Images::Decode(bytes, problem);
    if (!read) {
        Log::Warning({}, "A saved picture can't be read. {0}", problem);
        return nullptr;
    }
    const int channels = format.alphaEnabled ? 4 : 3;
    if (read->channels != channels) {
        Image image{read->width, read->height, channels, {}};
        // Filled with 255 so that a picture without alpha becomes opaque: 10, 20, 30 turns into
        // 10, 20, 30, 255. The other way round the fourth byte is dropped.
        image.pixels.assign(size_t(image.width) * image.height * channels, 255);
        for (size_t i = 0; i < size_t(image.width) * image.height; ++i)
            std::copy_n(&read->pixels[i * read->channels], 3, &image.pixels[i * channels]);
        read = std::move(image);
    }
    return ShareTexture(Texture2D::Make(std::move(*read), format.mipChain));
}

}
