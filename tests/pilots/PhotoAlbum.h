#pragma once
#include "engine/rendering/Camera.h"
#include "game/Game.h"
#include <map>

namespace game {

class GameEntity;

/// Looks over the photographer's shoulder: whether one can tell from the photograph of a card who did what.
/// With PICTURES set it says so of each.
class PhotoAlbum
{
public:
    /// Of the game that is running.
    static PhotoAlbum& Instance();
    /// Before each card: whoever poses for the picture comes first.
    void Watch();

    /// Of many things, how many are recognised.
    struct Tally
    {
        int seen = 0, all = 0;
        void Count(bool isSeen) { ++all, seen += isSeen; }
        float Share() const { return all > 0 ? static_cast<float>(seen) / static_cast<float>(all) : 1; }
    };
    struct Photo
    {
        float worth = 0;
        bool isOfDream = false;
        bool isOfHim = false;       ///< Be it from behind.
        bool showsBack = false;     ///< Of something that is known by its front.
        Tally face, cast, fixtures; ///< What the card's lines name: his own face, what plays, the house.
    };
    /// Whether a close-up shows the house rather than what lies beyond it.
    void JudgeCloseUp(const Camera& camera);
    const Tally& CloseUps() const { return closeUps; }
    /// Whether a page of a result was read beside what it tells of, or else his face.
    void JudgePage(bool isShown) { pages.Count(isShown); }
    const Tally& Pages() const { return pages; }

    /// Of the last card; none if it has no photograph.
    const std::optional<Photo>& Latest() const { return latest; }
    Photo Sum() const;

    /// In the part of a camera's picture around its middle that is so many times as wide as high, with
    /// nothing before them.
    static bool ShowsFace(const Camera& camera, float width);
    static float ShareShown(const Camera& camera, float width, const GameEntity& thing);

private:
    static void Look(Camera* lens);

    std::optional<Photo> latest;
    Tally closeUps, pages;
    std::map<std::string, Photo> photos; ///< Of each card the latest, as it may be tried more than once.
};

}
