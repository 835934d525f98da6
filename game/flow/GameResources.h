/*
 * Gathers references to shared assets in one component, so that code anywhere can fetch one
 * through Shared without holding a reference itself. Shared asks Instance for the component on
 * each call, then reads the field it was given, so callers must be ready for null.
 */
#pragma once
#include "game/hashtags/IdHashtagResources.h"
#include "game/shop/merchandise/AllMerchandiseStorage.h"

namespace game {

class EnumIdEmFxDict;
class EnumIdEmojiDict;
class EnumIdGameDlcToyBoxTemplateDict;
class EnumIdHashtagDict;
class EnumIdMelodyDict;
class EnumIdMerchDict;
class EnumIdMerchGroupDict;
class EnumIdMerchPlaceTextDict;
class EnumIdMerchPreviewUiTemplateDict;
class EnumIdMerchTemplateDict;
class EnumIdMerchTitleDict;
class EnumIdStoryDict;
class EnumIdTemplateMissionDesignDict;
class HashtagFunctionFactory;
class MissionFactory;
class Ps5ActivitiesByStory;
class Story;
class StoryStorage;
class ToyMaterialFactory;

/// The assets that everything in a scene shares. Each of their classes finds its one instance here.
class GameResources : public Component
{
public:
    Ref<Story> currentStory; ///< Played when no other was chosen before.
    Ref<StoryStorage> storyStorage;
    Ref<MissionFactory> missionFactory;
    Ref<HashtagFunctionFactory> hashtagFunctionFactory;
    Ref<ToyMaterialFactory> toyMaterialFactory;
    Ref<EnumIdGameDlcToyBoxTemplateDict> idDlcToyBox;
    Ref<EnumIdEmojiDict> idEmoji;
    Ref<EnumIdEmFxDict> idEmFx;
    Ref<EnumIdHashtagDict> idHashtag;
    Ref<EnumIdMelodyDict> idMelody;
    Ref<EnumIdMerchDict> idMerch;
    Ref<EnumIdMerchGroupDict> idMerchGroup;
    Ref<EnumIdMerchPlaceTextDict> idMerchPlaceText;
    Ref<EnumIdMerchTemplateDict> idMerchTemplate;
    Ref<EnumIdMerchPreviewUiTemplateDict> idMerchPreviewUiTemplate;
    Ref<EnumIdMerchTitleDict> idMerchTitle;
    Ref<EnumIdStoryDict> idStory;
    Ref<EnumIdTemplateMissionDesignDict> idTemplateMissionDesign;
    Ref<Ps5ActivitiesByStory> ps5ActivitiesByStory;
    // These two are held by value, which is why their headers are included above while the asset
    // classes are only declared. Shared takes Ref fields only, so they are reached through
    // Instance.
    IdMerchandiseResources sharedIdMerchs;
    IdHashtagResources sharedIdHashtags;

    /// On the object tagged "GameResources", or none.
    static GameResources* Instance();
    /// One of its assets, or none in a scene without resources: `Shared(&GameResources::idMerch)`.
    template<class T>
    static T* Shared(Ref<T> GameResources::*field)
    {
        // The type follows from the field: passing &GameResources::idMerch makes T
        // EnumIdMerchDict. Null comes back both when there is no component and when the field was
        // left unset.
        const GameResources* resources = Instance();
        return resources ? (resources->*field).Get() : nullptr;
    }

    // Lists each field above, so a new one must be added here as well to be described.
    DESCRIBE(GameResources, Component,
        (currentStory, storyStorage, missionFactory, hashtagFunctionFactory, toyMaterialFactory, idDlcToyBox,
            idEmoji, idEmFx, idHashtag, idMelody, idMerch, idMerchGroup, idMerchPlaceText, idMerchTemplate,
            idMerchPreviewUiTemplate, idMerchTitle, idStory, idTemplateMissionDesign, ps5ActivitiesByStory,
            sharedIdMerchs, sharedIdHashtags))
};

}
