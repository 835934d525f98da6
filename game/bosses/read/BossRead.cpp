#include "engine/rendering/DebugLines.h"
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
        float z = 0;
        for (const BossReadCharGroup* group : GetAllBelow<BossReadCharGroup>()) {
            const bool isRight = group->alignment == BossReadCharGroupAlignment::TopRight;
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

    DESCRIBE(BossReadCanvas, Component, (rectSize), (UpdateLayout))
};

/// The dream in which texts lie on the floor, round after round, and he rubs out every letter.
class BossRead : public Boss
{
public:
    Ref<BossReadCanvas> readCanvas;
    Ref<RoutineCommandBehavior> roundIntervalCommand, afterDestroyPrevGroupsCommand;

    BossReadSettings* ReadSettings() const { return SettingsAs<BossReadSettings>(); }
    Transform* CharGroupParent() const { return readCanvas ? readCanvas->transform : transform; }

    float GetProgress() override
    {
        return RoundsCount() == 0
            ? 1
            : Clamp01(static_cast<float>(completedRoundsCount) / static_cast<float>(RoundsCount()));
    }
    std::string FormatDescription(const std::string& descriptionFormat) override { return descriptionFormat; }

protected:
    void OnSetupCompleted() override { RestartRoutine("Read", Read()); }
    void OnHasCompleted() override { StopRoutine("Read"); }

private:
    using Groups = std::vector<Ref<BossReadCharGroup>>;

    int RoundsCount() const { return ReadSettings() ? static_cast<int>(ReadSettings()->Rounds().size()) : 0; }

    Routine Read()
    {
        co_await While([] { return !RoomStorage::Instance() || RoomStorage::Instance()->IsChangingRoom(); });
        liveGroups.clear();
        while (completedRoundsCount < RoundsCount()) {
            co_await PlayRound(ReadSettings()->Rounds()[completedRoundsCount]);
            if (++completedRoundsCount < RoundsCount())
                co_await Perform(roundIntervalCommand);
        }
    }

    Routine PlayRound(BossReadSettings::Round round)
    {
        if (round.destroyPrevGroups && !liveGroups.empty())
            co_await DestroyGroups();
        const Groups groups = round.Spawn(CharGroupParent(), *ReadSettings());
        liveGroups.insert(liveGroups.end(), groups.begin(), groups.end());
        co_await WhileAny(groups, [](const BossReadCharGroup& group) { return group.IsUpdatingText(); });
        if (readCanvas)
            readCanvas->UpdateLayout();
        for (BossReadCharGroup* group : groups)
            if (group)
                group->Show();
        if (!liveGroups.empty())
            co_await NextFrame();
        co_await WhileAny(liveGroups, [](const BossReadCharGroup& group) { return !group.HasCompleted(); });
    }

    Routine DestroyGroups()
    {
        for (BossReadCharGroup* group : liveGroups)
            if (group)
                group->Destruct();
        co_await WhileAny(std::exchange(liveGroups, {}), [](const BossReadCharGroup&) { return true; });
        co_await Perform(afterDestroyPrevGroupsCommand);
    }

    /// Of those that still exist.
    static Routine WhileAny(Groups groups, bool (*isSo)(const BossReadCharGroup&))
    {
        const auto holds = [isSo](const BossReadCharGroup* group) { return group && isSo(*group); };
        co_await While([&] { return std::ranges::any_of(groups, holds); });
    }

    int completedRoundsCount = 0;
    Groups liveGroups;

    DESCRIBE(BossRead, Boss, (readCanvas, roundIntervalCommand, afterDestroyPrevGroupsCommand))
};

}
