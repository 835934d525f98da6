// The merchandise, groups, templates and texts that code and designs ask for by a fixed id. Each `Instance`
// is that of the scene's resources, or none.
#pragma once
#include "framework/languages/LocalizedText.h"
#include "game/entities/identity/EnumIdObjectDict.h"

namespace game {

// Names are enough here, as the dictionaries hold these only through Ref.
class GameEntity;
class Merchandise;
class MerchandiseGroup;

// The numbers are written out so that a new name put in between doesn't shift the others. A new
// one must also be listed in DESCRIBE_ENUM below, which repeats the names by hand.
enum class MerchId
{
    None = 0,
    PlayerHead = 1,
    PlayerHandRight = 2,
    PlayerHandLeft = 3,
    PlayerFootRight = 4,
    PlayerFootLeft = 5,
    PlayerHip = 6
};
DESCRIBE_ENUM(
    MerchId, None, PlayerHead, PlayerHandRight, PlayerHandLeft, PlayerFootRight, PlayerFootLeft, PlayerHip)

class EnumIdMerchDict : public EnumIdObjectDict<MerchId, Ref<Merchandise>>
{
public:
    using Id = MerchId;
    static EnumIdMerchDict* Instance();

    DESCRIBE(EnumIdMerchDict, EnumIdObjectDict, ())
};

// The numbers leave gaps, with the indie game groups from 100 and the medals from 900, so a group
// can be added beside its kin without renumbering.
enum class MerchGroupId
{
    None = 0,
    Cup = 1,
    Drink = 2,
    Food = 3,
    RoomDefault = 99,
    IndieGameChar = 100,
    IndieGameWeapon = 101,
    IndieGamePickup = 102,
    MedalIndieGameDev = 900,
    MedalIndieArtist = 901,
    MedalIndieCook = 902,
    MedalIndieWizard = 903
};
DESCRIBE_ENUM(MerchGroupId, None, Cup, Drink, Food, RoomDefault, IndieGameChar, IndieGameWeapon,
    IndieGamePickup, MedalIndieGameDev, MedalIndieArtist, MedalIndieCook, MedalIndieWizard)

class EnumIdMerchGroupDict : public EnumIdObjectDict<MerchGroupId, Ref<MerchandiseGroup>>
{
public:
    using Id = MerchGroupId;
    static EnumIdMerchGroupDict* Instance();

    DESCRIBE(EnumIdMerchGroupDict, EnumIdObjectDict, ())
};

enum class MerchPlaceTextId
{
    None = 0,
    Add = 100
};
DESCRIBE_ENUM(MerchPlaceTextId, None, Add)

class EnumIdMerchPlaceTextDict : public EnumIdObjectDict<MerchPlaceTextId, LocalizedText>,
                                 public ILocalizedTextsSource
{
public:
    using Id = MerchPlaceTextId;
    static EnumIdMerchPlaceTextDict* Instance();

    // Lets a caller that knows only ILocalizedTextsSource reach these texts without their ids. The
    // vector is returned by value, so adding to it leaves the dictionary as it is.
    std::vector<LocalizedText> GetAllLocalizedTexts() const override { return Values(); }

    DESCRIBE(EnumIdMerchPlaceTextDict, EnumIdObjectDict, ())
};

// These ids lead to a GameEntity, not to a Merchandise, so they can't stand in for a MerchId.
enum class MerchTemplateId
{
    None = 0,
    CupCoffee = 1,
    DecoToolAddHashtag = 100
};
DESCRIBE_ENUM(MerchTemplateId, None, CupCoffee, DecoToolAddHashtag)

class EnumIdMerchTemplateDict : public EnumIdObjectDict<MerchTemplateId, Ref<GameEntity>>
{
public:
    using Id = MerchTemplateId;
    static EnumIdMerchTemplateDict* Instance();

    DESCRIBE(EnumIdMerchTemplateDict, EnumIdObjectDict, ())
};

// Separate from MerchTemplateId, since these templates are SceneObjects and a dictionary holds one
// type of value.
enum class MerchPreviewUiTemplateId
{
    None = 0,
    MaterialHashtag = 1
};
DESCRIBE_ENUM(MerchPreviewUiTemplateId, None, MaterialHashtag)

class EnumIdMerchPreviewUiTemplateDict : public EnumIdObjectDict<MerchPreviewUiTemplateId, Ref<SceneObject>>
{
public:
    using Id = MerchPreviewUiTemplateId;
    static EnumIdMerchPreviewUiTemplateDict* Instance();

    DESCRIBE(EnumIdMerchPreviewUiTemplateDict, EnumIdObjectDict, ())
};

// The same number means different things in different enums: Cup is 1 here and in MerchGroupId,
// while 1 in MerchId is PlayerHead. Being enum classes, they can't be mixed up without a cast.
enum class MerchTitleId
{
    None = 0,
    Cup = 1,
    CannedFood = 2,
    DecoColor = 100,
    DecoPattern = 101
};
DESCRIBE_ENUM(MerchTitleId, None, Cup, CannedFood, DecoColor, DecoPattern)

class EnumIdMerchTitleDict : public EnumIdObjectDict<MerchTitleId, LocalizedText>
{
public:
    using Id = MerchTitleId;
    static EnumIdMerchTitleDict* Instance();

    DESCRIBE(EnumIdMerchTitleDict, EnumIdObjectDict, ())
};

}
