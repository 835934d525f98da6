/*
 * Holds one photo, either in memory or in a file named by the identifier, as disableReadWrite
 * decides. File access goes through a single saver that is made on first use. While saving photos
 * is turned off in the settings, the file way reads as no picture and ignores writes.
 */
#include "game/stories/records/StoryPhotoRecord.h"
#include "framework/saves/SavableBytes.h"
#include "game/stories/photos/LocalStorageSettings.h"

namespace game {

void StoryPhotoRecord::Identifier(std::string value)
{
    if (value == identifier)
        return;
    identifier = std::move(value);
    // The saver was built with the old name. Dropping it lets the next access make one for the new
    // name.
    photoSaver.reset();
}

SavableTexture2D& StoryPhotoRecord::PhotoSaver() const
{
    if (!photoSaver)
        photoSaver = std::make_shared<SavableTexture2D>(identifier, LocalStorageSettings::PhotoPath(),
            PictureFormat{.mipChain = false, .isWrittenInBackground = true});
    return *photoSaver;
}

std::shared_ptr<Texture2D> StoryPhotoRecord::Texture() const
{
    if (disableReadWrite)
        return textureInMemory;
    return LocalStorageSettings::SavePhotoEnabled() ? PhotoSaver().Value() : nullptr;
}

void StoryPhotoRecord::Texture(const std::shared_ptr<Texture2D>& value)
{
    if (disableReadWrite)
        textureInMemory = value;
    else if (LocalStorageSettings::SavePhotoEnabled())
        PhotoSaver().Value(value);
}

bool StoryPhotoRecord::HasTexture() const
{
    return disableReadWrite ? bool(textureInMemory)
                            : LocalStorageSettings::SavePhotoEnabled() && PhotoSaver().HasBeenSaved();
}

std::string StoryPhotoRecord::ToString() const
{
    return Strings::Format("identifier = {0}, entities = {1}", identifier, entities);
}

}
