/*
 * Turns the rounds written in the settings into live paragraphs. A round goes through its spawns,
 * fetches for each the customizer that its index names, and has the spawn instantiate its template
 * under the given parent. The customizer changes the new group first and the text comes last, so
 * the text meets the final merchandise and alignment.
 */
#include "game/bosses/read/BossReadSettings.h"
#include "game/shop/merchandise/Merchandise.h"

namespace game {

void BossReadCharGroupCustomizer::Setup(BossReadCharGroup& group) const
{
    if (overrideCharMerchandise)
        group.charMerchandise = overrideCharMerchandise;
    if (overrideBgMerchandise)
        group.backgroundMerchandise = overrideBgMerchandise;
    if (overrideLayout) {
        group.alignment = overrideAlignment;
        group.rectOffset = overrideRectOffset;
    }
    // Asked after the overrides, so a background that came from either the template or the
    // customizer gets customized.
    if (group.backgroundMerchandise)
        group.BackgroundCustmoizer(bgCustomizer);
}

BossReadCharGroup* BossReadSettings::CharGroupSpawn::Spawn(
    Transform* parent, const BossReadCharGroupCustomizer* customizer) const
{
    BossReadCharGroup* group = Instantiate(charGroupTemplate, parent->object);
    if (!group)
        return nullptr;
    group->transform->LocalPositionAndRotation(Vec3::One, Quat::Identity);
    if (customizer)
        customizer->Setup(*group);
    group->SetText(text);
    return group;
}

std::vector<Ref<BossReadCharGroup>> BossReadSettings::Round::Spawn(
    Transform* parent, const BossReadSettings& ownerSettings) const
{
    std::vector<Ref<BossReadCharGroup>> groups;
    // Index -1 yields no customizer, and the template's look stays. Spawns without a template are
    // left out, so the result can be shorter than charGroupSpawns and its indexes need not match.
    for (const CharGroupSpawn& spawn : charGroupSpawns)
        if (BossReadCharGroup* group =
                spawn.Spawn(parent, ownerSettings.GetCharGroupCustomizerAt(spawn.charGroupCustomizerIndex)))
            groups.push_back(group);
    return groups;
}

void BossReadSettings::RenameTextAssets() const
{
    // Both numbers count from 0: the second text of the first round in settings called Read
    // becomes Read_0_1.
    for (size_t round = 0; round < rounds.size(); ++round)
        for (size_t spawn = 0; spawn < rounds[round].charGroupSpawns.size(); ++spawn)
            rounds[round].charGroupSpawns[spawn].text.ChangeTextAssetName(
                Strings::Format("{0}_{1}_{2}", Name(), round, spawn));
}

}
