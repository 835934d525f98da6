#pragma once
#include "framework/saves/Savable.h"
#include "game/Game.h"

namespace game {

class Story;

/// The man of one story, whom the player may give another name.
class StoryCharacter
{
public:
    Event<StoryCharacter*> Changed;

    explicit StoryCharacter(game::Story* story);

    game::Story* Story() const { return story; }
    std::string Name() const;
    /// An empty one brings back that of the story's skin.
    void Name(const std::string& value);
    std::shared_ptr<SavableString> CustomizedNameSaver() const;
    void CopyNameTo(const std::shared_ptr<SaveData>& save) const;

private:
    Ref<game::Story> story;
};

/// Cleans the names that players type.
class StoryCharacterNameValidator : public DataAsset
{
public:
    bool removePrefixSpaces = true;
    bool removeNewlines = true;

    static StoryCharacterNameValidator* Instance();
    static std::string Validate(std::string characterName);

    DESCRIBE(StoryCharacterNameValidator, DataAsset, (removePrefixSpaces, removeNewlines))
};

}
