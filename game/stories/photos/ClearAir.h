#pragma once
#include "engine/maths/Bounds.h"
#include "engine/rendering/particles/ParticleSystem.h"
#include "game/Game.h"

namespace game {

/// Of a picture: a heart that floats over a face is one too many, and so is half a heart.
class ClearAir
{
public:
    void Clear(const std::vector<Bounds>& faces, Vec3 lens);
    void PutBack();

private:
    std::vector<std::pair<Ref<ParticleSystem>, std::vector<Particle>>> cleared;
};

}
