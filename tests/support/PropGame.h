#pragma once
#include "game/entities/GameEntity.h"
#include "game/shop/merchandise/Merchandise.h"
#include "tests/support/TestGame.h"

/// A game with the real resources and a wide floor whose top is at 0, in which a test makes the real props by
/// name:
///     PropGame game;
///     GameEntity* duck = game.Prop("duck", {1, 0, 0});
///     duck->HashtagContainer()->AddHashtag(game.Load<Hashtag>("hashtags/walk"));
class PropGame : public TestGame
{
public:
    /// With more objects, as in a scene file.
    explicit PropGame(const std::string& objects = "", engine::StartUp startUp = engine::StartUp::Headless())
        : TestGame("- {template: flow/resources}\n"
                   "- name: Floor\n"
                   "  position: [0, -0.5, 0]\n"
                   "  components: [BoxCollider: {size: [60, 1, 60], material: common/surfaces/wood}]\n" +
                  objects,
              std::move(startUp))
    {}

    void Seconds(float seconds)
    {
        Frames(engine::RoundToInt(seconds / engine::StartUp::Current().frameDelta));
    }

    /// Any asset, by its path below content/.
    template<class T>
    static T* Load(std::string_view path)
    {
        engine::EngineObject* found = engine::Assets::Find(path, engine::TypeOf<T>());
        if (!found)
            throw std::runtime_error("the content has no " + std::string(path));
        return found->As<T>();
    }

    /// By the name of the prop's file: "duck", "block_red".
    static game::Merchandise* MerchandiseOf(std::string_view name)
    {
        for (const std::string& path : engine::Assets::Paths())
            if (path.starts_with("props/") && path.ends_with("/" + std::string(name)))
                return Load<game::GameEntity>(path)->Merchandise();
        throw std::runtime_error("there is no prop " + std::string(name));
    }

    /// Initialised and unturned, with the middle of its bottom on the point, whatever is in the way.
    static game::GameEntity* Prop(std::string_view name, engine::Vec3 bottom = {})
    {
        game::GameEntity* prop = MerchandiseOf(name)->InstantiateTemplate();
        const engine::Bounds box = prop->GetBoundsSafely();
        prop->transform->Position(bottom - box.center + engine::Vec3::Up * box.extents.y);
        prop->Initialize();
        return prop;
    }
};
