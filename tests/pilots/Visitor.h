/*
 * Goes through the game's screens as the user of one device: the gear given at construction
 * decides how the game starts, and whether buttons are pointed at or reached by moving the
 * selection. Choose waits for a widget, selects it if he can't point, and hands over to Use, which
 * works it and listens for a sound. Both find their widget through Widget, which returns only what
 * can be hit at that moment.
 */
#pragma once
#include "engine/audio/Audio.h"
#include "engine/rendering/Rendering.h"
#include "engine/system/Screen.h"
#include "engine/ui/canvas/Canvas.h"
#include "engine/ui/events/EventSystem.h"
#include "engine/ui/graphics/UiImage.h"
#include "engine/ui/widgets/Button.h"
#include "tests/pilots/StoryPilot.h"

namespace game {

enum class Gear
{
    Pad,
    Keys,
    Mouse,
    Fingers
};
DESCRIBE_ENUM(Gear, Pad, Keys, Mouse, Fingers)

/// Somebody who goes through the screens with one kind of device. With SCREEN_PICTURES set to a folder he
/// leaves a picture of each there, as large as SCREEN_SIZE says.
class Visitor : public StoryPilot
{
public:
    explicit Visitor(Gear gear, const std::string& scene = "Home", StartUp start = Seeded())
        : StoryPilot(scene, StartWith(gear, std::move(start))), gear(gear)
    {
        if (std::getenv("SCREEN_PICTURES"))
            Rendering::Begin(Rendering::Mode::Offscreen);
        Rendering::isScreenWatched = false;
    }
    ~Visitor()
    {
        // Called whether or not the constructor has begun rendering. The flag is shared by the
        // whole process, so it is set back for whoever comes next.
        Rendering::End();
        Rendering::isScreenWatched = true;
    }

    // Static, as the constructor calls it for the base, before the member gear has its value.
    static StartUp StartWith(Gear gear, StartUp start = Seeded())
    {
        if (gear == Gear::Fingers) {
            start.device->kind = DeviceKind::Handheld;
            start.device->platform = Platform::Android;
            start.screen->width = 2340;
        }
        // Comes last, so it overrides the width for fingers: 1280x720 sets both sides, 1280 alone
        // only the width.
        if (const char* size = std::getenv("SCREEN_SIZE"))
            std::sscanf(size, "%dx%d", &start.screen->width, &start.screen->height);
        return start;
    }

    const Gear gear;
    bool CanPoint() const { return gear == Gear::Mouse || gear == Gear::Fingers; }

    /// Whether a finger would hit it, and to some effect.
    static bool IsOffered(const Selectable& widget)
    {
        // Asks what lies on top at the middle of the widget. If a panel covers that point the
        // panel is hit, and the widget doesn't count as offered.
        const SceneObject* hit = widget.IsInteractable() ? EventSystem::At(Middle(*widget.object)) : nullptr;
        return hit && hit->IsBelow(widget.object);
    }
    static SceneObject* Widget(std::string_view name)
    {
        // Several widgets may have the same name; the first one that is offered is taken.
        for (Selectable* widget : Scenes::FindAll<Selectable>())
            if (widget->Name() == name && IsOffered(*widget))
                return widget->object;
        return nullptr;
    }
    static Condition Sees(std::string name)
    {
        // Holds a copy of the name, since the condition is asked again long after the call.
        return [name] { return Widget(name); };
    }
    static Vec2 Middle(const SceneObject& object)
    {
        return ScreenRectOf(*object.Get<RectTransform>()).Center();
    }
    static std::string Selected()
    {
        const SceneObject* selected = EventSystem::Current()->Selected();
        return selected && selected->ActiveInHierarchy() ? selected->Name() : "";
    }

    void Type(std::string_view key)
    {
        // Doubled braces come out as single ones, while {0} is replaced by the key.
        Play(Strings::Format(
            "- {{frame: 1, key: {0}, state: down}}\n- {{frame: 5, key: {0}, state: up}}", key));
        Wait(0.35f);
    }
    void Press(PadButton button, std::string_view key) { gear == Gear::Pad ? Tap(button) : Type(key); }
    void Touch(Vec2 at)
    {
        // A mouse has to be moved there before its button goes down, while a finger brings its
        // position along as it lands.
        Play(Strings::Format(gear == Gear::Mouse ? "- {{frame: 1, move: [{0}, {1}]}}\n- {{frame: 6, mouse: "
                                                   "0, state: down}}\n- {{frame: 10, mouse: 0, state: up}}"
                                                 : "- {{frame: 1, touch: 0, phase: Began, pos: [{0}, "
                                                   "{1}]}}\n- {{frame: 5, touch: 0, phase: Ended}}",
            at.x, at.y));
        Wait(0.4f);
    }
    /// Brings the selection to a button of a list.
    bool Select(std::string_view name)
    {
        // At most eight steps down, then four to the right, for a button that isn't in the column.
        // The limit also ends the search for a name that can't be selected.
        for (int i = 0; i < 12 && Selected() != name; ++i)
            i < 8 ? Press(PadButton::Down, "Down") : Press(PadButton::Right, "Right");
        return Selected() == name;
    }

    /// Points at a button, or presses what works it. Either way it must be heard.
    [[nodiscard]] testing::AssertionResult Use(
        const std::string& name, PadButton button = PadButton::South, std::string_view key = "Return")
    {
        if (!Until(Sees(name), 30))
            return testing::AssertionFailure() << name << " never comes";
        Wait(0.5f);
        // Only sounds that come after this count, so an earlier one can't pass for the answer.
        const size_t before = Audio::History().size();
        CanPoint() ? Touch(Middle(*Widget(name))) : Press(button, key);
        // A slap will do, or a clip that is found under sounds/ui, but not the one called select.
        for (size_t i = before; i < Audio::History().size(); ++i)
            if (const std::string& sound = Audio::History()[i].clip->Name(); sound == "slap" ||
                (sound != "select" && Assets::Find("sounds/ui/" + sound, TypeOf<AudioClip>())))
                return testing::AssertionSuccess();
        // A missing sound marks the test as failed, yet success is returned so that the visit goes
        // on.
        ADD_FAILURE() << name << " makes no sound";
        return testing::AssertionSuccess();
    }
    [[nodiscard]] testing::AssertionResult Choose(const std::string& name)
    {
        if (!Until(Sees(name), 30) || !(CanPoint() || Select(name)))
            return testing::AssertionFailure() << name << " can't be reached; selected is " << Selected();
        return Use(name);
    }

    void TakePicture(std::string_view name)
    {
        const char* folder = std::getenv("SCREEN_PICTURES");
        if (!folder)
            return;
        Rendering::isScreenWatched = true;
        Step();
        // The counter goes up with each picture, so the files sort in the order they were taken,
        // and two of the same name don't overwrite each other.
        Screen::Capture(Strings::Format("{0}/{1}-{2:00}-{3}.png", folder, gear, ++pictures, name));
        Rendering::isScreenWatched = false;
    }

private:
    int pictures = 0;
};

}
