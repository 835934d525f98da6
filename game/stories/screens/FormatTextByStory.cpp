#include "framework/languages/TextDisplayer.h"
#include "framework/wiring/GetOrAdd.h"
#include "game/stories/StoryTextFormatter.h"
#include "game/stories/screens/StoryAgent.h"

namespace game {

/// Fills in the story's markup in whatever the text displayer beside it is given.
class FormatTextByStory : public Component, public IAgent<Story>
{
public:
    bool autoAddEnergyDecoKeywords = false; ///< To texts without any markup.
    Ref<Story> actor;

    Ref<Story> Actor() const { return actor ? actor : Ref(TempGameData::CurrentStory()); }
    Ref<Story> Actor(Of<Story>) const override { return Actor(); }
    /// Formats anew also for the same story, whose numbers may be others by now.
    void Actor(Ref<Story> value) override
    {
        actor = value;
        if (!EnabledAndActive())
            return;
        Reformat();
        FollowCharacter();
    }

    void OnCreate() override
    {
        GetOrAdd<GenericTextDisplayer>(display, *this)
            .TextChanged.Add(this, &FormatTextByStory::HandleTextChanged);
        if (!lastFormatedText.empty()) // A copy may have been given another text before it woke.
            HandleTextChanged(display);
    }
    void OnEnable() override
    {
        if (lastBaseText.empty())
            lastBaseText = display->Text();
        Reformat();
        FollowCharacter();
    }
    void OnDisable() override { nameChanges.reset(); }

private:
    void Reformat()
    {
        if (!display)
            return;
        Story* story = Actor();
        lastFormatedText = StoryTextFormatter::Format(lastBaseText, story, true);
        if (autoAddEnergyDecoKeywords && story->Points().Energy() != 0 && lastFormatedText == lastBaseText)
            lastFormatedText = StoryTextFormatter::Format(
                StoryTextFormatter::AutoAddEnergyDecoKeywords(lastBaseText), story, true);
        display->Text(lastFormatedText);
    }
    void HandleTextChanged(TextDisplayer*)
    {
        if (display->Text() == lastFormatedText)
            return;
        lastBaseText = display->Text();
        Reformat();
    }
    void FollowCharacter()
    {
        nameChanges = Actor()->Character().Changed.Add([this](StoryCharacter*) { Reformat(); });
    }

    Ref<TextDisplayer> display;
    // Copies take both along, as they take the formatted text.
    std::string lastBaseText, lastFormatedText;
    EventToken nameChanges;

    DESCRIBE(FormatTextByStory, Component, (autoAddEnergyDecoKeywords, actor, lastBaseText, lastFormatedText),
        ((void(Ref<Story>))Actor))
};

}
