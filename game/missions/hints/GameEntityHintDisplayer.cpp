/*
 * Decides for each floating label whether it shows, what it says and whether it must give way to
 * another label. Each frame a label passes its target to the waypoint, refreshes its text if the
 * digest changed, settles its visibility and then tests its screen box against the other labels.
 * The list of labels and each label's box are cached by frame number, so these comparisons share
 * one gathering. Pointer lookups and the count of labels that lead far use the same list.
 */
#include "game/missions/hints/GameEntityHintDisplayer.h"
#include "engine/core/Census.h"
#include "engine/core/RectTransform.h"
#include "engine/core/SceneData.h"
#include "engine/rendering/Camera.h"
#include "engine/system/Reset.h"
#include "engine/ui/canvas/Canvas.h"
#include "engine/ui/canvas/CanvasGroup.h"
#include "framework/languages/LocalizedText.h"
#include "framework/values/NumberSync.h"
#include "framework/values/StoredNumbers.h"
#include "framework/wiring/TransitionManager.h"
#include "framework/wiring/maths/BoundsUtility.h"
#include "game/entities/GameEntity.h"
#include "game/entities/sensing/GameEntityWaypoint.h"
#include "game/missions/Wording.h"
#include "game/player/Player.h"
#include "game/player/hands/PlayerObjectsPicker.h"

namespace game {

namespace {

std::vector<Ref<GameEntityHintDisplayer>> allHintDisplayers;
int lastFindAllHintDisplayersFrame = -1;
// Forgetting the frame number makes the next call gather again, even if the frame count happens to
// match the one stored.
const ResetAtStart forgetHints{[] { lastFindAllHintDisplayersFrame = -1; }};

}

const std::vector<Ref<GameEntityHintDisplayer>>& GameEntityHintDisplayer::AllHintDisplayers()
{
    // The exchange stores the current frame and yields the previous one, so only the first call in
    // a frame gathers. A label enabled later in that frame is picked up in the next.
    if (std::exchange(lastFindAllHintDisplayersFrame, Time::FrameCount()) != Time::FrameCount()) {
        allHintDisplayers.clear();
        for (const SceneObject* tagged : Census::WithTag(Tags::NumberOf("Hint")))
            if (const auto label = tagged->Get<GameEntityHintDisplayer>(); label && label->EnabledAndActive())
                allHintDisplayers.push_back(label);
    }
    return allHintDisplayers;
}

const GameEntityHintDisplayer* GameEntityHintDisplayer::LabelAt(Vec2 screenPoint)
{
    // All text rectangles are tried before any arrow, so a label's text wins over another label's
    // arrow at the same point. Within one pass the first in the list wins.
    for (const auto part : {&GameEntityHintDisplayer::coreUiRectTransform, &GameEntityHintDisplayer::arrow})
        for (const GameEntityHintDisplayer* label : AllHintDisplayers()) {
            const RectTransform* seen = label && label->isVisible ? (label->*part).Get() : nullptr;
            if (seen && seen->object->ActiveInHierarchy() && !label->IsFaded() &&
                ScreenRectOf(*seen).Contains(screenPoint))
                return label;
        }
    return nullptr;
}

bool GameEntityHintDisplayer::IsFaded() const
{
    const Ref<CanvasGroup> fading =
        coreUiRectTransform ? coreUiRectTransform->object->Get<CanvasGroup>() : nullptr;
    // Without a canvas group a label counts as readable; with one, an alpha of exactly 0.5 already
    // counts as faded.
    return fading && fading->Alpha() <= 0.5f;
}

GameEntity* GameEntityHintDisplayer::ThingLabelledAt(Vec2 screenPoint)
{
    const GameEntityHintDisplayer* label = LabelAt(screenPoint);
    return label ? label->TargetGameEntity() : nullptr;
}

std::optional<Vec3> GameEntityHintDisplayer::WayThere() const
{
    // A disabled waypoint component is the sign that the thing is in another room, and its
    // transform then marks the way.
    const bool isElsewhere = gameEntityWaypoint && !gameEntityWaypoint->Enabled();
    return isElsewhere ? std::optional(gameEntityWaypoint->transform->Position()) : std::nullopt;
}

void GameEntityHintDisplayer::OnEnable()
{
    // With no digest stored the next comparison must fail, so listeners receive the text again
    // each time the label is enabled.
    shownDigest.reset();
    UpdateDisplay();
}

void GameEntityHintDisplayer::UpdateText()
{
    // The text is only built when the digest differs. Whatever else a subclass builds its text
    // from has to go into DigestOfText, or the label keeps showing the old words.
    const size_t digest = Digest(Localization::CurrentLanguage(), TargetGameEntity(), DigestOfText());
    if (std::exchange(shownDigest, digest) == digest)
        return;
    const std::string text = GetHintText();
    hasText = !text.empty();
    onHintTextChanged.Raise(text);
}

void GameEntityHintDisplayer::UpdateDisplay()
{
    if (gameEntityWaypoint)
        gameEntityWaypoint->Actor(TargetGameEntity());
    // This has to precede the visibility decision, which reads hasText.
    UpdateText();
    const bool isWanted =
        visibility == VisibilityType::Auto ? GetShouldDisplay() : visibility == VisibilityType::ForceVisible;
    isVisible = isWanted && (hasText || !invisibleOnEmptyHintText);
    if (transition)
        transition->IsStateIn(isVisible);
    if (!behindOtherHintTransition)
        return;
    int highest = 0;
    // A hidden label skips the test and counts as uncovered, so its covering transition is in the
    // right state when it shows again.
    const bool isCovered = isVisible && CheckBehindOtherHints(highest);
    // Set only when a more important label is in the way, not when a nearer one of equal priority
    // covers this one.
    BoolBehaviour::Set(isBehindHigherPriority.Get(), isCovered && priority < highest);
    behindOtherHintTransition->IsStateIn(!isCovered);
}

bool GameEntityHintDisplayer::CheckBehindOtherHints(int& obstacleHintHighestPriority)
{
    // Starting one below its own priority lets equals compete. At priority 2 the bar is 1: a label
    // of 1 is ignored, one of 2 covers this if it wins on position, and an overlapping one of 3
    // covers it wherever it stands. The bar rises with each find, so it ends at the highest
    // covering priority.
    obstacleHintHighestPriority = priority - 1;
    // Breaks ties in position by list order: the earlier label covers the later, so two equal
    // labels at one spot never both give way.
    bool isPastItself = false;
    for (GameEntityHintDisplayer* other : AllHintDisplayers()) {
        isPastItself |= other == this;
        if (!other || other == this || !other->isVisible || other->IsFaded() ||
            other->priority <= obstacleHintHighestPriority ||
            !GetCoreUiViewportBounds().Overlaps(other->GetCoreUiViewportBounds()))
            continue;
        const int order =
            CompareCoreUiPosition(GetCoreUiPositionInMainCamera(), other->GetCoreUiPositionInMainCamera());
        if (other->priority > priority || order > 0 || (order == 0 && !isPastItself))
            obstacleHintHighestPriority = other->priority;
    }
    return obstacleHintHighestPriority >= priority;
}

const Bounds& GameEntityHintDisplayer::GetCoreUiViewportBounds()
{
    // The box is worked out once a frame, however many labels compare against it; a move after
    // that shows in the next frame.
    if (std::exchange(lastUpdateCachedCoreUiViewportBoundsFrame, Time::FrameCount()) == Time::FrameCount())
        return cachedCoreUiViewportBounds;
    std::array<Vec3, 4> corners;
    if (coreUiRectTransform)
        corners = coreUiRectTransform->WorldCorners();
    else
        corners.fill(CoreUiPosition());
    // All boxes span the same depth, so that only the screen tells whether they overlap.
    const bool isOverlaid = IsOverlaid();
    // Without a main camera the corners stay as they are, in world or screen units.
    if (const Camera* camera = Camera::Main())
        for (size_t i = 0; i < corners.size(); ++i) {
            // Corners of an overlay canvas are already screen points, so projecting them as world
            // points would misplace the box.
            corners[i] =
                isOverlaid ? camera->ScreenToViewport(corners[i]) : camera->WorldToViewport(corners[i]);
            // The four corners get depths 10, 10.02, 10.04 and 10.06, which also keeps the box
            // from being flat.
            corners[i].z = 10 + 0.02f * i;
        }
    return cachedCoreUiViewportBounds = BoundsUtility::CreateBoundsByPoints(corners);
}

bool GameEntityHintDisplayer::IsOverlaid() const
{
    Canvas* canvas = coreUiRectTransform ? Canvas::Above(*coreUiRectTransform->object) : nullptr;
    return canvas && canvas->Root().Mode() == CanvasMode::Overlay;
}

Vec3 GameEntityHintDisplayer::CoreUiPosition() const
{
    // An overlaid rectangle has no usable world position, so the waypoint, or else the label's own
    // transform, stands in for it in the distance comparison.
    if (coreUiRectTransform && !IsOverlaid())
        return coreUiRectTransform->Position();
    return (gameEntityWaypoint ? gameEntityWaypoint->transform : transform)->Position();
}

Vec3 GameEntityHintDisplayer::GetCoreUiPositionInMainCamera() const
{
    const Camera* camera = Camera::Main();
    // In camera space z is the depth, which is what lets the comparison put the nearer label
    // first.
    return camera ? camera->transform->PointToLocal(CoreUiPosition()) : CoreUiPosition();
}

int GameEntityHintDisplayer::CompareCoreUiPosition(Vec3 x, Vec3 y)
{
    // Points within 0.1 units count as equal, since 0.1 squared is 0.01. This keeps tiny movements
    // from swapping which label is in front.
    if ((x - y).LengthSquared() <= 0.01f)
        return 0;
    // Depth decides first, then height, then the horizontal place: a label at depth 2 against one
    // at depth 3 gives -1.
    return std::tie(x.z, x.y, x.x) < std::tie(y.z, y.y, y.x) ? -1 : 1;
}

/// How many labels would save the player some steering: what they name is some way off, or in another room.
class LabelsLeadingFarNumberSync : public NumberBehaviourSyncBase
{
protected:
    float SyncValue() const override
    {
        constexpr float far = 1.8f;
        const Player* man = Player::Instance();
        // With something in hand he has that to learn about.
        const bool isFree = man && man->ObjectsPicker() && man->ObjectsPicker()->PickedGameEntities().empty();
        return static_cast<float>(std::ranges::count_if(
            GameEntityHintDisplayer::AllHintDisplayers(), [=](const GameEntityHintDisplayer* label) {
                GameEntity* thing = label && label->IsVisible() ? label->TargetGameEntity() : nullptr;
                // A label leading to another room counts even when his hands are full. The
                // distance test needs free hands and skips things attached to a player; isFree
                // also guarantees that man is not null there. Distances are compared squared, so
                // 1.8 becomes 3.24.
                return thing &&
                    (label->WayThere() ||
                        (isFree && !thing->GetAbove<Player>() &&
                            thing->GetCachedBoundsSafely().DistanceSquared(man->Position()) > far * far));
            }));
    }

    DESCRIBE(LabelsLeadingFarNumberSync, NumberBehaviourSyncBase, ())
};

/// Toolbox: A label with a fixed text.
class GameEntityHintSimpleDisplayer : public AgentBehaviour<GameEntity, GameEntityHintDisplayer>
{
public:
    LocalizedText hintText;
    bool shouldDisplay = true;

    bool ShouldDisplay() const { return shouldDisplay; }
    void ShouldDisplay(bool value) { shouldDisplay = value; }

    GameEntity* TargetGameEntity() const override { return actor; }
    std::string GetHintText() const override { return hintText.ToString(); }
    bool GetShouldDisplay() const override { return shouldDisplay; }

protected:
    // The language is left out here because UpdateText already adds it to the digest.
    size_t DigestOfText() const override { return Digest(hintText.textAsset.Get(), hintText.defaultText); }

    DESCRIBE(
        GameEntityHintSimpleDisplayer, AgentBehaviour, (hintText, shouldDisplay), ((void(bool))ShouldDisplay))
};

}
