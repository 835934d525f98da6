#pragma once
#include "engine/rendering/Texture.h"
#include "framework/saves/Savable.h"

namespace framework {

/// Bytes as a record of a save.
struct BytesArray
{
    std::vector<uint8_t> bytes;
    DESCRIBE(BytesArray, void, (bytes))
};

/// A file of bytes whose name is the key of what is saved in it.
class BytesFile
{
public:
    static constexpr size_t MaxFileNameByteCount = 64;

    BytesFile(const std::string& directoryPath, const std::string& name);
    bool Exists() const;
    std::vector<uint8_t> Read() const;
    void Write(const std::vector<uint8_t>& bytes) const;
    /// The bytes are made and written on another thread. Whatever is asked of the file meanwhile waits.
    void WriteInBackground(std::function<std::vector<uint8_t>()> makeBytes) const;
    void Delete() const;

    /// What a full disk has refused is kept in memory, and can be read as if it were written.
    static bool AreAnyUnwritten();
    /// Tries them once more, in the background.
    static void WriteAgain();

private:
    /// Waits for a write in the background, and says whether there can be such a file at all.
    bool Reach() const;
    void AnnounceWrite() const;

    std::string directoryPath;
    std::string path; ///< Empty where there are no files, or where the name is no plain one.
};

/// A thing that is saved as bytes: in a file of its own, or as a record. It is read once and then kept. `T`
/// is a shared pointer, and none stands for nothing saved.
template<class T>
class SavableBytes : public Savable<T>
{
public:
    /// In a file.
    SavableBytes(std::string saveKey, T defaultValue, std::string directoryPath)
        : Savable<T>(std::move(saveKey), std::move(defaultValue)), directoryPath(std::move(directoryPath))
    {}
    SavableBytes(std::string saveKey, T defaultValue, std::shared_ptr<SaveData> saveData)
        : Savable<T>(saveKey, std::move(defaultValue)),
          bytesArraySaver(std::in_place, saveKey, std::move(saveData))
    {}
    SavableBytes(std::string saveKey, T defaultValue = {}, SaveLocation saveLocation = SaveLocation::SaveData)
        : Savable<T>(saveKey, std::move(defaultValue)), bytesArraySaver(std::in_place, saveKey, saveLocation)
    {}

    using Savable<T>::Delete;
    /// The next question reads it anew.
    void ClearCache()
    {
        cachedValue = {};
        isUnreadable = false;
    }

protected:
    virtual std::string FileExtension() const = 0;
    virtual std::vector<uint8_t> ToBytes(const T& value) const = 0;
    virtual T FromBytes(const std::vector<uint8_t>& bytes) const = 0;
    virtual void WriteTo(const BytesFile& file, const T& value) const { file.Write(ToBytes(value)); }

    bool HasBeenSavedWithKey(const std::string& key) const override
    {
        return cachedValue || (bytesArraySaver ? bytesArraySaver->HasBeenSaved() : FileOf(key).Exists());
    }
    T Load(const std::string& key) const override
    {
        if (cachedValue || isUnreadable)
            return cachedValue;
        if (!bytesArraySaver)
            cachedValue = FromBytes(FileOf(key).Read());
        else if (const auto record = bytesArraySaver->Value())
            cachedValue = FromBytes(record->bytes);
        isUnreadable = !cachedValue;
        return cachedValue;
    }
    void Save(const std::string& key, const T& value) override
    {
        if (bytesArraySaver)
            bytesArraySaver->ValueNotNull()->bytes = ToBytes(value);
        else
            WriteTo(FileOf(key), value);
        ClearCache();
        cachedValue = value;
    }
    void Delete(const std::string& key) override
    {
        if (bytesArraySaver)
            bytesArraySaver->Delete();
        else
            FileOf(key).Delete();
        ClearCache();
    }

private:
    BytesFile FileOf(const std::string& key) const { return {directoryPath, key + "." + FileExtension()}; }

    std::string directoryPath;
    std::optional<SavableJsonObject<BytesArray>> bytesArraySaver; ///< None: in a file.
    mutable T cachedValue{};
    mutable bool isUnreadable = false;
};

enum class PictureEncoding
{
    Jpg,
    Png,
    Tga
};
struct PictureFormat
{
    PictureEncoding encoding = PictureEncoding::Jpg;
    int jpgQuality = 75;
    bool mipChain = true; ///< Of the picture read back, as is the next.
    bool alphaEnabled = false;
    bool isWrittenInBackground = false; ///< For files that are made in the middle of play.
};

/// A picture that is saved, such as a photo. It lasts as long as somebody holds it.
class SavableTexture2D : public SavableBytes<std::shared_ptr<Texture2D>>
{
public:
    /// The place is a folder, a document or a location.
    template<class Place = SaveLocation>
    explicit SavableTexture2D(
        std::string saveKey, Place place = SaveLocation::SaveData, PictureFormat format = {})
        : SavableTexture2D(std::move(saveKey), nullptr, std::move(place), format)
    {}
    template<class Place>
    SavableTexture2D(
        std::string saveKey, std::shared_ptr<Texture2D> defaultValue, Place place, PictureFormat format = {})
        : SavableBytes(std::move(saveKey), std::move(defaultValue), std::move(place)), format(format)
    {}

protected:
    std::string FileExtension() const override;
    std::vector<uint8_t> ToBytes(const std::shared_ptr<Texture2D>& texture) const override;
    std::shared_ptr<Texture2D> FromBytes(const std::vector<uint8_t>& bytes) const override;
    void WriteTo(const BytesFile& file, const std::shared_ptr<Texture2D>& texture) const override;

private:
    PictureFormat format;
};

}
