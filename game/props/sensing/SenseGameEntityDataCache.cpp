/*
 * Answers sensors from a shared table keyed by object, so that colliders are walked at most once
 * per object and step. Asking is what fills and keeps an entry: the first request in a step
 * gathers position, colliders and bounds, and later ones get the same reference back. Entries
 * nobody asks for go in a sweep before the lookup.
 */
#include "game/props/sensing/SenseGameEntityDataCache.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Rigidbody.h"
#include "engine/system/Reset.h"
#include "framework/wiring/objects/ObjectPhysicsInfo.h"
#include "game/entities/GameEntity.h"
#include <unordered_map>

namespace game {

namespace {

using Data = SenseGameEntityDataCache::SceneObjectData;

/// Entries are filled anew rather than made anew, and dropped only when nobody has asked for a while.
constexpr int stepsBetweenSweeps = 3000;
std::unordered_map<uint32_t, Data> datas;
int lastSweepStep = 0;
const ResetAtStart forget{[] {
    datas.clear();
    lastSweepStep = 0;
}};

void Fill(Data& data, SceneObject& object)
{
    const Rigidbody* body = object.Get<Rigidbody>();
    data.positionForDistanceCalc = body ? body->WorldCentreOfMass() : object.transform->Position();
    // The bounds start as a point, so without colliders they still have a place.
    data.bounds = {data.positionForDistanceCalc, {}};
    data.colliderDatas.clear();
    const auto add = [&data](Collider& collider) {
        if (collider.IsTrigger() || !collider.EnabledAndActive())
            return;
        data.colliderDatas.push_back({&collider, collider.Bounds(), collider.object->HasTag("Pickup")});
        data.bounds.Unite(data.colliderDatas.back().bounds);
    };
    if (GameEntity* entity = object.Get<GameEntity>()) {
        for (const Ref<Collider>& collider : entity->PhysicsInfo().CollidersExcludingTriggers())
            if (collider)
                add(*collider);
    } else {
        object.EachBelow<Collider>(add);
    }
}

}

const Data& SenseGameEntityDataCache::GetCacheDataFor(SceneObject& object)
{
    const int step = Time::StepCount();
    if (step - lastSweepStep > stepsBetweenSweeps) {
        // With the last sweep at 0 and now at 3001, an entry last asked for at 0 goes, and one
        // from 1 stays at least until the next sweep.
        std::erase_if(datas, [](const auto& entry) { return entry.second.step <= lastSweepStep; });
        lastSweepStep = step;
    }
    Data& data = datas[object.Key()];
    if (std::exchange(data.step, step) != step)
        Fill(data, object);
    return data;
}

}
