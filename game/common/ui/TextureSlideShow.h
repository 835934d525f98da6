/*
 * Keeps one routine running while the component is enabled: enabling restarts it and disabling
 * stops it, under the same name. That routine finds a displayer for each slide through its
 * transition manager and hands it the pictures. Replacing the list through the setter restarts a
 * running show.
 */
#pragma once
#include "framework/ui/displays/TextureDisplayer.h"
#include "framework/wiring/Getters.h"
#include "framework/wiring/TransitionManager.h"
#include "game/Game.h"

namespace game {

/// Shows pictures one after another: the back slide holds the next one, and the front slide fades away.
class TextureSlideShow : public Component
{
public:
    Ref<TransitionManager> frontSlideTransition, backSlideTransition;
    std::vector<Ref<Texture>> textures;
    float interval = 5; ///< Seconds that each stays.
    bool ignoreTimeScale = true;

    const std::vector<Ref<Texture>>& Textures() const { return textures; }
    void Textures(std::vector<Ref<Texture>> value);
    TextureDisplayer* FrontTextureDisplayer()
    {
        return front.GetComponentInChildren(frontSlideTransition, true);
    }
    TextureDisplayer* BackTextureDisplayer()
    {
        return back.GetComponentInChildren(backSlideTransition, true);
    }

    void OnEnable() override { RestartRoutine("Show", Show()); }
    void OnDisable() override { StopRoutine("Show"); }

private:
    Routine Show();

    // Not reset on enabling, so the show goes on from where it stopped.
    size_t frontTextureIndex = 0;
    ComponentGetter<TextureDisplayer> front, back;

    DESCRIBE(TextureSlideShow, Component,
        (frontSlideTransition, backSlideTransition, textures, interval, ignoreTimeScale),
        ((void(std::vector<Ref<Texture>>))Textures))
};

}
