#pragma once
#include "game/camera/rigs/GameEntitiesFocusCameraRig.h"
#include "game/camera/sight/Scenery.h"

namespace game {

/// What one sees by a rig from where it stands, and what such a view is worth.
class CloseUp
{
public:
    /// Whether one can show both: neither from afar, where a mug would be lost, nor so that it cuts one of
    /// them.
    static bool HoldsBoth(GameEntity& thing, GameEntity& other, float leeway = 0);

    Ref<GameEntitiesFocusCameraRig> rig;
    std::vector<Ref<GameEntity>> subjects; ///< The words are about the first.
    Ref<PlayerHeadYawToCamera> gaze;       ///< His.
    Rect free;                             ///< Of the screen, in which the subjects may lie.
    Rect room;                             ///< In which the room is shown.
    Rect open;                             ///< The part of that which no paper covers.
    float roomy = 1;                       ///< The share of its height that a subject may well fill.
    bool isOfResult = false; ///< Much of the screen is covered: he is there with his face, or not at all.
    bool isWithoutHim = false;

    /// Once the rig has followed what it shows.
    Vec3 Lens() const;
    Vec3 WayTo(Vec2 spot) const;
    /// On the screen, if it lies ahead.
    std::optional<Vec2> SpotOf(Vec3 point) const { return SpotAlong(point - Lens()); }
    std::optional<Rect> PlaceOf(const Bounds& box) const;
    // By how much of the screen's height his cap reaches above what shows the room, and of its width his
    // trunk beyond its right side, such as behind the photograph; below 0 if it doesn't.
    float CapBeyond() const;
    float TrunkBeyond() const;
    /// How much of what shows the room shows nothing beyond it.
    float ShareIndoors() const;

    static constexpr float best = 2.5f; ///< What it is worth to see all subjects.
    /// For such a detour. What can't reach `toBeat` isn't looked at closely, and worth no more than that.
    float Worth(float detour, float toBeat) const;
    bool IsClear() const { return Clearness() >= enough; }
    /// By what covers them; most of all of his.
    float LossOfFaces() const;
    /// How much of the faces of the card's other things is covered, such as of the sun by a marrow.
    float HiddenOfOtherFaces() const;
    /// Whether he hides what it is about, or shows anything but his face.
    bool IsSpoiltByHim() const;

private:
    static constexpr float enough = 0.88f; ///< The share of the subjects that makes it clear.

    std::optional<Vec2> SpotAlong(Vec3 way) const;
    std::optional<Rect> PlaceOfCap() const;
    Bounds HisFace() const;
    bool Shows(Vec3 way) const;
    bool IsAbout(const GameEntity* thing) const;
    bool HasHim() const { return gaze && !isWithoutHim; }
    /// Things show through him, unless he isn't drawn.
    Scenery::Man Manner() const { return isWithoutHim ? Scenery::Man::Absent : Scenery::Man::ShownThrough; }
    float ShareSeen(GameEntity& thing, Scenery::Man manner, bool isCutByFrame = true) const;

    float Clearness(float toBeat = -Unlimited) const;
    float Crowding() const;
    float Flatness() const;
    float LossOfHisFace() const;
    float CutOfHim() const;
    float Overturned() const;
    float HiddenOfHisFace() const;
    float HiddenOfHisBody() const;
    float CutOfOthers() const;
    float Looming() const;

    bool ShowsHisFace() const;
    bool ShowsAnyOfHim() const;
};

}
