// The toys that pop out of a story's box.
#include "engine/physics/Collider.h"
#include "engine/physics/Joint.h"
#include "engine/physics/Rigidbody.h"
#include "framework/motion/spawning/TemplateSpawner.h"
#include "framework/ui/displays/TextureDisplayer.h"
#include "framework/values/Ranges.h"
#include "game/common/graphics/RendererBoundsInfo.h"
#include "game/entities/GameEntity.h"
#include "game/entities/skins/UgcPartDisplayers.h"
#include "game/entities/skins/UgcSkinDisplayer.h"
#include "game/flow/home/StoryBox.h"
#include "game/hashtags/HashtagFunction.h"
#include "game/shop/merchandise/AllMerchandiseStorage.h"
#include "game/shop/merchandise/Merchandise.h"

namespace game {

/// Makes a lifeless copy of one of the things of a box's story, at a handy size, and may toss it up.
class StoryBoxContentSpawner : public Component
{
public:
    Ref<StoryBox> myStoryBox;
    bool useGravity = false, isKinematic = true;
    RandomRangeFloat upwardVelocityRange{{8, 12}}, angularVelocityXRange{{-30, 30}},
        angularVelocityZRange{{-30, 30}};
    bool useAverageInsteadMax = false; ///< Goes by a toy's volume rather than by its longest side.
    RandomRangeFloat standardSizeRange{{0.5f, 1}};
    bool noRecurrence = true;
    bool setCenterToSpawnPoint = false;
    BoundEvent<> OnAllContentSpawned;

    Event<StoryBoxContentSpawner*, Merchandise*> ToySpawned;

    Story* MyStory() const { return myStoryBox ? myStoryBox->Actor().Get() : nullptr; }
    TemplateSpawner* Spawner() const { return Get<TemplateSpawner>(); }
    SceneObject* DummyInstance() const { return dummyInstance; }
    int ToSpawnMerchsCount() const { return toSpawnMerchsCount; }

    // Draws a toy, makes its copy and prepares it in a fixed order: cleaned first, then sized,
    // then centred, then tossed. Does nothing without a spawner, a story or toys left to draw.
    void SpawnRandomToy()
    {
        if (!Spawner() || !MyStory() || toSpawnMerchs.empty())
            return;
        const auto drawn = toSpawnMerchs.begin() + Random::Range(0, static_cast<int>(toSpawnMerchs.size()));
        // Copied out of the list first, because the erase below makes the iterator invalid.
        const Ref<Merchandise> toy = *drawn;
        // With noRecurrence the list shrinks by one with each draw, and once it is empty further
        // calls do nothing until OnEnable fills it again. Without it the list keeps its length, so
        // OnAllContentSpawned is not raised.
        if (noRecurrence)
            toSpawnMerchs.erase(drawn);

        GameEntity* entity = toy->InstantiateTemplate(Spawner());
        if (!entity)
            return;
        // Holds the newest toy alone, so that is the one ClearInstance removes.
        dummyInstance = entity->object;
        entity->Initialize();
        Clean(*entity);
        NormaliseSize(*entity);
        // Measured after the scaling, since a new scale changes how far the centre lies from the
        // pivot.
        if (setCenterToSpawnPoint) {
            const Vec3 offset =
                entity->RendererBoundsInfo().GetBounds().center - entity->transform->Position();
            entity->transform->LocalPosition({0, -offset.y, offset.z});
        }
        // Has to follow Clean, which decides whether the bodies are kinematic and so whether they
        // are tossed at all.
        Toss(*entity);
        // A listener may call ClearInstance from here, as the manager below does with a repeated
        // toy, so the entity must not be used after this line.
        ToySpawned.Raise(this, toy);
        if (toSpawnMerchs.empty())
            OnAllContentSpawned.Raise();
    }
    // The reference is emptied before the toy is destroyed, so a second call finds nothing of the
    // first.
    void ClearInstance() { Destroy(std::exchange(dummyInstance, nullptr)); }

    void OnEnable() override
    {
        toSpawnMerchs.clear();
        if (Story* story = MyStory())
            for (Merchandise* merchandise : story->IdMerchRsc().Objects())
                if (merchandise && merchandise->TemplateIsPlaceable())
                    toSpawnMerchs.push_back(merchandise);
        // The size of the full pool. It stays as it is while draws shorten the list, and the
        // manager compares its count of different toys with it.
        toSpawnMerchsCount = static_cast<int>(toSpawnMerchs.size());
    }

private:
    // Turns a working entity into a mere figure. Joints and colliders are destroyed, bodies stay
    // but take this component's gravity and kinematic settings, and other behaviours are switched
    // off, except the displayers of textures and skins, which give the toy its look.
    void Clean(GameEntity& entity) const
    {
        for (Transform* part : entity.GetAllBelow<Transform>(true))
            part->object->Tag("Untagged");
        for (Component* part : entity.GetAllBelow<Component>()) {
            if (part->As<Joint>() || part->As<Collider>()) {
                Destroy(part);
            } else if (Rigidbody* body = part->As<Rigidbody>()) {
                body->UseGravity(useGravity);
                body->Kinematic(isKinematic);
            } else if (part->Type().isBehaviour && !part->As<TextureDisplayer>() &&
                !part->As<UgcSkinTextureDisplayer>() && !part->As<UgcSkinDisplayer>())
            {
                part->Enabled(false);
            }
        }
        // Switches off the whole object of a function, not just its component.
        for (HashtagFunction* function : entity.HashtagFunctions())
            if (function)
                function->object->Active(false);
    }
    // Scales a toy towards the standard range. With a range of 0.5 to 1, a size of 4 gets the
    // scale 1 / 4 = 0.25, and a size of 0.2 gets 0.5 / 0.2 = 2.5.
    void NormaliseSize(GameEntity& entity) const
    {
        const Vec3 sides = entity.RendererBoundsInfo().GetBounds().Size();
        // The cube root turns the volume back into a length: sides of 1, 1 and 8 count as 2 here,
        // but as 8 by the longest side.
        const float size = useAverageInsteadMax ? std::cbrt(sides.x * sides.y * sides.z)
                                                : std::max({sides.x, sides.y, sides.z});
        const float min = standardSizeRange.min, max = standardSizeRange.max;
        // A toy without any extent keeps its scale, as the divisions below would have no meaning
        // for it.
        if (size > 0)
            entity.transform->LocalScale(Vec3::One *
                (size > max          ? max / size
                        : size < min ? min / size
                                     : Lerp(min, max, size)));
    }
    // Gives free bodies an upward speed and a spin about x and z. Kinematic ones are passed over,
    // so with isKinematic left at its default of true nothing is tossed.
    void Toss(GameEntity& entity) const
    {
        for (Rigidbody* body : entity.GetAllBelow<Rigidbody>())
            if (!body->Kinematic()) {
                body->Velocity({0, upwardVelocityRange.RandomValue(), 0});
                body->AngularVelocity(
                    {angularVelocityXRange.RandomValue(), 0, angularVelocityZRange.RandomValue()});
            }
    }

    std::vector<Ref<Merchandise>> toSpawnMerchs;
    int toSpawnMerchsCount = 0;
    Ref<SceneObject> dummyInstance;

    DESCRIBE(StoryBoxContentSpawner, Component,
        (myStoryBox, useGravity, isKinematic, upwardVelocityRange, angularVelocityXRange,
            angularVelocityZRange, useAverageInsteadMax, standardSizeRange, noRecurrence,
            setCenterToSpawnPoint, OnAllContentSpawned),
        (SpawnRandomToy, ClearInstance, DummyInstance, ToSpawnMerchsCount))
};

/// Works several of those at once, and can keep them from showing one toy twice.
class StoryBoxContentSpawnerManager : public Component
{
public:
    std::vector<Ref<StoryBoxContentSpawner>> spawners;
    bool isNoRepeatMerchandise = false;
    int maxRespawnedCount = 5; ///< Between two clears.

    void Spawn()
    {
        Each([](StoryBoxContentSpawner& spawner) { spawner.SpawnRandomToy(); });
    }
    void ClearInstances()
    {
        Each([](StoryBoxContentSpawner& spawner) { spawner.ClearInstance(); });
        // Forgetting the toys along with their copies lets the next round show them again and
        // gives it a fresh allowance of respawns.
        spawnedMerchandises.clear();
        currentRespawnedCount = 0;
    }

    void OnEnable() override
    {
        Each([this](StoryBoxContentSpawner& spawner) {
            spawner.ToySpawned.Add(this, &StoryBoxContentSpawnerManager::OnToySpawned);
        });
    }
    void OnDisable() override
    {
        Each([this](StoryBoxContentSpawner& spawner) {
            spawner.ToySpawned.Remove(this, &StoryBoxContentSpawnerManager::OnToySpawned);
        });
    }

private:
    // Visits the spawners in list order and passes over empty entries, so the visitors can take a
    // reference.
    template<class Visit>
    void Each(const Visit& visit)
    {
        for (StoryBoxContentSpawner* spawner : spawners)
            if (spawner)
                visit(*spawner);
    }
    // Runs inside SpawnRandomToy. A toy seen for the first time is noted; a repeated one is taken
    // away again if repeats are unwanted, and another draw may be arranged.
    void OnToySpawned(StoryBoxContentSpawner* spawner, Merchandise* toy)
    {
        if (!toy)
            return;
        if (std::ranges::count(spawnedMerchandises, toy, &Ref<Merchandise>::Get) == 0)
            return spawnedMerchandises.push_back(toy);
        if (!isNoRepeatMerchandise)
            return;
        spawner->ClearInstance();
        // Once as many different toys are noted as the spawner's pool holds, a new draw is not
        // tried: with a pool of 3 and 3 noted, the spawner stays empty. The counter also ends a
        // run of unlucky draws.
        if (std::ssize(spawnedMerchandises) < spawner->ToSpawnMerchsCount() &&
            currentRespawnedCount < maxRespawnedCount)
        {
            ++currentRespawnedCount;
            StartRoutine("Respawn", Respawn(spawner));
        }
    }
    // Waiting lets the SpawnRandomToy that raised the event return before the next one begins. The
    // new toy passes through OnToySpawned too, so another repeat can lead to another respawn until
    // the limit is reached.
    Routine Respawn(Ref<StoryBoxContentSpawner> spawner)
    {
        co_await FrameEnd();
        // The spawner may have gone during the wait.
        if (spawner)
            spawner->SpawnRandomToy();
    }

    std::vector<Ref<Merchandise>> spawnedMerchandises;
    int currentRespawnedCount = 0;

    DESCRIBE(StoryBoxContentSpawnerManager, Component, (spawners, isNoRepeatMerchandise, maxRespawnedCount),
        (Spawn, ClearInstances))
};

}
