// What scenes can show of a prop: its numbers, its texts and its colour.
#include "framework/languages/Localization.h"
#include "framework/values/NumberSync.h"
#include "framework/wiring/Events.h"
#include "framework/wiring/objects/ObjectRenderPartsInfo.h"
#include "game/entities/GameEntityPlayerInteractions.h"
#include "game/hashtags/looks/LightHashtagFunc.h"

namespace game {

/// Toolbox: 1 while a prop is held, or while it is new; else 0.
class GameEntityNumberSync : public AgentNumberSyncBase<GameEntity>
{
public:
    enum class NumberType
    {
        HasPicked = 0,
        IsNewlySpawned = 10
    };

    NumberType numberType = NumberType::HasPicked;

    // Overwrites an actor that was set before.
    void OnAuthored() override { actor = GetAbove<GameEntity>(); }

private:
    float SyncValue() const override
    {
        // The two types treat a missing prop differently: it counts as new, giving 1, but not as
        // held, giving 0.
        if (numberType == NumberType::IsNewlySpawned)
            return !actor || actor->IsNewlySpawned();
        return actor && actor->PlayerInteractions().HasPicked();
    }

    DESCRIBE(GameEntityNumberSync, AgentNumberSyncBase<GameEntity>, (numberType))
};
DESCRIBE_ENUM(GameEntityNumberSync::NumberType, HasPicked, IsNewlySpawned)

/// Toolbox: Half the diagonal of the box around a prop.
class GameEntityBoundsNumberSync : public AgentNumberSyncBase<GameEntity>
{
public:
    enum class NumberType
    {
        Radius = 0
    };
    enum class SyncMode
    {
        EveryFrame = 0,
        TimeInterval = 1,
        ViaScripting = 2
    };

    NumberType numberType = NumberType::Radius;
    SyncMode syncMode = SyncMode::EveryFrame;
    float syncInterval = 1; ///< Counted from whenever it was last read.

    // A radius has no upper end to measure it against.
    float MaxValueAsFloat() const override { return Unlimited; }

    // ViaScripting reads nothing here; in that mode a change of actor still does.
    void OnFrame() override
    {
        if (syncMode == SyncMode::EveryFrame ||
            (syncMode == SyncMode::TimeInterval && Time::Now() - lastSyncTime >= syncInterval))
            ReadSource();
    }

private:
    float SyncValue() const override
    {
        // Set on each read, whatever caused it, so the interval starts over. With an interval of
        // 1, a read at 5.2 after a change of actor puts the next one at 6.2 or later.
        lastSyncTime = Time::Now();
        // The extents are half the box's sides: a box of 2 by 4 by 4 has extents (1, 2, 2) and
        // gives 3.
        return actor ? actor->GetCachedBoundsSafely().extents.Length() : 0;
    }
    void OnActorChanged(Ref<GameEntity> previous) override
    {
        AgentBehaviour::OnActorChanged(previous);
        ReadSource();
    }

    // Mutable because SyncValue is const. Starting far in the past makes the first frame read at
    // once: at time 0 with an interval of 1, 100 seconds seem to have gone by.
    mutable float lastSyncTime = -100;

    DESCRIBE(
        GameEntityBoundsNumberSync, AgentNumberSyncBase<GameEntity>, (numberType, syncMode, syncInterval))
};
DESCRIBE_ENUM(GameEntityBoundsNumberSync::NumberType, Radius)
DESCRIBE_ENUM(GameEntityBoundsNumberSync::SyncMode, EveryFrame, TimeInterval, ViaScripting)

/// Tells a prop's title and the parts that it has played, in the player's language.
class GameEntityInfoSync : public AgentBehaviour<GameEntity>
{
public:
    StringEvent title, description;

    void SyncInfo()
    {
        // Without a prop both texts are raised empty, which clears what the last one left on show.
        title.Raise(actor ? actor->Title() : "");
        description.Raise(actor ? actor->Description() : "");
    }

    void OnEnable() override
    {
        Localization::LanguageChanged.Add(this, &GameEntityInfoSync::OnLanguageChanged);
        // A prop that isn't initialised yet is passed over here; OnStart syncs without this test.
        // When enabled again later, this is the call that catches up on a language changed in
        // between.
        if (actor && actor->HasInitialized())
            SyncInfo();
    }
    void OnStart() override { SyncInfo(); }
    void OnDisable() override
    {
        Localization::LanguageChanged.Remove(this, &GameEntityInfoSync::OnLanguageChanged);
    }

private:
    // Syncs even while disabled, unlike a change of language, which is heard just between OnEnable
    // and OnDisable.
    void OnActorChanged(Ref<GameEntity> previous) override
    {
        AgentBehaviour::OnActorChanged(previous);
        SyncInfo();
    }
    // Neither language is needed, as SyncInfo asks the prop for its texts again.
    void OnLanguageChanged(LocalizationLanguageTypes, LocalizationLanguageTypes) { SyncInfo(); }

    DESCRIBE(GameEntityInfoSync, AgentBehaviour<GameEntity>, (title, description), (SyncInfo))
};

/// Toolbox: Tells the overall colour of a prop's main part.
class GameEntityColorSync : public AgentBehaviour<GameEntity>
{
public:
    enum class ColorType
    {
        MainTotalColor = 0
    };

    ColorType colorType = ColorType::MainTotalColor;
    bool ignoreNullActor = true; ///< Otherwise no prop is white.
    ColorEvent onColorChanged;

    void SyncColor()
    {
        // Nothing is raised, so listeners keep the colour of the previous prop.
        if (!actor && ignoreNullActor)
            return;
        // Part 0 stands for the whole prop. A missing part or material ends in white, the same as
        // no prop does when ignoreNullActor is off.
        const auto part = actor ? actor->RenderPartsInfo()->GetPartAt(0) : nullptr;
        Material* material = part ? part->SharedMaterial() : nullptr;
        onColorChanged.Raise(
            material ? LightHashtagFunc::CalculateTotalColorOfMaterial(material) : Color::White);
    }

    void OnEnable() override { SyncColor(); }

private:
    // The colour is read on enabling, on a change of actor and when SyncColor is called. A prop
    // that is recoloured in between needs that call.
    void OnActorChanged(Ref<GameEntity> previous) override
    {
        AgentBehaviour::OnActorChanged(previous);
        SyncColor();
    }

    DESCRIBE(GameEntityColorSync, AgentBehaviour<GameEntity>, (colorType, ignoreNullActor, onColorChanged),
        (SyncColor))
};
DESCRIBE_ENUM(GameEntityColorSync::ColorType, MainTotalColor)

}
