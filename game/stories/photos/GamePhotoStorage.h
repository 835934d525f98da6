#pragma once
#include "game/stories/records/StoryPhotoRecord.h"

namespace engine {
class Texture;
class Texture2D;
}

namespace game {

class GameEntity;

constexpr float photoAspect = 1.33f; ///< Their width by their height.

/// A copy of a camera's picture that lasts as long as somebody holds it; none for anything but a 2D texture.
std::shared_ptr<Texture2D> DevelopPhoto(const Texture* picture);

/// Keeps the latest photos of the mission being played, in memory only: a win puts them into its record.
class GamePhotoStorage : public Component
{
public:
    using Photo = std::shared_ptr<StoryPhotoRecord>;
    using Photos = std::vector<Photo>; ///< Oldest first.

    int maxFreePhotosCount = 5;
    int maxTreasurePhotosCount = 12;

    Event<GamePhotoStorage*, const Photo&, PhotoCategory> PhotoSaved;

    /// That of the scene's controller, or none.
    static GamePhotoStorage* Instance();

    void SavePhotoForLastTreasure(Texture* photoTexture);
    void SaveFreePhoto(Texture* photoTexture);
    const Photos& GetPhotoRecordsByCategory(PhotoCategory photoCategory) const;
    const Photos& TreasurePhotoRecords() const { return treasurePhotoRecords; }
    const Photos& FreePhotoRecords() const { return freePhotoRecords; }
    void Clear();

    void OnEnable() override;
    void OnDisable() override;

private:
    void OnTreasureSpawned(const AnyValue& data);
    void SavePhoto(Texture* photoTexture, PhotoCategory category, GameEntity* relatedEntity);

    Ref<GameEntity> lastSpawnedTreasureEntity;
    Photos treasurePhotoRecords, freePhotoRecords;

    DESCRIBE(GamePhotoStorage, Component, (maxFreePhotosCount, maxTreasurePhotosCount),
        (SavePhotoForLastTreasure, SaveFreePhoto, Clear))
};

}
