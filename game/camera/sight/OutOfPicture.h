#pragma once
#include "engine/rendering/Renderer.h"
#include "game/Game.h"

namespace game {

class GameEntity;

/// Things that stand aside for a picture, as they would hide what it is about. They aren't drawn, nor are
/// their shadows, above which he would seem to hover, and hide nothing from whoever looks for a better view.
class OutOfPicture
{
public:
    /// A thing with all that it bears, for which it can stand aside as well; nothing where he, the house or
    /// what the picture is about is among that.
    static std::vector<GameEntity*> PileOf(GameEntity& thing, std::span<const Ref<GameEntity>> subjects = {});
    /// Whether something is of a thing that stands aside.
    static bool Holds(const Component& part);

    void Add(SceneObject& thing);
    /// If that can stand aside.
    void AddPileOf(GameEntity& thing, std::span<const Ref<GameEntity>> subjects);
    /// For the other cameras, and until the picture is drawn anew.
    void Draw();
    void PutBack();

private:
    struct Aside
    {
        const OutOfPicture* by;
        Ref<SceneObject> thing;
    };

    static inline std::vector<Aside> all; ///< For whichever picture.
    std::vector<std::pair<Ref<Renderer>, ShadowCasting>> parts;
};

}
