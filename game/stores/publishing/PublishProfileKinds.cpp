// The sides of a build that a profile can describe. Applying them is the business of whoever makes that
// build.
#include "game/stores/publishing/PublishProfile.h"

namespace game {

/// Toolbox.
class PublishProfileAppId : public PublishProfile
{
    // The list is empty because this kind adds no fields to PublishProfile; it differs by its type
    // alone.
    DESCRIBE(PublishProfileAppId, PublishProfile, ())
};

/// Toolbox.
class PublishProfileIcons : public PublishProfile
{
    DESCRIBE(PublishProfileIcons, PublishProfile, ())
};

/// Toolbox.
class PublishProfileScriptingDefineSymbols : public PublishProfile
{
    DESCRIBE(PublishProfileScriptingDefineSymbols, PublishProfile, ())
};

/// Toolbox.
class PublishProfileNs : public PublishProfile
{
    DESCRIBE(PublishProfileNs, PublishProfile, ())
};

/// Toolbox.
class PublishProfileBasicNames : public PublishProfile
{
public:
    std::string companyName, productName; ///< Empty: as it is.

    DESCRIBE(PublishProfileBasicNames, PublishProfile, (companyName, productName))
};

/// Toolbox.
class PublishProfileCompiler : public PublishProfile
{
public:
    std::string comment;

    DESCRIBE(PublishProfileCompiler, PublishProfile, (comment))
};

/// Toolbox.
class PublishProfilePS4 : public PublishProfile
{
public:
    enum class EnterButtonAssignment
    {
        CircleButton = 0,
        CrossButton = 1,
        SystemDefined = 2
    };
    enum class AppCategory
    {
        Application = 0,
        Patch = 1,
        Remaster = 2
    };

    DESCRIBE(PublishProfilePS4, PublishProfile, ())
};

/// Toolbox: Fields of other assets that have other values in this build.
class PublishProfileSerializedProperties : public PublishProfile
{
public:
    // One change: the path says which field, the value what it becomes. The braces give an entry
    // that was just added a defined value, such as 0, false or an empty text.
    template<class T>
    struct BasePropertyModifier
    {
        std::string propertyPath;
        T value{};

        DESCRIBE(BasePropertyModifier, void, (propertyPath, value))
    };
    // This and the next three give each value type a named struct of its own, with nothing added
    // to path and value.
    struct IntPropertyModifier : BasePropertyModifier<int>
    {
        DESCRIBE(IntPropertyModifier, BasePropertyModifier<int>, ())
    };
    struct BoolPropertyModifier : BasePropertyModifier<bool>
    {
        DESCRIBE(BoolPropertyModifier, BasePropertyModifier<bool>, ())
    };
    struct FloatPropertyModifier : BasePropertyModifier<float>
    {
        DESCRIBE(FloatPropertyModifier, BasePropertyModifier<float>, ())
    };
    struct StringPropertyModifier : BasePropertyModifier<std::string>
    {
        DESCRIBE(StringPropertyModifier, BasePropertyModifier<std::string>, ())
    };
    // The changes to one target, split by type because a vector holds a single type of value. An
    // asset that needs another number and another text has one entry in ints and one in strings,
    // both under the same target.
    struct PropertyModifierGroup
    {
        Ref<EngineObject> target;
        std::vector<IntPropertyModifier> ints;
        std::vector<BoolPropertyModifier> bools;
        std::vector<FloatPropertyModifier> floats;
        std::vector<StringPropertyModifier> strings;

        DESCRIBE(PropertyModifierGroup, void, (target, ints, bools, floats, strings))
    };

    std::vector<PropertyModifierGroup> propertyModifierGroups;

    DESCRIBE(PublishProfileSerializedProperties, PublishProfile, (propertyModifierGroups))
};

/// Toolbox: Which sheets of sprites go into this build.
class PublishProfileSpriteAtlas : public PublishProfile
{
public:
    // Three states, because "leave it alone" must be distinct from "switch it off": NotSet is -1,
    // while False is 0.
    enum class BoolSetMethod
    {
        NotSet = -1,
        False = 0,
        True = 1
    };
    struct SpriteAtlasProfile
    {
        // The two settings below hold for every atlas in this list; atlases that need different
        // settings go into separate entries.
        std::vector<Ref<Asset>> spriteAtlases;
        BoolSetMethod includeInBuild = BoolSetMethod::True;
        // By default an entry asks for its atlases to be included and says nothing about their
        // masters.
        BoolSetMethod masterIncludeInBuild = BoolSetMethod::NotSet;

        DESCRIBE(SpriteAtlasProfile, void, (spriteAtlases, includeInBuild, masterIncludeInBuild))
    };

    std::vector<SpriteAtlasProfile> spriteAtlasProfiles;

    DESCRIBE(PublishProfileSpriteAtlas, PublishProfile, (spriteAtlasProfiles))
};
// Written by hand, so a value added to the enum must be added here too.
DESCRIBE_ENUM(PublishProfileSpriteAtlas::BoolSetMethod, NotSet, False, True)

}
