#pragma once
#include "game/entities/GameEntity.h"

namespace game {

/// Sizes a prop so that its bodies, joints and weight stay in step, and makes a toy's mass of its real one.
class GameEntityScaler
{
public:
    struct DefaultMass
    {
        Ref<Rigidbody> body;
        float mass;
    };

    explicit GameEntityScaler(GameEntity* myEntity) : myEntity(myEntity) {}

    GameEntity* MyEntity() const { return myEntity; }
    /// The real masses, as they were at the first question.
    const std::vector<DefaultMass>& RigidbodyDefaultMassDict();
    void RigidbodyDefaultMassDict(std::vector<DefaultMass> value)
    {
        rigidbodyDefaultMassDict = std::move(value);
    }
    float DefaultRealTotalMass();

    /// Turns real masses into toy masses, once.
    void Initialize();

    /// The bodies carry the scale; the root only where there is none.
    Vec3 GetScale() const;
    float GetUniformScale() const { return GetScale().x; }
    void SetScale(Vec3 scale);
    void SetScale(float x, float y, float z) { SetScale({x, y, z}); }
    void SetUniformScale(float scale) { SetScale(scale, scale, scale); }

    /// So many times as heavy as its size says; the inverse takes it back.
    void MultiplyMass(float factor);

private:
    void ScaleBodies(Vec3 scale);
    void ScaleMasses(float volumeFactor);

    Ref<GameEntity> myEntity;
    std::optional<std::vector<DefaultMass>> rigidbodyDefaultMassDict;
    bool hasInitialized = false;
    float massFactor = 1;
};

/// How props weigh and slow down.
class GameEntityRigidbodySettings : public DataAsset
{
public:
    float defaultDrag = 1;
    float defaultAngularDrag = 0.3f;
    /// Makes props light enough to be moved. Of real masses a hand is 3, a chair 100 and a bed 2000.
    Curve realToToyMassCurve{{0, 0}, {3, 3}, {100, 100}, {2000, 2000}};

    /// None if the resources have none.
    static GameEntityRigidbodySettings* Instance();

    float GetRealToToyMassScale(float realMass) const;
    float ConvertRealMassToToy(float realMass) const { return GetRealToToyMassScale(realMass) * realMass; }
    void SetGameEntityRigidbodiesToDefault(GameEntity* entity) const;

    DESCRIBE(GameEntityRigidbodySettings, DataAsset, (defaultDrag, defaultAngularDrag, realToToyMassCurve),
        (SetGameEntityRigidbodiesToDefault))
};

}
