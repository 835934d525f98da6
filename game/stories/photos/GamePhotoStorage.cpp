/*
 * Turns camera pictures into records held in memory, in one list for treasures and one for free
 * shots, each cut from its old end down to its limit. A spawn message sets the entity that later
 * treasure photos are tied to, so it has to come before the photo. Each stored record is announced
 * through PhotoSaved, on which the displayer switches its frames. The agent passes calls on to the
 * current scene's storage and drops them when there is none.
 */
#include "game/stories/photos/GamePhotoStorage.h"
#include "engine/rendering/Texture.h"
#include "framework/wiring/Messenger.h"
#include "framework/wiring/agents/Agent.h"
#include "game/entities/GameEntity.h"
#include "game/flow/GameSceneController.h"
#include "game/hashtags/gifts/TreasureHashtagFunc.h"

namespace game {

namespace {

void KeepLatest(GamePhotoStorage::Photos& photos, int count)
{
    // The clamp keeps the iterator inside the list: of 7 photos with a count of 5 the first 2 go,
    // of 3 none goes, and a count of zero or less empties it.
    photos.erase(photos.begin(), photos.end() - std::clamp<ptrdiff_t>(count, 0, std::ssize(photos)));
}

}

std::shared_ptr<Texture2D> DevelopPhoto(const Texture* picture)
{
    const Texture2D* pixels = picture ? picture->As<Texture2D>() : nullptr;
    return pixels ? ShareTexture(Texture2D::Make(pixels->Level())) : nullptr;
}

GamePhotoStorage* GamePhotoStorage::Instance()
{
    const GameSceneController* scene = GameSceneController::Instance();
    return scene ? scene->PhotoStorage() : nullptr;
}

void GamePhotoStorage::OnEnable()
{
    Messenger::AddListener(
        TreasureHashtagFunc::MessageTreasureSpawned, {this, &GamePhotoStorage::OnTreasureSpawned});
}

void GamePhotoStorage::OnDisable()
{
    Messenger::RemoveListener(
        TreasureHashtagFunc::MessageTreasureSpawned, {this, &GamePhotoStorage::OnTreasureSpawned});
    // Photos last here only while the component is enabled; a record that somebody else still
    // shares lives on with them.
    Clear();
}

void GamePhotoStorage::OnTreasureSpawned(const AnyValue& data)
{
    const TreasureHashtagFunc* treasure = data.As<TreasureHashtagFunc>();
    // Data of another kind forgets the former treasure, so the next photo isn't tied to the wrong
    // one.
    lastSpawnedTreasureEntity = treasure ? treasure->MyEntity() : nullptr;
}

void GamePhotoStorage::SavePhotoForLastTreasure(Texture* photoTexture)
{
    SavePhoto(photoTexture, PhotoCategory::Treasure, lastSpawnedTreasureEntity);
    // Comes after PhotoSaved was raised, so listeners may find one photo more than the limit in
    // the list.
    KeepLatest(treasurePhotoRecords, maxTreasurePhotosCount);
    if (!lastSpawnedTreasureEntity)
        Log::Warning(this, "lastSpawnedTreasureEntity is null. Treasure entity info won't be saved.");
}

void GamePhotoStorage::SaveFreePhoto(Texture* photoTexture)
{
    SavePhoto(photoTexture, PhotoCategory::Free, nullptr);
    KeepLatest(freePhotoRecords, maxFreePhotosCount);
}

void GamePhotoStorage::SavePhoto(Texture* photoTexture, PhotoCategory category, GameEntity* relatedEntity)
{
    const auto picture = DevelopPhoto(photoTexture);
    // Without a picture there is neither a record nor an event.
    if (!picture)
        return;
    const Photo photo = std::make_shared<StoryPhotoRecord>("", true);
    photo->Texture(picture);
    if (relatedEntity)
        photo->entities.Add(relatedEntity);
    (category == PhotoCategory::Free ? freePhotoRecords : treasurePhotoRecords).push_back(photo);
    // Raised once the photo is in its list, where a listener finds it last.
    PhotoSaved.Raise(this, photo, category);
}

const GamePhotoStorage::Photos& GamePhotoStorage::GetPhotoRecordsByCategory(PhotoCategory photoCategory) const
{
    return photoCategory == PhotoCategory::Free ? freePhotoRecords : treasurePhotoRecords;
}

void GamePhotoStorage::Clear()
{
    lastSpawnedTreasureEntity = nullptr;
    treasurePhotoRecords.clear();
    freePhotoRecords.clear();
}

/// Lets scenes hand photos to the scene's storage.
class GamePhotoStorageAgent : public Component
{
public:
    void SavePhotoForLastTreasure(Texture* photoTexture)
    {
        if (GamePhotoStorage* storage = GamePhotoStorage::Instance())
            storage->SavePhotoForLastTreasure(photoTexture);
    }
    void SaveFreePhoto(Texture* photoTexture)
    {
        if (GamePhotoStorage* storage = GamePhotoStorage::Instance())
            storage->SaveFreePhoto(photoTexture);
    }

    DESCRIBE(GamePhotoStorageAgent, Component, (), (SavePhotoForLastTreasure, SaveFreePhoto))
};

/// Shows each new photo in the frame of its category.
class GamePhotoPopupDisplayer : public Component
{
public:
    using Displayer = AgentBehaviour<GamePhotoStorage::Photo>;

    std::vector<Ref<Displayer>> photoDisplayerByCategories;
    BoundEvent<> onDisplay;

    void OnEnable() override
    {
        if (GamePhotoStorage* storage = GamePhotoStorage::Instance())
            storage->PhotoSaved.Add(this, &GamePhotoPopupDisplayer::Display);
    }
    void OnDisable() override
    {
        if (GamePhotoStorage* storage = GamePhotoStorage::Instance())
            storage->PhotoSaved.Remove(this, &GamePhotoPopupDisplayer::Display);
    }

private:
    void Display(GamePhotoStorage*, const GamePhotoStorage::Photo& photo, PhotoCategory category)
    {
        // The place in the list is the number of the category, so slot 0 must be for Treasure and
        // slot 1 for Free. A free photo turns slot 1 on and slot 0 off; empty slots are skipped.
        for (int i = 0; i < std::ssize(photoDisplayerByCategories); ++i)
            if (Displayer* displayer = photoDisplayerByCategories[i]) {
                displayer->object->Active(i == static_cast<int>(category));
                if (i == static_cast<int>(category))
                    displayer->Actor(photo);
            }
        onDisplay.Raise();
    }

    DESCRIBE(GamePhotoPopupDisplayer, Component, (photoDisplayerByCategories, onDisplay))
};

}
