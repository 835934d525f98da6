/*
 * Builds a limp double of a player when the component starts. A whole player is made below the
 * dummy, given random colours if wanted, and then taken apart: the body and the named children are
 * moved over to the dummy, and the rest of the copy goes to Discard. So the order matters: what
 * needs the complete copy comes first, and what is to survive must have moved before the
 * discarding. Attachments come last, because they look for their bones by name below the dummy.
 */
#include "game/player/PlayerDummy.h"
#include "engine/core/Copy.h"
#include "engine/physics/Collider.h"
#include "engine/rendering/particles/ParticleSystem.h"
#include "framework/motion/bodies/RigidbodyFollow.h"
#include "framework/motion/shapes/PathRenderers.h"
#include "framework/wiring/Transforms.h"
#include "framework/wiring/switches/Switch.h"
#include "game/entities/GameEntityScaler.h"
#include "game/entities/skins/UgcSkinConditions.h"
#include "game/entities/skins/UgcSkinDisplayer.h"
#include "game/player/body/PlayerBody.h"
#include "game/player/body/PlayerBodyPartRig.h"
#include "game/player/face/PlayerHeadYawToCamera.h"
#include "game/player/limbs/RigidbodyAttractor.h"
#include "game/shop/merchandise/Merchandise.h"
#include "game/shop/merchandise/SwitchConditionMerchandiseEquiped.h"

namespace game {

/// What keeps the skin on the bones stays, and all that the engine itself is made of.
static void Strip(Component& component)
{
    // An attractor is switched off but stays where it is. Other behaviours are destroyed, except
    // for the four kinds named below, and a component that is no behaviour is left as it was.
    if (component.As<RigidbodyAttractor>())
        component.Enabled(false);
    else if (component.Type().isBehaviour && !component.As<PlayerBodyPartRig>() &&
        !component.As<PlayerBodyPartRigsUpdater>() && !component.As<BezierPathTubeRenderer>() &&
        !component.As<BezierPath>())
    {
        component.Enabled(false);
        Destroy(&component);
    }
}

void PlayerDummy::OnStart()
{
    // Without a template nothing is built: Head() stays null and no attachment is put on.
    if (!playerTemplate)
        return Log::Warning(this, "There is no player to copy.");
    Player& player = *Instantiate(playerTemplate, object);
    player.transform->PositionAndRotation(transform->Position(), transform->Rotation());
    player.Withdraw();
    // Asked before TakeBody, which destroys most behaviours below the body; the bone is remembered
    // here, so the component that named it may go.
    if (const auto gaze = player.GetBelow<PlayerHeadYawToCamera>())
        head = gaze->headBone;
    // The skin conditions are searched below the player, so this has to happen before his body and
    // meshes move out from under him.
    if (randomizeSkin && skin)
        RandomizeSkin(player);
    TakeBody(player);
    TakeMeshes(player);
    // Before the discarding, since switches that are still in the copy go with it.
    if (player.object->Child("accessories"))
        ShowAccessories();
    Discard(player.object);
    for (const BodyAttachement& entry : bodyAttachements)
        if (entry.attachement)
            Attach(entry);
}

void PlayerDummy::OnDestroy()
{
    // Only the duplicate made by RandomizeSkin is destroyed; the skin that was assigned is left
    // alone.
    if (randomSkin)
        DestroyNow(randomSkin);
}

void PlayerDummy::RandomizeSkin(Player& player)
{
    randomSkin = skin->Duplicate(skin->Name());
    // A seed is for this skin only: the rest of the game goes on with its own chances.
    const Random::State chances = Random::Save();
    // Zero is a seed as well. Each colour takes three draws, so with seed 7 the same parts in the
    // same order get the same colours at every start.
    if (randomSkinSeed >= 0)
        Random::Seed(randomSkinSeed);
    for (const std::shared_ptr<UgcColor>& part : randomSkin->colors->contents)
        part->Color({Random::Value(), Random::Value(), Random::Value(), 1});
    // Without a seed nothing is put back: that would rewind the generator, and the game would draw
    // these same numbers again.
    if (randomSkinSeed >= 0)
        Random::Restore(chances);
    for (const std::shared_ptr<UgcTexture>& part : randomSkin->textures->contents)
        part->Texture(nullptr);
    std::erase_if(
        randomSkin->floats->contents, [](const auto& part) { return part->Identifier() == "genre"; });

    // Follows the clearing of the textures, because the switches decide at once by the skin they
    // are given.
    for (SwitchConditionSkinHasUgcTexture* condition :
        player.GetAllBelow<SwitchConditionSkinHasUgcTexture>(true)) {
        condition->skin = randomSkin;
        if (Switch* beside = condition->Get<Switch>())
            beside->SwitchTargetsOnCondition();
    }
    if (UgcSkinDisplayer* displayer = player.Get<UgcSkinDisplayer>())
        displayer->UpdateDisplay(randomSkin);
}

void PlayerDummy::TakeBody(Player& player)
{
    // Attachments look for this name too, unless told otherwise, so without this child they find
    // no root either.
    SceneObject* body = player.object->Child("body physics");
    if (!body)
        return Log::Warning(this, "Cannot find child with name body physics in Player!");
    if (PlayerBody* sticky = body->Get<PlayerBody>())
        sticky->stickyStrengthScaler.AddNumber(0);
    for (ParticleSystem* particles : body->GetAllBelow<ParticleSystem>())
        Destroy(particles->object);
    // Must come before the loop with Strip, which may destroy the entities.
    for (GameEntity* part : body->GetAllBelow<GameEntity>())
        part->Scaler().Initialize(); // It never starts, and would keep its real mass.
    for (Component* component : body->GetAllBelow<Component>())
        Strip(*component);
    for (Rigidbody* bone : body->GetAllBelow<Rigidbody>(true)) {
        bone->Kinematic(false);
        bone->UseGravity(true);
    }
    // Code that goes by tags no longer takes these limbs for those of a player.
    for (Collider* collider : body->GetAllBelow<Collider>(true))
        collider->object->Tag("Untagged");
    body->SetParent(object);
}

void PlayerDummy::TakeMeshes(Player& player)
{
    for (const std::string& name : namesOfKeptChildren)
        if (SceneObject* child = player.object->Child(name))
            child->SetParent(object);
        else
            Log::Warning(this, "Cannot find child with name {0} in Player!", name);
}

void PlayerDummy::ShowAccessories()
{
    for (Switch* accessory : GetAllBelow<Switch>()) {
        const SwitchConditionMerchandiseEquiped* condition =
            accessory->Get<SwitchConditionMerchandiseEquiped>();
        accessory->Enabled(false); // Or it would go by what the player himself wears.
        // A switch with no such condition, or whose condition names no merchandise, is told false,
        // just like one whose merchandise is not in the list.
        accessory->SwitchTargetsOnCondition(condition && condition->merchandise &&
            std::ranges::count(equipedAccessories, condition->merchandise.Get(), &Ref<Merchandise>::Get));
    }
}

void PlayerDummy::Attach(const BodyAttachement& entry)
{
    // With the default names the way is dummy, "body physics", "head". If the root name is empty,
    // "head" is sought below the dummy itself, and if both are empty the dummy is the parent.
    Transform* parent = transform;
    if (!entry.transformRootName.empty() && !(parent = FindChildDeep(transform, entry.transformRootName)))
        Log::Warning(
            this, "Cannot find transformRoot with name {0} in {1}!", entry.transformRootName, *transform);
    if (!entry.transformName.empty()) {
        const Ref<Transform> root = parent;
        // The root was not found, which is already logged, so nothing is attached.
        if (!root)
            return;
        if (!(parent = FindChildDeep(root, entry.transformName)))
            Log::Warning(this, "Cannot find transform with name {0} in {1}!", entry.transformName, root);
    }
    SceneObject* attached =
        entry.spawnInstance ? Instantiate(entry.attachement.Get()) : entry.attachement.Get();
    attached->SetParent(parent);
    // Set after the parent, because these values are measured from it.
    attached->transform->LocalPositionAndRotation(entry.localPosition, Quat::Euler(entry.localEulerAngles));
    // An object that is moved instead of copied keeps its own scale, and stays inactive if it was.
    if (entry.spawnInstance) {
        attached->transform->LocalScale(Vec3::One);
        attached->Active(true);
    }
}

}
