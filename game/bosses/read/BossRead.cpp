/*
 * Plays the fight as rounds of text: one routine spawns a round's groups, waits until their text
 * is measured, has the canvas stack them, shows them and waits until none is left unread. That
 * routine, the clearing between rounds and the language handler share liveGroups. A change of
 * language rewrites the unread groups, which hides them; the round's loop notices and lays out and
 * shows them again. Measuring has to come before layout, since the stacking goes by the measured
 * sizes.
 */
#include "engine/rendering/DebugLines.h"
#include "framework/languages/Localization.h"
#include "framework/wiring/commands/RoutineCommandBehavior.h"
#include "game/bosses/read/BossReadSettings.h"
#include "game/house/rooms/RoomStorage.h"

namespace game {

/// The page on the floor, from its origin toward +X and -Z: it stacks the paragraphs below it from the top.
class BossReadCanvas : public Component
{
public:
    Vec2 rectSize{30, 30};

    Vec3 WorldSize() const { return {rectSize.x, 0, rectSize.y}; }
    void UpdateLayout()
    {
        // Runs downward from 0, the top edge. With offsets of -1 and heights of 4 and 3, the first
        // group lands at z = -1 and the second at -1 - 4 - 1 = -6.
        float z = 0;
        for (const BossReadCharGroup* group : GetAllBelow<BossReadCharGroup>()) {
            const bool isRight = group->alignment == BossReadCharGroupAlignment::TopRight;
            // A group extends to the right of its origin, so to end at the right edge it starts
            // its own width before it: on a canvas 30 wide, a group of 12 starts at 18 plus its
            // offset.
            const float x = group->rectOffset.x + (isRight ? rectSize.x - group->RectSize().x : 0);
            z += group->rectOffset.y;
            group->transform->LocalPositionAndRotation({x, 0, z}, Quat::Identity);
            z -= group->RectSize().y;
        }
    }
    void OnDrawGuides(bool isPicked) override
    {
        const DebugLines::In own(transform->ToWorld());
        if (isPicked)
            DebugLines::Box(Bounds::FromSize({rectSize.x / 2, 0, -rectSize.y / 2}, WorldSize()));
    }

    DESCRIBE(BossReadCanvas, Component, (rectSize), (UpdateLayout, WorldSize))
};

/// The dream in which texts lie on the floor, round after round, and he rubs out every letter.
class BossRead : public Boss
{
public:
    Ref<BossReadCanvas> readCanvas;
    Ref<RoutineCommandBehavior> roundIntervalCommand, afterDestroyPrevGroupsCommand;

    BossReadSettings* ReadSettings() const { return SettingsAs<BossReadSettings>(); }
    Transform* CharGroupParent() const { return readCanvas ? readCanvas->transform : transform; }

    float GetProgress() const override
    {
        // Having no rounds counts as finished, which also keeps the division from a zero.
        return RoundsCount() == 0
            ? 1
            : Clamp01(static_cast<float>(completedRoundsCount) / static_cast<float>(RoundsCount()));
    }
    std::string FormatDescription(const std::string& descriptionFormat) override { return descriptionFormat; }

protected:
    void OnSetupCompleted() override
    {
        languageChanges = Localization::LanguageChanged.Add([this](auto...) { WriteAnew(); });
        RestartRoutine("Read", Read());
    }
    void OnHasCompleted() override
    {
        languageChanges = {};
        StopRoutine("Read");
    }

private:
    int RoundsCount() const { return ReadSettings() ? static_cast<int>(ReadSettings()->Rounds().size()) : 0; }

    Routine Read()
    {
        co_await While([] { return !RoomStorage::Instance() || RoomStorage::Instance()->IsChangingRoom(); });
        liveGroups.clear();
        while (completedRoundsCount < RoundsCount()) {
            co_await PlayRound(ReadSettings()->Rounds()[completedRoundsCount]);
            // Counted before it is compared, so the command runs between rounds and not after the
            // last one: twice for three rounds.
            if (++completedRoundsCount < RoundsCount())
                co_await Perform(roundIntervalCommand);
        }
    }

    Routine PlayRound(BossReadSettings::Round round)
    {
        if (round.destroyPrevGroups && !liveGroups.empty())
            co_await DestroyGroups();
        std::ranges::copy(round.Spawn(CharGroupParent(), *ReadSettings()), std::back_inserter(liveGroups));
        while (Any(IsUnread)) {
            co_await While([this] { return Any(IsUpdating); });
            ShowGroups();
            co_await NextFrame();
            // Ends when nothing is left unread, or when a new text has hidden a group. In the
            // second case the outer loop goes round again and first waits for the measuring.
            co_await While([this] { return Any(IsUnread) && !Any(IsHidden); });
        }
    }

    Routine DestroyGroups()
    {
        for (BossReadCharGroup* group : liveGroups)
            if (group)
                group->Destruct();
        // Destruct only schedules the end, and Any passes over groups that are gone, so a test
        // that is true for whatever still exists waits for the last one to vanish.
        co_await While([this] { return Any([](const BossReadCharGroup&) { return true; }); });
        liveGroups.clear();
        co_await Perform(afterDestroyPrevGroupsCommand);
    }

    void ShowGroups()
    {
        if (readCanvas)
            readCanvas->UpdateLayout();
        // Show plays a group's entrance from the start, so those already on view from an earlier
        // round are passed over.
        for (BossReadCharGroup* group : liveGroups)
            if (group && IsHidden(*group))
                group->Show();
    }

    /// In the language that the player has just chosen, but for what he has read.
    void WriteAnew()
    {
        for (BossReadCharGroup* group : liveGroups)
            if (group && IsUnread(*group))
                group->ResetLastSetLocalizedText();
    }

    static bool IsUnread(const BossReadCharGroup& group) { return !group.HasCompleted(); }
    static bool IsUpdating(const BossReadCharGroup& group) { return group.IsUpdatingText(); }
    static bool IsHidden(const BossReadCharGroup& group) { return !group.IsShown(); }
    /// Of the groups that still exist.
    bool Any(bool (*isSo)(const BossReadCharGroup&)) const
    {
        return std::ranges::any_of(
            liveGroups, [isSo](const BossReadCharGroup* group) { return group && isSo(*group); });
    }

    int completedRoundsCount = 0;
    std::vector<Ref<BossReadCharGroup>> liveGroups;
    EventToken languageChanges;

    DESCRIBE(BossRead, Boss, (readCanvas, roundIntervalCommand, afterDestroyPrevGroupsCommand),
        (ReadSettings, CharGroupParent))
};

}
