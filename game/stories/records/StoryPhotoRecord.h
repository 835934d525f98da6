#pragma once
#include "game/entities/identity/SavableGameEntityList.h"

namespace engine {
class Texture2D;
}
namespace framework {
class SavableTexture2D;
}

namespace game {

/// Why a photo was taken during a mission.
enum class PhotoCategory
{
    Treasure = 0,
    Free = 1
};
DESCRIBE_ENUM(PhotoCategory, Treasure, Free)

/// One photo of a play, with the props that are in it.
class StoryPhotoRecord
{
public:
    SavableGameEntityList entities;

    StoryPhotoRecord() = default;
    /// Without reading and writing, the picture lives only in memory.
    StoryPhotoRecord(std::string identifier, bool disableReadWrite)
        : identifier(std::move(identifier)), disableReadWrite(disableReadWrite)
    {}

    /// The name of its file; never saved.
    const std::string& Identifier() const { return identifier; }
    void Identifier(std::string value);
    SavableGameEntityList& EntitiesSaver() { return entities; }

    std::shared_ptr<Texture2D> Texture() const;
    void Texture(const std::shared_ptr<Texture2D>& value);
    bool HasTexture() const;
    std::string ToString() const;

    DESCRIBE(StoryPhotoRecord, void, (entities), ((void(std::string))Identifier, HasTexture))

private:
    SavableTexture2D& PhotoSaver() const;

    std::string identifier;
    bool disableReadWrite = false;
    mutable std::shared_ptr<SavableTexture2D> photoSaver;
    std::shared_ptr<Texture2D> textureInMemory;
};

}
