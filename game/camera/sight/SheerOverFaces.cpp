#include "engine/ui/canvas/Canvas.h"
#include "engine/ui/canvas/CanvasGroup.h"
#include "game/camera/sight/ScreenSpace.h"

namespace game {

/// Lets a panel keep its place: it turns see-through while it lies over his face, or over what
/// the card asks for.
class SheerOverFaces : public Component
{
public:
    using Requires = Classes<RectTransform, CanvasGroup>;

    float sheer = 0.6f;
    float fadeTime = 0.4f;

    void OnAfterFrame() override
    {
        constexpr float much = 0.8f, still = 0.3f; // Lest it flicker.
        const float hidden =
            ScreenSpace::HiddenBy(ScreenRectOf(*Get<RectTransform>()), MustSee::HisFace | MustSee::Wanted);
        isSheer = hidden > (isSheer ? still : much);
        CanvasGroup& group = *Get<CanvasGroup>();
        group.Alpha(MoveToward(group.Alpha(), isSheer ? sheer : 1, Time::Delta() / fadeTime));
    }

private:
    bool isSheer = false;

    DESCRIBE(SheerOverFaces, Component, (sheer, fadeTime))
};

}
