#include "framework/saves/SavableBytes.h"
#include "engine/system/Device.h"
#include "engine/system/Files.h"

namespace framework {

BytesFile::BytesFile(const std::string& directoryPath, const std::string& name) : directoryPath(directoryPath)
{
    if (Device::RunningPlatform() == Platform::Web)
        return;
    // Keys come from saves too, and must not lead out of the folder.
    if (!Files::IsPlainName(name)) {
        Log::Warning("The name of a saved file must not hold a folder: " + name);
        return;
    }
    path = Files::Join(directoryPath, name);
}

bool BytesFile::Exists() const { return !path.empty() && Files::Exists(path); }

std::vector<uint8_t> BytesFile::Read() const
{
    if (path.empty())
        return {};
    FileContent<std::vector<uint8_t>> read = Files::ReadBytes(path);
    if (!read && !read.IsMissing())
        Log::Warning(read.message);
    return std::move(read.content);
}

void BytesFile::Write(const std::vector<uint8_t>& bytes) const
{
    if (path.empty())
        return;
    if (bytes.empty()) {
        Delete();
        return;
    }
    const std::string name = path.substr(path.rfind('/') + 1);
    if (name.size() > MaxFileNameByteCount)
        Log::Warning(Strings::Format(
            "File name ({0}) is too long ({1} > {2} bytes)! It will cause error in some platforms (e.g. NS).",
            name, name.size(), MaxFileNameByteCount));
    if (!directoryPath.empty() && !Files::IsFolder(directoryPath))
        Log::Info(Strings::Format("Create directory: {0}", directoryPath));
    Log::Info(Strings::Format("Write {0:0.00} KB to file: {1}", bytes.size() / 1024, path));
    if (const FileResult written = Files::WriteBytes(path, bytes); !written)
        Log::Warning(written.message);
}

void BytesFile::Delete() const
{
    if (!path.empty())
        Files::Delete(path);
}

static const char* const extensions[] = {"jpg", "png", "tga"};

std::string SavableTexture2D::FileExtension() const { return extensions[static_cast<int>(format.encoding)]; }

std::vector<uint8_t> SavableTexture2D::ToBytes(const std::shared_ptr<Texture2D>& texture) const
{
    if (!texture || !texture->IsAlive())
        return {};
    switch (format.encoding) {
    case PictureEncoding::Jpg:
        return Images::EncodeJpg(texture->Level(), format.jpgQuality);
    case PictureEncoding::Png:
        return Images::EncodePng(texture->Level());
    default:
        return Images::EncodeTga(texture->Level());
    }
}

std::shared_ptr<Texture2D> SavableTexture2D::FromBytes(const std::vector<uint8_t>& bytes) const
{
    if (bytes.empty())
        return nullptr;
    std::string problem;
    std::optional<Image> read = Images::Decode(bytes, problem);
    if (!read) {
        Log::Warning("A saved picture can't be read. " + problem);
        return nullptr;
    }
    const int channels = format.alphaEnabled ? 4 : 3;
    if (read->channels != channels) {
        Image image{read->width, read->height, channels, {}};
        image.pixels.assign(size_t(image.width) * image.height * channels, 255);
        for (size_t i = 0; i < size_t(image.width) * image.height; ++i)
            std::copy_n(&read->pixels[i * read->channels], 3, &image.pixels[i * channels]);
        read = std::move(image);
    }
    return ShareTexture(Texture2D::Make(std::move(*read), format.mipChain));
}

}
