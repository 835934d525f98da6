#include "engine/rendering/particles/ParticleSystem.h"
#include "game/player/face/PlayerFaceController.h"

namespace game {

/// The Zs that rise from him while he dozes, but not while he was asked to open his eyes.
class Snoring : public Component
{
public:
    using Requires = Classes<ParticleSystem>;

    Ref<BoolBehaviour> isDozing;
    Ref<PlayerFaceController> face;

    void OnEnable() override { wasHeard = false; }
    void OnFrame() override
    {
        const bool isHeard = BoolBehaviour::Get(isDozing, false) && !(face && face->OpensEyesOnRequest());
        if (std::exchange(wasHeard, isHeard) == isHeard)
            return;
        ParticleSystem& zs = *Get<ParticleSystem>();
        isHeard ? zs.Play() : zs.Stop();
    }

private:
    bool wasHeard = false;

    DESCRIBE(Snoring, Component, (isDozing, face))
};

}
