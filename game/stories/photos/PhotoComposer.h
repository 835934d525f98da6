#pragma once
#include "framework/wiring/agents/Agent.h"
#include "game/camera/rigs/GameEntitiesFocusCameraRig.h"
#include "game/camera/sight/Scenery.h"
#include "game/stories/play/StoryMission.h"

namespace game {

class OutOfPicture;
class PlayerHeadYawToCamera;

/// Finds the place from which the props of its rig make the best photograph: he is large and whole in it, and
/// known by his face; what the card is about is beside him; and nothing else stands large before them. It
/// looks round for a few frames, and holds the lens in the best place so far. Its actor is the card.
class PhotoComposer : public AgentBehaviour<StoryMission>
{
public:
    using Requires = Classes<GameEntitiesFocusCameraRig>;

    Ref<Camera> lens;
    int looksPerFrame = 24; ///< From so many places, as each takes its time.

    /// Of the photograph, to compare several moments by. All that show his face and his thing from near, and
    /// free, are alike, and worth more than those from afar, half covered or after he has eaten it, though
    /// less than those that also show the fixture to which he brings it; among the others he is nearest to it
    /// in the most telling one.
    float Worth() const;

    void OnEnable() override;
    void OnAfterFrame() override;

private:
    struct View
    {
        float yaw = 0, pitch = 0;
        unsigned framed = 0; ///< Which of the things, a bit for each.
        float margin = 0;    ///< Around all that is framed; below 0 it is cut.
        float promise = 0;   ///< What it is worth if nothing is hidden.
    };
    struct Thing
    {
        Ref<GameEntity> prop;
        float weight;
    };
    /// One a frame, so that none takes long.
    enum class Step
    {
        Propose,
        Look
    };

    float WorthOfSight() const;
    float WorthOfPlace() const;
    static bool IsSomebody(const Thing& thing);
    bool NamesAny(const std::function<bool(GameEntity& thing)>& test) const;
    /// A line that says where he is to be, and not only to have been, is true.
    bool IsAsTold() const;
    void Gather();
    /// What he lies under will step aside, and hides nothing.
    void ClearAbove(OutOfPicture& aside) const;
    void Propose();
    void Look();
    /// How large he is in the picture, 1 for large enough, and what he is worth in it.
    struct Likeness
    {
        float size, worth;
    };
    Likeness LikenessOf(const Eye& eye, bool isLookedAt) const;
    Bounds HeadBox() const;
    Bounds PosedHeadBox(Vec3 lens) const;
    Eye EyeOf(const View& view) const;
    /// Unless it is looked at closely, nothing is hidden. Where it can't beat another, it is only about so
    /// much.
    float WorthOf(const Eye& eye, bool isLookedAt, float toBeat = -Unlimited) const;
    float Uprightness(const Eye& eye) const;
    float PromiseOfFace(const Eye& eye) const;
    float WithTrunk(const Eye& eye) const;
    float ShareOfHisFace(const Eye& eye) const;
    bool ShowsBoth(const Eye& eye) const;
    bool IsFree(const Eye& eye) const;
    bool ShowsFixture(const Eye& eye) const;
    bool ShowsOthers(const Eye& eye) const;
    float ShareSeen(GameEntity& prop, const Eye& eye) const;
    float Broadness(GameEntity& prop, const Eye& eye) const;
    float ShareOfHead(GameEntity& prop, const Eye& eye) const;
    float CutFaces(const Eye& eye) const;
    float Clutter(const Eye& eye) const;
    float ShareOutdoors(const Eye& eye) const;

    Ref<GameEntity> head;
    Ref<PlayerHeadYawToCamera> gaze;
    std::vector<Bounds> limbs;
    Vec3 hip;
    std::vector<Thing> things;
    std::vector<View> views; ///< The most promising last.
    Step step = Step::Propose;
    View best;
    bool isWhole = false; ///< It shows his face, not too small, and his thing.
    bool isFree = false;  ///< Next to nothing covers them, nor is he upside down.
    bool showsFixture = false;
    bool showsOthers = false;
    bool isFromAfar = false; ///< As he and his thing lie far apart.
    float worth = 0;         ///< 3.5 for him at his best, and as much as it weighs for each thing.
    float mostFound = 0;     ///< Since it proposed places to look from.

    DESCRIBE(PhotoComposer, AgentBehaviour<StoryMission>, (lens, looksPerFrame))
};

}
