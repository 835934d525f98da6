/*
 * Runs the slide show as a routine that waits, fades out the front slide and moves on, restarting
 * it when the list is replaced while enabled.
 */
#include "game/common/ui/TextureSlideShow.h"

namespace game {

static void ShowSlide(TransitionManager* slide, TextureDisplayer* displayer, Texture* texture)
{
    if (displayer)
        displayer->Display(texture);
    if (slide)
        slide->TransitionIn(true);
}

void TextureSlideShow::Textures(std::vector<Ref<Texture>> value)
{
    textures = std::move(value);
    if (EnabledAndActive())
        RestartRoutine("Show", Show());
}

Routine TextureSlideShow::Show()
{
    for (; !textures.empty(); ++frontTextureIndex) {
        // Wraps after the last picture and also after a shorter list was set: index 4 of 3
        // pictures becomes 1, with 2 behind it.
        frontTextureIndex %= textures.size();
        Texture* next = textures[(frontTextureIndex + 1) % textures.size()];
        ShowSlide(frontSlideTransition, FrontTextureDisplayer(), textures[frontTextureIndex]);
        ShowSlide(backSlideTransition, BackTextureDisplayer(), next);
        co_await (ignoreTimeScale ? RealSeconds(interval) : Seconds(interval));
        if (frontSlideTransition)
            co_await frontSlideTransition->TransitionOutRoutine();
    }
}

}
