#pragma once
#include "framework/languages/LocalizedText.h"
#include "game/Game.h"

namespace game {

/// An id that designers can point at: it is the asset's name.
class IdentifierAsset : public DataAsset
{
public:
    LocalizedText title, description; ///< May stay empty.

    const std::string& StringId() const { return Name(); }
    std::string ToString() const override { return Name(); }
    static std::string GetStringIdWithFallback(
        const IdentifierAsset* identifier, std::string_view fallback = {})
    {
        return identifier ? identifier->Name() : std::string(fallback);
    }

    DESCRIBE(IdentifierAsset, DataAsset, (title, description), (StringId))
};

}
