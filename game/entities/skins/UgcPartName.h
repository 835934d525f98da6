// How components say which part of a skin they mean.
#pragma once
#include "game/entities/identity/IdentifierAsset.h"
#include "game/entities/skins/UgcSkin.h"

namespace game {

/// The part of that kind and id; none without a skin.
template<class Part>
Part* FindUgcPart(const UgcSkin* skin, std::string_view id)
{
    if (!skin)
        return nullptr;
    if constexpr (std::is_same_v<Part, UgcColor>)
        return skin->colors->Find(id);
    else if constexpr (std::is_same_v<Part, UgcTexture>)
        return skin->textures->Find(id);
    else if constexpr (std::is_same_v<Part, UgcFloat>)
        return skin->floats->Find(id);
    else if constexpr (std::is_same_v<Part, UgcText>)
        return skin->texts->Find(id);
    else
        return skin->audioClips->Find(id);
}

template<class Part>
Part* FindUgcPart(const UgcSkin* skin, const Ref<IdentifierAsset>& id)
{
    return FindUgcPart<Part>(skin, id ? std::string_view(id->StringId()) : "");
}

/// Base of components that name a part by an asset, or else by a text.
template<class Base>
class NamesUgcPart : public Base
{
public:
    Ref<IdentifierAsset> identifierAsset;
    std::string identifier;

    const std::string& Identifier() const
    {
        return identifierAsset ? identifierAsset->StringId() : identifier;
    }
    void Identifier(const std::string& value)
    {
        identifierAsset = nullptr;
        identifier = value;
    }

    DESCRIBE(NamesUgcPart, Base, (identifierAsset, identifier), ((void(const std::string&))Identifier))
};

/// Base of components that are about one part of one skin.
template<class Part, class Base = Component>
class TargetsUgcPart : public Base
{
public:
    Ref<UgcSkin> skin;
    Ref<IdentifierAsset> identifier;

    /// None where there is no skin, or it lacks the part.
    Part* Target() const { return FindUgcPart<Part>(skin, identifier); }

    DESCRIBE(TargetsUgcPart, Base, (skin, identifier))
};

}
