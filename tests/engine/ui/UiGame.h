// A headless game with a user interface, played by script.
#pragma once
#include "engine/ui/events/EventSystem.h"
#include "engine/ui/events/NotificationEvents.h"
#include "tests/support/PlayInput.h"
#include "tests/support/TestGame.h"

// Puts the event system ahead of the test's own objects, so that scripted pointer and key steps
// reach them.
class UiGame : public TestGame
{
public:
    // Joined directly in front of the test's objects, so it must end with a line break and they
    // must be items of the same top-level list.
    static constexpr const char* events = R"(
- name: Events
  components: [EventSystem, InputModule]
)";

    explicit UiGame(const std::string& objects, engine::StartUp startUp = engine::StartUp::Headless())
        : TestGame(events + objects, std::move(startUp))
    {
        Frames(1);
    }

    /// Plays the steps of a script; frame 1 is the next one.
    void Play(const std::string& steps, int frames)
    {
        // Only the given number of frames runs here. Steps with higher numbers wait for later
        // calls of Frames, which lets a test look in between.
        PlayInput(steps);
        Frames(frames);
    }

    /// Writes down what an object hears, as in "Inner.click".
    void Listen(const std::string& object, const std::string& notifications)
    {
        auto& all = *Find(object)->GetOrAdd<engine::NotificationEvents>();
        const std::map<std::string, engine::BoundEvent<>*> known{{"enter", &all.onPointerEnter},
            {"exit", &all.onPointerExit}, {"down", &all.onPointerDown}, {"up", &all.onPointerUp},
            {"click", &all.onPointerClick}, {"begin", &all.onBeginDrag}, {"drag", &all.onDrag},
            {"end", &all.onEndDrag}, {"scroll", &all.onScroll}, {"select", &all.onSelect},
            {"deselect", &all.onDeselect}, {"submit", &all.onSubmit}, {"cancel", &all.onCancel}};
        // Names are separated by spaces, as in "down up click". An unknown one makes at() throw.
        // The handlers hold this game's address, so it must stay where it is.
        std::istringstream words(notifications);
        for (std::string word; words >> word;)
            tokens.push_back(known.at(word)->Add([this, entry = object + "." + word] { Note(entry); }));
    }

    void Note(const std::string& entry) { heard += (heard.empty() ? "" : " ") + entry; }
    // Empties the record, so the next call gives only what was heard since.
    std::string Heard() { return std::exchange(heard, {}); }
    static std::string Selected()
    {
        engine::SceneObject* selected = engine::EventSystem::Current()->Selected();
        return selected ? selected->Name() : "";
    }

private:
    std::string heard;
    // Declared after heard, and therefore destroyed before the text that the handlers write to.
    std::vector<engine::EventToken> tokens;
};
