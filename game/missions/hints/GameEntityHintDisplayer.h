#pragma once
#include "engine/maths/Rect.h"
#include "framework/wiring/Events.h"
#include "game/Game.h"

namespace engine {
class RectTransform;
}
namespace framework {
class BoolBehaviour;
class TransitionManager;
}

namespace game {

class GameEntity;
class GameEntityWaypoint;

/// A label that floats over a prop, and gives way to more important or nearer ones that overlap it. Its
/// object is tagged "Hint".
class GameEntityHintDisplayer : public Component
{
public:
    enum class VisibilityType
    {
        Auto = -1,
        ForceInvisible = 0,
        ForceVisible = 1
    };

    static constexpr const char* MessageFollowed = "label_followed"; ///< He was sent to what one names.

    Ref<TransitionManager> transition;
    Ref<Transform> worldWaypoint;
    Ref<GameEntityWaypoint> gameEntityWaypoint;
    VisibilityType visibility = VisibilityType::Auto;
    int priority = 0;
    Ref<TransitionManager> behindOtherHintTransition; ///< Out while another label covers it.
    Ref<RectTransform> coreUiRectTransform;           ///< What must not overlap.
    Ref<RectTransform> arrow;                         ///< Points to a thing that it can't be beside.
    Ref<BoolBehaviour> isBehindHigherPriority;
    bool invisibleOnEmptyHintText = true;
    StringEvent onHintTextChanged;

    /// Gathered once a frame.
    static const std::vector<Ref<GameEntityHintDisplayer>>& AllHintDisplayers();
    /// Whose text can be read at that point of the screen, or whose arrow is there.
    static const GameEntityHintDisplayer* LabelAt(Vec2 screenPoint);
    static GameEntity* ThingLabelledAt(Vec2 screenPoint);

    virtual GameEntity* TargetGameEntity() const = 0;
    virtual std::string GetHintText() const = 0;
    virtual bool GetShouldDisplay() const = 0;

    bool IsVisible() const { return isVisible; }
    /// By `LabelPlace`: it can't be read.
    bool IsFaded() const;
    /// To the room where the thing is, unless that is this one.
    std::optional<Vec3> WayThere() const;
    VisibilityType Visibility() const { return visibility; }
    void Visibility(VisibilityType value) { visibility = value; }
    void SetVisibilityToAuto() { visibility = VisibilityType::Auto; }
    void SetVisibilityToForceVisible() { visibility = VisibilityType::ForceVisible; }
    void SetVisibilityToForceInvisible() { visibility = VisibilityType::ForceInvisible; }
    void UpdateDisplay();

    bool CheckBehindOtherHints(int& obstacleHintHighestPriority);
    const Bounds& GetCoreUiViewportBounds();
    Vec3 GetCoreUiPositionInMainCamera() const;
    /// Below 0 when x is nearer, or else lower, or else further left.
    static int CompareCoreUiPosition(Vec3 x, Vec3 y);

    void OnEnable() override;
    void OnFrame() override { UpdateDisplay(); }

protected:
    /// The `Digest` of what its text is made from, besides the language and the prop.
    virtual size_t DigestOfText() const = 0;

private:
    void UpdateText();
    /// Its rectangle then lies on the screen, and has no place in the room.
    bool IsOverlaid() const;
    Vec3 CoreUiPosition() const;

    std::optional<size_t> shownDigest;
    bool hasText = false;
    bool isVisible = false;
    Bounds cachedCoreUiViewportBounds;
    int lastUpdateCachedCoreUiViewportBoundsFrame = -1;

    DESCRIBE(GameEntityHintDisplayer, Component,
        (transition, worldWaypoint, gameEntityWaypoint, visibility, priority, behindOtherHintTransition,
            coreUiRectTransform, arrow, isBehindHigherPriority, invisibleOnEmptyHintText, onHintTextChanged),
        ((void(VisibilityType))Visibility, SetVisibilityToAuto, SetVisibilityToForceVisible,
            SetVisibilityToForceInvisible, UpdateDisplay, TargetGameEntity, GetHintText, GetShouldDisplay,
            GetCoreUiPositionInMainCamera))
};
DESCRIBE_ENUM(GameEntityHintDisplayer::VisibilityType, Auto, ForceInvisible, ForceVisible)

}
