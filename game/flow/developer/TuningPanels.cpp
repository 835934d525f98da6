// Aids for tuning lamps and rumbles in the running game, also with a gamepad.
#include "engine/core/Constraint.h"
#include "engine/rendering/Light.h"
#include "engine/ui/events/EventSystem.h"
#include "engine/ui/widgets/Selectable.h"
#include "framework/debug/EasyDebugGui.h"
#include "framework/input/ShakeClips.h"
#include "framework/languages/TextDisplayer.h"
#include "framework/ui/menus/KeepChildSelectablesSelected.h"
#include "framework/values/StoredNumbers.h"
#include "game/entities/GameEntity.h"
#include "game/entities/identity/GameEntityStorage.h"
#include "game/missions/objectives/GameEntityFinder.h"

namespace game {

/// A panel for the light of the first prop that has one.
class EasyDebugGameEntityLight : public EasyDebugGui
{
public:
    GameEntityFinder lightEntityFinder;

    // Searches only while no light is held: the first active entity that the finder accepts and
    // that has a light below it wins, and the assignment in the condition keeps that light for
    // later calls. The result is null when there is none, so callers have to allow for it.
    Light* EntityLight()
    {
        if (!entityLight)
            for (GameEntity* entity : GameEntityStorage::ActiveAll())
                if (entity && lightEntityFinder.IsGameEntityValid(entity) &&
                    (entityLight = entity->GetBelow<Light>()))
                    break;
        return entityLight;
    }
    void VerticalMoveBy(float height)
    {
        // Moves the entity that owns the light, so the prop goes along with its lamp.
        if (GameEntity* owner = GameEntity::GetFrom(EntityLight()))
            owner->transform->Position(owner->transform->Position() + Vec3::Up * height);
    }
    void ChangeRangeBy(float amount)
    {
        if (Light* light = EntityLight())
            light->Range(light->Range() + amount);
    }
    void ChangeInensityBy(float amount)
    {
        if (Light* light = EntityLight())
            light->Intensity(light->Intensity() + amount);
    }
    void SwitchShadow()
    {
        if (Light* light = EntityLight())
            light->Shadows(NextOfThree(light->Shadows()));
    }
    void SwitchLightType()
    {
        Light* light = EntityLight();
        if (!light)
            return;
        // The kind changes first, because the angles and the constraint below go by the new one.
        light->Kind(NextOfThree(light->Kind()));
        // The cone matters to a spot only. These angles are set at each switch to it, so angles
        // tuned earlier do not last through a round of kinds.
        if (light->Kind() == LightKind::Spot) {
            light->OuterAngle(120);
            light->InnerAngle(90);
        }
        if (ParentConstraint* constraint = light->Get<ParentConstraint>()) {
            // An enabled constraint drives the light's transform, so it stays on for a point light
            // only. It is switched off before the light is turned, or it could overwrite the new
            // angles.
            constraint->Enabled(light->Kind() == LightKind::Point);
            if (!constraint->Enabled())
                light->transform->Eulers({90, 0, 0});
        }
    }

private:
    template<class Enum>
    static Enum NextOfThree(Enum value)
    {
        // Goes 0, 1, 2 and back to 0. This suits enums whose values are just these three; a value
        // of 3 would never be reached.
        return static_cast<Enum>((static_cast<int>(value) + 1) % 3);
    }

    void DrawDebugGUI() override
    {
        Light* light = EntityLight();
        if (!light)
            return;
        // StepRow draws its row and tells which button was clicked, so a click on plus moves by
        // 0.5, one on minus by -0.5, and a pass without a click adds 0.
        VerticalMoveBy(0.5f * StepRow("Y", "Y = {0:f2}", light->transform->Position().y));
        ChangeRangeBy(0.5f * StepRow("Range", "Range {0:f2}", light->Range()));
        ChangeInensityBy(0.25f * StepRow("Intensity", "Intensity {0:f2}", light->Intensity()));
        if (SwitchRow("Type", ToText(light->Kind())))
            SwitchLightType();
        if (SwitchRow("Shadows", ToText(light->Shadows())))
            SwitchShadow();
        if (SwitchRow("RenderMode", ToText(light->Mode())))
            light->Mode(NextOfThree(light->Mode()));
    }
    /// 1 for more, -1 for less, else 0.
    float StepRow(const std::string& name, std::string_view format, float value)
    {
        LabelFormat(format, value);
        // Both buttons are called before the results are compared, so that each is drawn in every
        // pass. The row's name keeps their labels apart from those of other rows.
        const bool more = Button(name + "+"), less = Button(name + "-");
        NewLine();
        return static_cast<float>(more - less);
    }
    bool SwitchRow(std::string_view name, const std::string& value)
    {
        LabelFormat("{0} = {1}", name, value);
        // Kept in a variable so that the row is still ended before the caller acts on the click.
        const bool isClicked = Button("Switch");
        NewLine();
        return isClicked;
    }

    Ref<Light> entityLight;

    DESCRIBE(EasyDebugGameEntityLight, EasyDebugGui, (lightEntityFinder),
        (VerticalMoveBy, ChangeRangeBy, ChangeInensityBy, SwitchShadow, SwitchLightType))
};

using GamepadShakeClipEvent = BoundEvent<GamepadShakeClip*>;

/// Toolbox: Lets two numbers set the length and strength of one rumble after the other.
class GamepadShakeClipsAdjuster : public Component
{
public:
    std::vector<Ref<GamepadShakeClip>> gamepadShakeClips;
    Ref<TextDisplayer> clipNameDisplayer;
    std::string clipNameRemoveText = "vibration", clipNameReplaceWithSpaceText = "_";
    Ref<FloatBehaviour> length, intensity;
    GamepadShakeClipEvent onActiveClipChanged;

    GamepadShakeClip* ActiveClip() const { return activeClip; }
    void ActiveClip(GamepadShakeClip* clip)
    {
        // Choosing the same clip again neither resets the numbers nor raises the event.
        if (clip == activeClip)
            return;
        activeClip = clip;
        // The numbers must take the new clip's values together with the switch: OnFrame writes
        // them into the active clip, and would otherwise give it the length and strength of the
        // one before.
        if (clip) {
            FloatBehaviour::Set(length, clip->Length());
            FloatBehaviour::Set(intensity, clip->defaultVibration.intensity.motorIntensity);
        }
        // The removal comes before the spaces: with the default texts, "doorvibration_slow" is
        // shown as "door slow".
        if (clipNameDisplayer)
            clipNameDisplayer->Text(clip ? Replaced(Replaced(clip->Name(), clipNameRemoveText, ""),
                                               clipNameReplaceWithSpaceText, " ")
                                         : "None");
        onActiveClipChanged.Raise(clip);
    }
    /// Or -1.
    int ActiveClipIndex() const
    {
        const auto found =
            std::ranges::find(gamepadShakeClips, activeClip.Get(), &Ref<GamepadShakeClip>::Get);
        return found == gamepadShakeClips.end() ? -1 : static_cast<int>(found - gamepadShakeClips.begin());
    }
    // Without an active clip the index is -1, so this begins with the first clip.
    void SelectNext() { SelectByIndex(ActiveClipIndex() + 1); }
    void SelectPrev() { SelectByIndex(ActiveClipIndex() - 1); }
    void SelectByIndex(int index)
    {
        // Wraps round at both ends: with 5 clips, index 5 gives 0 and -1 gives 4. The count is
        // added because % keeps the minus sign of a negative index. An empty list changes nothing,
        // and never gets as far as dividing by 0.
        if (const int count = static_cast<int>(gamepadShakeClips.size()))
            ActiveClip(gamepadShakeClips[(index % count + count) % count]);
    }

    void OnStart() override
    {
        // Empty entries go first, so that no index can select one.
        std::erase(gamepadShakeClips, nullptr);
        SelectByIndex(0);
    }
    void OnFrame() override
    {
        // The numbers are the source while a clip is active; a number that is not set leaves its
        // side of the clip untouched.
        if (activeClip && length)
            activeClip->Length(length->Value());
        if (activeClip && intensity)
            activeClip->defaultVibration.intensity.motorIntensity = intensity->Value();
    }

private:
    static std::string Replaced(const std::string& text, const std::string& old, std::string_view by)
    {
        // An empty text switches the replacement off, instead of being searched for.
        return old.empty() ? text : Strings::Replace(text, old, by);
    }

    Ref<GamepadShakeClip> activeClip;

    DESCRIBE(GamepadShakeClipsAdjuster, Component,
        (gamepadShakeClips, clipNameDisplayer, clipNameRemoveText, clipNameReplaceWithSpaceText, length,
            intensity, onActiveClipChanged),
        ((void(GamepadShakeClip*))ActiveClip, SelectNext, SelectPrev, SelectByIndex, ActiveClipIndex))
};

/// Toolbox: While it is enabled a gamepad moves over the developers' buttons; afterwards the selection is as
/// before.
class GmToolsJoystickController : public Component
{
public:
    Ref<KeepChildSelectablesSelected> keepSelected;
    std::string gmToolTag = "GmTool";

    void SwitchEnabled() { Enabled(!Enabled()); }
    void FindGmSelectables()
    {
        // Built anew at each call; the count below keeps a control that lies under two tagged
        // tools from being listed twice.
        gmSelectables.clear();
        for (const SceneObject* tool : Scenes::WithTag(gmToolTag))
            for (Selectable* control : tool->GetAllBelow<Selectable>(true))
                if (std::ranges::count(gmSelectables, control, &Ref<Selectable>::Get) == 0)
                    gmSelectables.push_back(control);
    }

    void OnEnable() override
    {
        // Noted before anything here moves the selection, because OnDisable gives it back.
        if (const EventSystem* events = EventSystem::Current())
            selectedSceneObjectOnEnable = events->Selected();
        FindGmSelectables();
        if (!keepSelected)
            return;
        // Roots from an earlier enabling are dropped, or the list would grow with each switch.
        keepSelected->ClearBonusRoots();
        for (Selectable* control : gmSelectables) {
            // Gives back the default navigation, which OnDisable sets to None.
            control->Navigation({});
            keepSelected->bonusRoots.push_back(control->transform);
        }
        keepSelected->defaultChildSelectable = gmSelectables.empty() ? nullptr : gmSelectables.front();
        // Enabled last, when its roots and its default are in place.
        keepSelected->Enabled(true);
    }
    void OnDisable() override
    {
        if (keepSelected) {
            keepSelected->ClearBonusRoots();
            keepSelected->Enabled(false);
        }
        // Controls can be destroyed while this is enabled; their entries go before the loop uses
        // them.
        std::erase(gmSelectables, nullptr);
        for (Selectable* control : gmSelectables)
            control->navigation.mode = NavigationMode::None;
        // Taken and forgotten in one step, so that a later round cannot bring back an old
        // selection.
        SceneObject* before = std::exchange(selectedSceneObjectOnEnable, nullptr);
        // An object that has gone or become inactive is not selected again; the selection is
        // emptied instead.
        if (EventSystem* events = EventSystem::Current())
            events->Selected(before && before->ActiveInHierarchy() ? before : nullptr);
    }

private:
    std::vector<Ref<Selectable>> gmSelectables;
    Ref<SceneObject> selectedSceneObjectOnEnable;

    DESCRIBE(
        GmToolsJoystickController, Component, (keepSelected, gmToolTag), (SwitchEnabled, FindGmSelectables))
};

}
