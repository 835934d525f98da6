// Pictures that move by being swapped or mirrored.
#include "engine/ui/graphics/MeshEffect.h"
#include "framework/values/NumberSync.h"
#include "framework/values/Ranges.h"
#include "framework/values/SpriteDisplayer.h"
#include "framework/wiring/agents/Agent.h"
#include "game/common/effects/FrameSwapper.h"

namespace game {

/// Toolbox: Mirrors the graphic beside it.
class UiFlipEffect : public MeshEffect
{
public:
    bool flipX = true;
    bool flipY = false;

    bool FlipX() const { return flipX; }
    void FlipX(bool value) { Flip(flipX, value); }
    bool FlipY() const { return flipY; }
    void FlipY(bool value) { Flip(flipY, value); }

    void Change(std::vector<UiVertex>& vertices) override
    {
        if (vertices.empty() || !(flipX || flipY))
            return;
        // Inverted limits, so that the first vertex replaces both.
        Vec2 min{Unlimited, Unlimited}, max = -min;
        for (const UiVertex& vertex : vertices) {
            min = Min(min, Vec2{vertex.position.x, vertex.position.y});
            max = Max(max, Vec2{vertex.position.x, vertex.position.y});
        }
        for (UiVertex& vertex : vertices) {
            // Mirrored about the middle of the mesh itself, so its outline stays where it was:
            // between 10 and 30, an x of 12 becomes 28.
            if (flipX)
                vertex.position.x = min.x + max.x - vertex.position.x;
            if (flipY)
                vertex.position.y = min.y + max.y - vertex.position.y;
        }
    }

private:
    // The exchange returns the old flag, so the vertices are marked only for a real change, even
    // if the swapper sets the same flip each frame.
    void Flip(bool& flag, bool value)
    {
        if (std::exchange(flag, value) != value)
            MarkVertices();
    }

    DESCRIBE(UiFlipEffect, MeshEffect, (flipX, flipY), ((void(bool))FlipX, (void(bool))FlipY))
};

/// Toolbox: Plays sprites in a loop on the image or sprite renderer beside it, or flips one picture back and
/// forth.
class SpritesSwapper : public FrameSwapper
{
public:
    struct FlipSetting
    {
        bool flipX = false, flipY = false;

        DESCRIBE(FlipSetting, void, (flipX, flipY))
    };
    bool useFlipEffect = false;
    std::vector<Ref<Sprite>> sprites;
    std::vector<FlipSetting> flipSettings;
    bool randomStartOffset = false;
    bool useGlobalTime = true; ///< It runs on while the game is paused.

    // The flag decides which list counts; the other one is ignored.
    int VariationCount() const
    {
        return static_cast<int>(useFlipEffect ? flipSettings.size() : sprites.size());
    }
    // Adds the effect if it is missing, so even asking for it can change the object.
    UiFlipEffect& FlipEffect() const { return *object->GetOrAdd<UiFlipEffect>(); }
    // Made on first use and then kept.
    SpriteDisplayer& Displayer() { return displayer ? *displayer : displayer.emplace(object, false); }
    void DisplayVariationAt(int index)
    {
        // An index outside the active list leaves the picture as it is, which also covers an empty
        // list.
        if (index < 0 || index >= VariationCount())
            return;
        if (useFlipEffect) {
            FlipEffect().FlipX(flipSettings[index].flipX);
            FlipEffect().FlipY(flipSettings[index].flipY);
        } else {
            Displayer().Sprite(sprites[index]);
        }
    }

    /// Begins with the picture that is there.
    void OnAuthored() override
    {
        // Sprites chosen earlier are kept; only an empty list takes the picture, and only if there
        // is one.
        if (Sprite* shown = sprites.empty() ? SpriteDisplayer(object, false).Sprite() : nullptr)
            sprites = {shown};
    }
    /// What it doesn't show needs no place in files.
    void OnBeforeSerialize()
    {
        // This empties the live list as well, so after a save the other mode has nothing to show
        // until it is filled again.
        if (useFlipEffect)
            sprites.clear();
        else
            flipSettings.clear();
    }
    void OnEnable() override
    {
        // Drawn anew at each enabling, from the count of the mode in use.
        if (randomStartOffset)
            startOffset = Random::Range(0, VariationCount());
    }
    void OnFrame() override
    {
        // Without variations or with an interval of 0 there is no frame to work out, and the time
        // stands still too.
        if (VariationCount() == 0 || ScaledInterval() == 0)
            return;
        timeElapsed += useGlobalTime ? Time::UnscaledDelta() : Time::Delta();
        DisplayVariationAt(IndexAt(timeElapsed, VariationCount()));
    }
    void OnDisable() override
    {
        timeElapsed = 0;
        // Back to the first variation. In flip mode this is skipped when no effect exists, because
        // FlipEffect() would add one to an object that is being switched off.
        if (!useFlipEffect || Get<UiFlipEffect>())
            DisplayVariationAt(0);
    }

private:
    float timeElapsed = 0;
    std::optional<SpriteDisplayer> displayer;

    DESCRIBE(SpritesSwapper, FrameSwapper,
        (useFlipEffect, sprites, flipSettings, randomStartOffset, useGlobalTime),
        (DisplayVariationAt, VariationCount))
};

/// Toolbox: Which of its sprites a swapper shows; -1 for another one.
class SpritesSwapperNumberSync : public AgentNumberSyncBase<SpritesSwapper>
{
public:
    enum class NumberType
    {
        CurrentSpriteIndex = 0
    };
    NumberType numberType = NumberType::CurrentSpriteIndex;

    using NumberBehaviourSyncBase::MaxValueAsFloat, NumberBehaviourSyncBase::MinValueAsFloat;
    float MaxValueAsFloat() const override { return actor ? static_cast<float>(actor->sprites.size()) : 1; }

protected:
    float SyncValue() const override
    {
        if (!actor)
            return 0;
        // The first match counts: if a sprite is listed at 0 and again at 2, the result is 0 for
        // both.
        const auto shown = std::ranges::find(actor->sprites, actor->Displayer().Sprite(), &Ref<Sprite>::Get);
        return shown == actor->sprites.end() ? -1 : static_cast<float>(shown - actor->sprites.begin());
    }

    DESCRIBE(SpritesSwapperNumberSync, AgentNumberSyncBase<SpritesSwapper>, (numberType))
};
DESCRIBE_ENUM(SpritesSwapperNumberSync::NumberType, CurrentSpriteIndex)

/// Toolbox: Gives the swapper beside it the first set of sprites that was drawn for the width of its
/// rectangle.
class ChangeSpritesByWidth : public Component
{
public:
    struct SpritesSet
    {
        ClampRangeFloat widthRange{{0, 100}};
        std::vector<Ref<Sprite>> sprites;

        DESCRIBE(SpritesSet, void, (widthRange, sprites))
    };
    // Order matters: with ranges 0 to 100 and 50 to 200, a width of 80 takes the first.
    std::vector<SpritesSet> spritesSets;

    void OnFrame() override
    {
        const RectTransform* rect = transform->As<RectTransform>();
        SpritesSwapper* swapper = Get<SpritesSwapper>();
        if (!rect || !swapper)
            return;
        const auto fits = [rect](
                              const SpritesSet& set) { return set.widthRange.Contains(rect->SizeDelta().x); };
        // Runs each frame, so while a set fits, sprites given to the swapper elsewhere are
        // replaced. If none fits, it keeps those it has.
        if (const auto set = std::ranges::find_if(spritesSets, fits); set != spritesSets.end())
            swapper->sprites = set->sprites;
    }

    DESCRIBE(ChangeSpritesByWidth, Component, (spritesSets))
};

}
