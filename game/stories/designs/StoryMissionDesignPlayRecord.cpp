/*
 * Turns a won play into data that can be saved and found again: achievers are kept by the place of
 * their key objective, photos under names derived from the record's identifier. The identifier has
 * to be set before a photo is read or written. A new one takes effect late: the saver of the win
 * photo is dropped and made again on demand, and the photo lists are renamed by NamedPhotos at
 * their next access.
 */
#include "game/stories/designs/StoryMissionDesignPlayRecord.h"
#include "framework/saves/SavableBytes.h"
#include "game/entities/GameEntity.h"
#include "game/missions/objectives/GameEntityObjective.h"
#include "game/stories/Story.h"
#include "game/stories/photos/LocalStorageSettings.h"

namespace game {

namespace {

GameEntity* AchieverOf(const std::shared_ptr<GameEntityObjective>& objective)
{
    return objective ? objective->AchieverEntity() : nullptr;
}

std::string Listed(const StoryMissionDesignPlayRecord::Photos& photos)
{
    std::vector<std::string> texts;
    for (const auto& photo : photos)
        texts.push_back(ToText(photo));
    return Strings::Join(texts, "; ");
}

}

void StoryMissionDesignPlayRecord::Identifier(std::string value)
{
    if (value == identifier)
        return;
    identifier = std::move(value);
    // The saver was made with the old file name, so it has to go; PhotoSaver() makes one with the
    // new name when next asked.
    photoSaver.reset();
}

void StoryMissionDesignPlayRecord::SetupStoryAsStartState(Story* story) const
{
    // Goal points are not written, though the record has them too.
    story->Points().Time(startTimePoints);
    story->Points().Energy(startEnergyPoints);
}

void StoryMissionDesignPlayRecord::SaveKeyObjectiveAchievers(const Objectives& keyObjectives)
{
    achievers = {};
    // A missing objective is passed on as null, not skipped, so that place i keeps belonging to
    // key objective i.
    for (const auto& objective : keyObjectives)
        achievers.Add(AchieverOf(objective));
}

void StoryMissionDesignPlayRecord::UpdateKeyObjectiveAchievers(const Objectives& keyObjectives)
{
    // With A and B remembered, and C, nobody and D achieving now, the list becomes C, B, D: C
    // replaces A, B stays because null never overwrites, and D is added at the end.
    for (int i = 0; i < std::ssize(keyObjectives); ++i) {
        GameEntity* achiever = AchieverOf(keyObjectives[i]);
        if (i >= achievers.Count()) {
            achievers.Add(achiever);
        } else if (achiever && achiever != FindAchieverEntityAt(i)) {
            GameEntityIdentifierManager::ValidatePropId(achiever);
            achievers.Set(achiever, i);
        }
    }
}

GameEntity* StoryMissionDesignPlayRecord::FindAchieverEntityAt(int keyObjectiveIndex) const
{
    const auto& entities = achievers.Entities();
    return keyObjectiveIndex >= 0 && keyObjectiveIndex < std::ssize(entities)
        ? entities[keyObjectiveIndex].Get()
        : nullptr;
}

bool StoryMissionDesignPlayRecord::ContainsAchieverEntity(const GameEntity* gameEntity) const
{
    // Without the first check, null would match a place whose entity is gone.
    return gameEntity && std::ranges::count(achievers.Entities(), gameEntity, &Ref<GameEntity>::Get) > 0;
}

SavableTexture2D& StoryMissionDesignPlayRecord::PhotoSaver()
{
    if (!photoSaver)
        photoSaver =
            std::make_shared<SavableTexture2D>(identifier + "_photo", LocalStorageSettings::PhotoPath(),
                PictureFormat{.mipChain = false, .isWrittenInBackground = true});
    return *photoSaver;
}

std::shared_ptr<Texture2D> StoryMissionDesignPlayRecord::PhotoTexture()
{
    return LocalStorageSettings::SavePhotoEnabled() ? PhotoSaver().Value() : nullptr;
}

void StoryMissionDesignPlayRecord::PhotoTexture(const std::shared_ptr<Texture2D>& value)
{
    if (!LocalStorageSettings::SavePhotoEnabled())
        LocalStorageSettings::WarnSavePhotoNotEnabled("Set PhotoTexture");
    else if (value)
        PhotoSaver().Value(value);
    else
        PhotoSaver().Savable::Delete(); // Also a file that can no longer be read.
}

std::string StoryMissionDesignPlayRecord::GetPhotoIdAt(PhotoCategory photoCategory, int index) const
{
    // For the record "card_0", place 2 gives "card_0_t_2" among the treasures and "card_0_f_2"
    // among the free photos, so the two lists never share a name.
    return Strings::Format(
        "{0}_{1}_{2}", identifier, photoCategory == PhotoCategory::Treasure ? "t" : "f", index);
}

StoryMissionDesignPlayRecord::Photos& StoryMissionDesignPlayRecord::NamedPhotos(PhotoCategory category)
{
    Photos& photos = category == PhotoCategory::Treasure ? treasurePhotos : freePhotos;
    // Runs at each access, since the names follow from this record's identifier and the places.
    // Gaps are filled, so callers can use the pointers unchecked.
    for (int i = 0; i < std::ssize(photos); ++i) {
        if (!photos[i])
            photos[i] = std::make_shared<StoryPhotoRecord>();
        photos[i]->Identifier(GetPhotoIdAt(category, i));
    }
    return photos;
}

void StoryMissionDesignPlayRecord::AddPhotoByCategory(
    StoryPhotoRecord* sourcePhoto, PhotoCategory photoCategory)
{
    if (!LocalStorageSettings::SavePhotoEnabled())
        return LocalStorageSettings::WarnSavePhotoNotEnabled("AddPhotoRecord");
    if (!sourcePhoto || !sourcePhoto->HasTexture())
        return;
    Photos& photos = NamedPhotos(photoCategory);
    // It needs its name before it gets the texture, as that writes the file. The size before
    // adding is its place.
    const auto photo = std::make_shared<StoryPhotoRecord>(
        GetPhotoIdAt(photoCategory, static_cast<int>(photos.size())), false);
    photo->Texture(sourcePhoto->Texture());
    for (GameEntity* entity : sourcePhoto->entities.Entities())
        photo->entities.Add(entity);
    photos.push_back(photo);
}

void StoryMissionDesignPlayRecord::Clear()
{
    achievers = {};
    PhotoTexture(nullptr);
    for (const PhotoCategory category : {PhotoCategory::Treasure, PhotoCategory::Free}) {
        Photos& photos = NamedPhotos(category);
        // The photos have just been named, so each can delete its own file; the list may only be
        // emptied after that.
        for (const auto& photo : photos)
            photo->Texture(nullptr);
        photos.clear();
    }
}

std::string StoryMissionDesignPlayRecord::ToString() const
{
    return Strings::Format("{0} = {1}, {2} = {3}, Achievers: {4}, {5}: {6}, {7}: {8}", "StartTimePoints",
        startTimePoints, "StartEnergyPoints", startEnergyPoints, achievers, "TreasurePhotos",
        Listed(treasurePhotos), "FreePhotos", Listed(freePhotos));
}

}
