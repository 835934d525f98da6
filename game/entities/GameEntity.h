#pragma once
#include "framework/wiring/objects/ObjectPhysicsInfo.h"
#include "game/Game.h"

namespace framework {
class ObjectRenderPartsInfo;
class TemplateSpawner;
}

namespace game {

class GameEntity;
class GameEntityBonusBounds;
class GameEntityDataSaver;
class GameEntityDynamicHashtagsSaveData;
class GameEntityPlayerInteractions;
class GameEntityPropPlacerInteractions;
class GameEntityScaler;
class HashtagContainer;
class HashtagFunction;
class HashtagStates;
class Merchandise;
class RendererBoundsInfo;
class Room;
class SeeThroughEffect;
class UgcSkin;

using GameEntityEvent = BoundEvent<GameEntity*>;

/// Why a prop was put somewhere else.
enum class TeleportReason
{
    Placement = 0,
    OutOfBounds = 1
};
DESCRIBE_ENUM(TeleportReason, Placement, OutOfBounds)

/// A prop: the one handle by which the game finds, moves, sizes, tags, copies and saves it. Its companions
/// are made when they are first asked for.
class GameEntity : public Component
{
public:
    static constexpr const char* propTag = "Prop";

    Ref<game::Merchandise> merchandise;
    bool canBeSaved = true;
    bool isPlaceable = true;    ///< Hands may take it, and the deco tools move and bin it.
    Ref<Transform> physicsRoot; ///< What holds its bodies and colliders; none: the object itself.

    Event<GameEntity*, TeleportReason> Teleported;
    Event<GameEntity*, UgcSkin*> SkinChanged; ///< With the skin that it wore before.

    GameEntity();
    ~GameEntity() override;

    /// The prop that something is part of, active or not; or none.
    static GameEntity* GetFrom(const Component* part);
    static GameEntity* GetFrom(const SceneObject* part);

    /// Once: at its start, or earlier by whoever made it and gave it its merchandise and saved data.
    void Initialize();
    bool HasInitialized() const { return initTime >= 0; }
    float TimeSinceInit() const { return HasInitialized() ? Time::Now() - initTime : 0; }
    bool IsNewlySpawned() const { return TimeSinceInit() < 1; }
    /// An initialised prop of the same merchandise, with a copy of the saved data and no id yet.
    GameEntity* Clone(TemplateSpawner* spawner = nullptr);

    game::Merchandise* Merchandise() const { return merchandise; }
    /// Refused once it is initialised.
    void Merchandise(game::Merchandise* value);
    UgcSkin* Skin() const { return skin; }
    void Skin(UgcSkin* value);
    /// 0 until a save first names it.
    int PropId() const { return propId; }
    void PropId(int value) { propId = value; }
    bool IsPlaceable() const { return isPlaceable; }
    bool CanBeSaved() const { return merchandise && canBeSaved; }

    std::string BaseTitle() const;
    std::string Title() const { return BaseTitle(); }
    std::string Description() { return GetPlayRecordsText(); }
    /// A line for each part that it has played in the current story.
    std::string GetPlayRecordsText();
    bool HasStory();
    std::string ToString() const override { return BaseTitle(); }

    Transform* PhysicsRoot() const { return physicsRoot ? physicsRoot.Get() : transform; }
    ObjectPhysicsInfo& PhysicsInfo();
    Transform* RenderersRoot() const;
    ObjectRenderPartsInfo* RenderPartsInfo();
    game::RendererBoundsInfo& RendererBoundsInfo();
    game::SeeThroughEffect* SeeThroughEffect();
    GameEntityBonusBounds& BonusBounds();
    GameEntityScaler& Scaler();
    GameEntityPlayerInteractions& PlayerInteractions();
    GameEntityPropPlacerInteractions& PropPlacerInteractions();
    GameEntityDataSaver& DataSaver();
    /// Belongs to the saver's document: ask each time.
    GameEntityDynamicHashtagsSaveData& DynamicHashtagsSaveData();

    game::HashtagContainer* HashtagContainer();
    game::HashtagStates& HashtagStates();
    /// Also the inactive ones, as they were at the first question after `UpdateHashtagFunctions`.
    const std::vector<Ref<HashtagFunction>>& HashtagFunctions();
    /// Makes and removes functions until they match its hashtags.
    void UpdateHashtagFunctions();
    /// Its first function of that class, or none.
    template<class T>
    T* TryGetHashtagFunction()
    {
        return static_cast<T*>(FindHashtagFunction(TypeOf<T>()));
    }
    template<class T>
    bool TryGetHashtagFunction(T*& function)
    {
        return (function = TryGetHashtagFunction<T>()) != nullptr;
    }

    /// The box around its solid colliders, or around its renderers where it has none.
    Bounds GetBoundsSafely();
    /// The same, worked out once for each physics step.
    Bounds GetCachedBoundsSafely();
    /// How large it is, whichever way it is turned.
    float GetSizeRadius();

    Room* OwnerRoom();
    void MoveToRoom(Room* room);
    /// Every hand lets go of it.
    void Drop();
    /// Brings the root to the main one of several bodies, which may have moved away from it.
    void SetPositionAndRotationByChildRigidbody();
    void OnTeleported(TeleportReason reason) { Teleported.Raise(this, reason); }

    void LogPhysicsInfo();
    void LogSaveData();

    void OnStart() override;
    void OnDestroy() override;
    void OnCopied(const Component& source) override;

private:
    struct Companions;

    Component* FindHashtagFunction(const TypeInfo& type);
    void ApplyToyMaterials();
    void UpdateChildUgcSkinAgents();
    void InitializePhysicsAudio();
    void HandleHashtagChanged(game::HashtagContainer* container);
    void OnStoryPlayRecordsUpdated();

    int propId = 0;
    float initTime = -1;
    Ref<UgcSkin> skin;
    std::unique_ptr<Companions> companions;

    DESCRIBE(GameEntity, Component, (merchandise, canBeSaved, isPlaceable, physicsRoot),
        ((void(game::Merchandise*))Merchandise, (void(UgcSkin*))Skin, Initialize, UpdateHashtagFunctions,
            MoveToRoom, Drop, SetPositionAndRotationByChildRigidbody, LogPhysicsInfo, LogSaveData,
            HasInitialized, TimeSinceInit, IsNewlySpawned, (int() const)PropId, BaseTitle, Title,
            RenderersRoot))
};

}
