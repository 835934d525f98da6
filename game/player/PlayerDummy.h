#pragma once
#include "game/Game.h"

namespace game {

class Merchandise;
class Player;
class UgcSkin;

/// A lifeless copy of the man, to be pushed about: it makes a whole player and keeps only his body and skin.
class PlayerDummy : public Component
{
public:
    /// Something that the dummy wears or holds.
    struct BodyAttachement
    {
        Ref<SceneObject> attachement;
        bool spawnInstance = true; ///< A copy, not the object itself.
        // Each is searched below the one before; an empty one is skipped.
        std::string transformRootName = "body physics", transformName = "head";
        Vec3 localPosition, localEulerAngles;

        DESCRIBE(BodyAttachement, void,
            (attachement, spawnInstance, transformRootName, transformName, localPosition, localEulerAngles))
    };

    Ref<Player> playerTemplate;
    std::vector<std::string> namesOfKeptChildren{"player skinned meshes", "head & face meshes"};
    Ref<UgcSkin> skin;
    bool randomizeSkin = true;
    int randomSkinSeed = -1; ///< Below 0: another each time.
    std::vector<Ref<Merchandise>> equipedAccessories;
    std::vector<BodyAttachement> bodyAttachements;

    /// What turns with his face; none before he starts.
    const Transform* Head() const { return head; }

    void OnStart() override;
    void OnDestroy() override;

private:
    void RandomizeSkin(Player& player);
    void TakeBody(Player& player);
    void TakeMeshes(Player& player);
    void ShowAccessories();
    void Attach(const BodyAttachement& entry);

    Ref<UgcSkin> randomSkin;
    Ref<Transform> head;

    DESCRIBE(PlayerDummy, Component,
        (playerTemplate, namesOfKeptChildren, skin, randomizeSkin, randomSkinSeed, equipedAccessories,
            bodyAttachements))
};

}
