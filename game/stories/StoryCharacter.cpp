/*
 * Works out what the man of a story is called: the name saved for that story, else the skin's
 * default, else a built-in one. Typed names pass through the validator before they are compared
 * and saved, and `Changed` is raised only when the saved name becomes another.
 */
#include "game/stories/StoryCharacter.h"
#include "framework/wiring/Loaders.h"
#include "game/stories/Story.h"

namespace game {

static constexpr std::string_view nameKey = "char_name";

StoryCharacter::StoryCharacter(game::Story* story) : story(story) {}

std::shared_ptr<SavableString> StoryCharacter::CustomizedNameSaver() const
{
    return story ? story->Saver().GetChildString(nameKey) : nullptr;
}

void StoryCharacter::CopyNameTo(const std::shared_ptr<SaveData>& save) const
{
    // Copies the saved name and not the shown one, so an empty name stays empty there and still
    // falls back to the skin.
    if (story)
        story->SaverIn(save).GetChildString(nameKey)->Value(CustomizedNameSaver()->Value());
}

std::string StoryCharacter::Name() const
{
    std::string name = story ? CustomizedNameSaver()->Value() : "";
    if (name.empty() && story)
        name = story->Skin().character.DefaultName();
    return name.empty() ? "Quillmoor" : name;
}

void StoryCharacter::Name(const std::string& value)
{
    const std::string name = StoryCharacterNameValidator::Validate(value);
    if (!story || name == CustomizedNameSaver()->Value())
        return;
    CustomizedNameSaver()->Value(name);
    Changed.Raise(this);
}

StoryCharacterNameValidator* StoryCharacterNameValidator::Instance()
{
    static DataAssetResourcesLoader<StoryCharacterNameValidator> loader{"story_char_name_validator"};
    return loader.Object();
}

std::string StoryCharacterNameValidator::Validate(std::string characterName)
{
    // For a name of spaces alone the search gives `npos`, and `erase` then empties it.
    if (Instance()->removePrefixSpaces)
        characterName.erase(0, characterName.find_first_not_of(' '));
    if (Instance()->removeNewlines)
        std::erase_if(characterName, [](char letter) { return letter == '\r' || letter == '\n'; });
    return characterName;
}

}
