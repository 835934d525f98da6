#pragma once
#include "engine/rendering/Camera.h"
#include "game/locomotion/walker/StickyWalkerScreenDirTurner.h"
#include "game/player/Player.h"

/// The way to push the stick for a way along ground that faces the camera so: on floors, up is away from it.
inline engine::Vec2 StickFor(engine::Vec3 way, engine::Vec3 facing)
{
    using namespace engine;
    const Transform& eye = *Camera::Main()->transform;
    const Vec3 seen =
        eye.DirectionToLocal(Quat::FromTo(facing, -eye.Forward()) * ProjectOnPlane(way, facing));
    return Vec2(seen.x, seen.y).Normalized();
}

/// The same on the ground that he is on.
inline engine::Vec2 StickFor(engine::Vec3 way)
{
    const game::Crawler& ground = *game::Player::Instance()->Walker()->Crawler();
    const bool isFront = ground.Get<game::StickyWalkerScreenDirTurner>()->GroundIsFront();
    return StickFor(way, isFront ? ground.GroundNormal() : -ground.GroundNormal());
}
