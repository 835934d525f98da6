#pragma once
#include "game/entities/identity/SavableGameEntityList.h"
#include "game/stories/records/StoryPhotoRecord.h"

namespace engine {
class Texture2D;
}

namespace framework {
class SavableTexture2D;
}

namespace game {

class GameEntityObjective;
class Story;

/// What is remembered of one won play of a card: the story's numbers before its reward, who played its
/// roles, and its photos.
class StoryMissionDesignPlayRecord
{
public:
    using PhotoCategory = game::PhotoCategory;
    using Photos = std::vector<std::shared_ptr<StoryPhotoRecord>>;
    using Objectives = std::vector<std::shared_ptr<GameEntityObjective>>;

    int startEnergyPoints = 0, startGoalPoints = 0, startTimePoints = 0;
    SavableGameEntityList achievers; ///< One for each key objective.
    Photos treasurePhotos, freePhotos;

    StoryMissionDesignPlayRecord() = default;
    explicit StoryMissionDesignPlayRecord(std::string identifier) : identifier(std::move(identifier)) {}

    /// The names of its photo files begin with it.
    const std::string& Identifier() const { return identifier; }
    void Identifier(std::string value);

    int StartEnergyPoints() const { return startEnergyPoints; }
    void StartEnergyPoints(int value) { startEnergyPoints = value; }
    int StartGoalPoints() const { return startGoalPoints; }
    void StartGoalPoints(int value) { startGoalPoints = std::max(value, 0); }
    int StartTimePoints() const { return startTimePoints; }
    void StartTimePoints(int value) { startTimePoints = std::max(value, 0); }
    /// Writes time and energy as they were: for a story's shadow copy.
    void SetupStoryAsStartState(Story* story) const;

    SavableGameEntityList& AchieversSaver() { return achievers; }
    void SaveKeyObjectiveAchievers(const Objectives& keyObjectives);
    /// Follows props that were replaced or made since; who is gone stays remembered.
    void UpdateKeyObjectiveAchievers(const Objectives& keyObjectives);
    GameEntity* FindAchieverEntityAt(int keyObjectiveIndex) const;
    bool ContainsAchieverEntity(const GameEntity* gameEntity) const;

    SavableTexture2D& PhotoSaver();
    /// The photo of the win. Writing it writes its file, and none deletes that.
    std::shared_ptr<Texture2D> PhotoTexture();
    void PhotoTexture(const std::shared_ptr<Texture2D>& value);

    const Photos& TreasurePhotos() { return NamedPhotos(PhotoCategory::Treasure); }
    const Photos& FreePhotos() { return NamedPhotos(PhotoCategory::Free); }
    std::string GetPhotoIdAt(PhotoCategory photoCategory, int index) const;
    /// Keeps a copy, and writes its file.
    void AddPhotoByCategory(StoryPhotoRecord* sourcePhoto, PhotoCategory photoCategory);
    void AddTreasurePhoto(StoryPhotoRecord* source) { AddPhotoByCategory(source, PhotoCategory::Treasure); }
    void AddFreePhoto(StoryPhotoRecord* source) { AddPhotoByCategory(source, PhotoCategory::Free); }

    /// Forgets the achievers and deletes all photos.
    void Clear();
    std::string ToString() const;

    DESCRIBE(StoryMissionDesignPlayRecord, void,
        (startEnergyPoints, startGoalPoints, startTimePoints, achievers, treasurePhotos, freePhotos),
        ((void(std::string))Identifier))

private:
    Photos& NamedPhotos(PhotoCategory category);

    std::string identifier;
    std::shared_ptr<SavableTexture2D> photoSaver;
};

}
