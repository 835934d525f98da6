#include "engine/rendering/Camera.h"
#include "engine/rendering/Renderer.h"
#include "game/camera/sight/InTheWay.h"
#include "game/entities/GameEntity.h"
#include "game/player/Player.h"
#include "game/player/face/PlayerHeadYawToCamera.h"

namespace game {

/// Whatever stands before his face or trunk makes way for him, or for the face of a thing that his card is
/// about or that a close-up shows, or for a small thing that he holds or looks for. While a role is cast, the
/// same goes for what hides the prop that is pointed at: one would take it for the one that is meant.
class PeepholesToFaces : public Component
{
public:
    float searchInterval = 0.05f;   ///< For what is in the way.
    float calmTime = 0.6f;          ///< Before it comes back, as he may crawl on behind a fence of legs.
    Color outline{1, 0.96f, 0.86f}; ///< Tells in play that all of him is behind something: half of one, such
                                    ///< as on the edge of a table, would look torn.
    float outlineTime = 0.25f;      ///< Until it is drawn.
    float outlineWidth = 0.005f;    ///< In heights of the picture.

    void OnEnable() override
    {
        Camera::BeforeDrawing.Add(this, &PeepholesToFaces::Open);
        Camera::AfterDrawing.Add(this, &PeepholesToFaces::Close);
    }
    void OnDisable() override
    {
        Camera::BeforeDrawing.Remove(this, &PeepholesToFaces::Open);
        Camera::AfterDrawing.Remove(this, &PeepholesToFaces::Close);
        covers.clear();
    }
    void OnFrame() override
    {
        if (Time::Now() >= nextSearch) {
            nextSearch = Time::Now() + searchInterval;
            UpdateCovers();
        }
        outlined =
            MoveToward(outlined, inTheWay.isHidden ? 1 : 0, Time::Delta() / std::max(outlineTime, 0.01f));
    }

private:
    using Cover = InTheWay::Cover;

    void UpdateCovers()
    {
        const Subjects& subjects = inTheWay.subjects;
        const std::vector<GameEntity*> shownBefore = subjects.shown;
        inTheWay.Search(covers);
        const bool isNewView = subjects.shown != shownBefore;
        for (auto cover = covers.begin(); cover != covers.end();)
            cover = cover->thing && IsStillInWay(*cover, isNewView) ? cover + 1 : covers.erase(cover);
        std::ranges::copy(inTheWay.found, std::back_inserter(covers));
    }
    bool IsStillInWay(Cover& cover, bool isNewView)
    {
        std::vector<Cover>& found = inTheWay.found;
        const auto again = std::ranges::find(found, cover.thing, &Cover::thing);
        if (again != found.end()) {
            cover.whose = again->whose;
            cover.goesWithOther = again->goesWithOther;
            cover.lastFound = Time::Now();
            found.erase(again);
            return true;
        }
        if (cover.MakesWayFor() == Peepholes::Cut::ForAll &&
            std::ranges::count(inTheWay.beforeLimbs, cover.thing.Get()))
        {
            cover.lastFound = Time::Now();
            return true;
        }
        // From behind his cap has no holes.
        const float patience = inTheWay.IsInVain(*cover.thing) ? searchInterval : calmTime;
        return !isNewView && Time::Now() <= cover.lastFound + patience;
    }

    // Only in the player's own view: photographs have their own way.
    void Open(Camera* camera)
    {
        if (camera != Camera::Main())
            return;
        const Subjects& subjects = inTheWay.subjects;
        if (subjects.IsHeMeant())
            ShowHim();
        if (subjects.IsPlayersOwnView())
            Peepholes::DrawOutline(outline, outlineWidth * outlined);
        for (const Cover& cover : covers)
            if (cover.whose && !cover.whose->GetAbove<Player>())
                Show(*cover.whose->object);
        for (const Cover& cover : covers)
            if (cover.thing)
                Peepholes::CutInto(*cover.thing, cover.MakesWayFor());
    }
    /// What makes way itself doesn't do so for its own eyes, or for all of itself: it would look torn.
    void Show(const SceneObject& thing, Peepholes::Core core = Peepholes::Core::All) const
    {
        const auto cover =
            std::ranges::find(covers, &thing, [](const Cover& one) { return one.thing.Get(); });
        const bool isCover = cover != covers.end();
        if (!isCover || cover->MakesWayFor() == Peepholes::Cut::ForCore)
            Peepholes::Show(thing, isCover ? Peepholes::Core::None : core);
    }
    /// Above all his head, with his cap and shoulders, and what he holds.
    void ShowHim() const
    {
        const Player* man = Player::Instance();
        if (!man || !inTheWay.gaze)
            return;
        Peepholes::Show(*man->object, Peepholes::Core::Face);
        const Subjects& subjects = inTheWay.subjects;
        for (const Ref<GameEntity>& thing : subjects.things)
            if (thing)
                Show(*thing->object,
                    InTheWay::IsHeld(*thing->object) || InTheWay::IsSmall(*thing->object)
                        ? Peepholes::Core::None
                        : Peepholes::Core::NotEvenTheRest);
        const float reach = subjects.IsPlayersOwnView() ? 0.24f : 2; // Nobody steers him in a close-up.
        Peepholes::PlaceFace(inTheWay.gaze->AsDrawn({0, 0.11f, 0.12f}), reach);
        Peepholes::PlaceCrown(inTheWay.gaze->AsDrawn({0, 0.32f, 0}), 0.24f); // Or his cap would stick in it.
    }
    void Close(Camera* camera)
    {
        if (camera == Camera::Main())
            Peepholes::CloseAll();
    }

    std::vector<Cover> covers;
    InTheWay inTheWay;
    float nextSearch = 0, outlined = 0;

    DESCRIBE(PeepholesToFaces, Component, (searchInterval, calmTime, outline, outlineTime, outlineWidth));
};

}
