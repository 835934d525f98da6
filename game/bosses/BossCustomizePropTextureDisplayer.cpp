/*
 * Finds a texture on one of the boss's props and puts it on one render part of its own entity, by
 * way of a material hashtag. Enabling starts Display, which waits for a boss and then calls
 * DressLike; disabling stops it.
 */
#include "game/bosses/BossCustomizePropTextureDisplayer.h"
#include "engine/rendering/Material.h"
#include "engine/rendering/Texture.h"
#include "framework/wiring/Materials.h"
#include "framework/wiring/objects/ObjectRenderPartsInfo.h"
#include "game/bosses/Boss.h"
#include "game/entities/GameEntity.h"
#include "game/hashtags/HashtagContainer.h"
#include "game/hashtags/looks/MaterialHashtag.h"
#include "game/shop/merchandise/Merchandise.h"

namespace game {

static Texture* TextureOf(const MerchandiseOrGameEntity& prop)
{
    // Merchandise is asked only when the prop has no entity; an entity without textures gives
    // none.
    if (!prop.GameEntity())
        return prop.Merchandise() ? prop.Merchandise()->GetFirstTextureFromToyMaterials() : nullptr;
    // The first texture found wins, and in each material emission goes before the main texture.
    for (const auto& part : prop.GameEntity()->RenderPartsInfo()->Parts())
        if (const Material* material = part->SharedMaterial())
            for (Texture* texture : {GetEmissionTexture(material), material->MainTexture()})
                if (texture)
                    return texture;
    return nullptr;
}

GameEntity* BossCustomizePropTextureDisplayer::MyEntity() const { return Get<GameEntity>(); }

void BossCustomizePropTextureDisplayer::PropIndex(int value)
{
    // The exchange returns the old index, so an unchanged one does nothing. While inactive the new
    // index is only stored, and the next enabling uses it.
    if (std::exchange(propIndex, value) != value && EnabledAndActive())
        OnEnable();
}

Routine BossCustomizePropTextureDisplayer::Display()
{
    co_await While([] { return !Boss::Instance(); });
    co_await FrameEnd();
    // Looked up again, as the boss may have gone while the routine waited for the end of the
    // frame.
    if (const Boss* boss = Boss::Instance())
        DressLike(*boss);
}

void BossCustomizePropTextureDisplayer::DressLike(const Boss& boss)
{
    const MerchandiseOrGameEntity prop = boss.GetCustomizeProp(propIndex, nullptr);
    ToyMaterialSetting setting;
    setting.texture = TextureOf(prop);
    if (logInfo) {
        Log::Info(this, "Found boss: {0}", boss);
        Log::Info(this, "Customize prop ({0}) = {1}", propIndex, prop);
        Log::Info(this, "Prop texture = {0}", setting.texture);
    }
    GameEntity* entity = MyEntity();
    // Checked before the hashtag is made, so none is created that has no texture or no part to go
    // to.
    if (!setting.texture || !entity || !entity->RenderPartsInfo()->GetPartAt(renderPartIndex))
        return;
    MaterialHashtag* pattern = MaterialHashtag::Create(setting, MaterialHashtag::TargetType::Part,
        renderPartIndex, MaterialHashtag::ChangeMethod::SetTextures);
    pattern->Name(Strings::Format("{0}_prop_{1}_texture", boss.Name(), propIndex));
    if (logInfo)
        Log::Info(this, "Add hashtag {0} to set texture.", pattern->Name());
    entity->HashtagContainer()->AddHashtag(pattern);
}

}
