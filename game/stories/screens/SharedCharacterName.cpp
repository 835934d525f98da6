#include "engine/ui/widgets/InputField.h"
#include "game/stories/StoryStorage.h"
#include "game/stories/screens/StoryAgent.h"

namespace game {

/// Gives him one name in all stories: what the player writes in the field, or what a story that is begun anew
/// finds in the others.
class SharedCharacterName : public Component
{
public:
    Ref<InputField> inputField;

    void Write(const std::string& name)
    {
        for (const Ref<Story>& story : StoryStorage::Stories())
            if (story)
                story->Character().Name(name);
    }

    void OnEnable() override
    {
        const std::string name = Find();
        Write(name);
        if (inputField)
            inputField->Text(name);
    }

private:
    /// Empty while he has only the one that he was born with.
    static std::string Find()
    {
        std::string name = TempGameData::CurrentStory()->Character().CustomizedNameSaver()->Value();
        for (const Ref<Story>& story : StoryStorage::Stories())
            if (story && name.empty())
                name = story->Character().CustomizedNameSaver()->Value();
        return name;
    }

    DESCRIBE(SharedCharacterName, Component, (inputField), (Write))
};

}
