// How the other things of a boss's scene reach the boss, and the props that it was handed.
#include "engine/rendering/Material.h"
#include "engine/rendering/Texture.h"
#include "framework/wiring/Materials.h"
#include "framework/wiring/agents/Agent.h"
#include "framework/wiring/objects/ObjectRenderPartsInfo.h"
#include "game/bosses/Boss.h"
#include "game/entities/GameEntity.h"
#include "game/hashtags/HashtagContainer.h"
#include "game/hashtags/looks/MaterialHashtag.h"
#include "game/shop/merchandise/Merchandise.h"

namespace game {

/// Lets scenes end the boss.
class BossAgent : public AgentBehaviour<Boss>
{
public:
    void ForceComplete()
    {
        if (Boss* boss = Actor())
            boss->ForceComplete();
    }

private:
    Ref<Boss> DefaultActor() const override { return Boss::Instance(); }

    DESCRIBE(BossAgent, AgentBehaviour<Boss>, (), (ForceComplete))
};

/// Tells scenes of one of the boss's props.
class BossCustomizePropSync : public AgentBehaviour<Boss>
{
public:
    int index = 0;
    GameEntityEvent gameEntity;
    MerchandiseEvent merchandise;

    int Index() const { return index; }
    void Index(int value) { index = value; }
    float IndexAsFloat() const { return static_cast<float>(index); }
    void IndexAsFloat(float value) { index = TruncateToInt(value); }

    void Sync()
    {
        const Boss* boss = Actor();
        if (!boss)
            return;
        const MerchandiseOrGameEntity prop = boss->GetCustomizeProp(index, nullptr);
        if (prop.GameEntity())
            gameEntity.Raise(prop.GameEntity());
        if (prop.Merchandise())
            merchandise.Raise(prop.Merchandise());
    }

    void OnStart() override { Sync(); }

private:
    Ref<Boss> DefaultActor() const override { return Boss::Instance(); }

    DESCRIBE(BossCustomizePropSync, AgentBehaviour<Boss>, (index, gameEntity, merchandise),
        ((void(int))Index, (void(float))IndexAsFloat, Sync))
};

/// Dresses a part of its entity in the pattern of one of the boss's props.
class BossCustomizePropTextureDisplayer : public Component
{
public:
    int propIndex = 0;
    int renderPartIndex = 0;
    bool logInfo = false;

    GameEntity* MyEntity() const { return Get<GameEntity>(); }
    int PropIndex() const { return propIndex; }
    void PropIndex(int value)
    {
        if (std::exchange(propIndex, value) != value && EnabledAndActive())
            OnEnable();
    }

    void OnEnable() override { RestartRoutine("Display", Display()); }

private:
    static Texture* TextureOf(const MerchandiseOrGameEntity& prop)
    {
        if (!prop.GameEntity())
            return prop.Merchandise() ? prop.Merchandise()->GetFirstTextureFromToyMaterials() : nullptr;
        for (const auto& part : prop.GameEntity()->RenderPartsInfo()->Parts())
            if (const Material* material = part->SharedMaterial())
                for (Texture* texture : {GetEmissionTexture(material), material->MainTexture()})
                    if (texture)
                        return texture;
        return nullptr;
    }

    Routine Display()
    {
        co_await While([] { return !Boss::Instance(); });
        co_await FrameEnd();
        if (const Boss* boss = Boss::Instance())
            DressLike(*boss);
    }

    void DressLike(const Boss& boss)
    {
        const MerchandiseOrGameEntity prop = boss.GetCustomizeProp(propIndex, nullptr);
        ToyMaterialSetting setting;
        setting.texture = TextureOf(prop);
        Trace(Strings::Format("Found boss: {0}", boss));
        Trace(Strings::Format("Customize prop ({0}) = {1}", propIndex, prop));
        Trace(Strings::Format("Prop texture = {0}", setting.texture));
        GameEntity* entity = MyEntity();
        if (!setting.texture || !entity || !entity->RenderPartsInfo()->GetPartAt(renderPartIndex))
            return;
        MaterialHashtag* pattern = MaterialHashtag::Create(setting, MaterialHashtag::TargetType::Part,
            renderPartIndex, MaterialHashtag::ChangeMethod::SetTextures);
        pattern->Name(Strings::Format("{0}_prop_{1}_texture", boss.Name(), propIndex));
        Trace("Add hashtag " + pattern->Name() + " to set texture.");
        entity->HashtagContainer()->AddHashtag(pattern);
    }

    void Trace(const std::string& line) const
    {
        if (logInfo)
            Log::Info(line, this);
    }

    DESCRIBE(BossCustomizePropTextureDisplayer, Component, (propIndex, renderPartIndex, logInfo),
        ((void(int))PropIndex))
};

}
