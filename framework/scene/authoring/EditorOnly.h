#pragma once
#include "framework/Framework.h"

namespace framework {

/// Toolbox: Base of components that hold settings for an editor, and are gone as soon as their object wakes
/// in the game.
class EditorOnly : public Component
{
public:
    void OnCreate() override { Destroy(this); }

    DESCRIBE(EditorOnly, Component, ())
};

/// Stored assets keep their names in the running game.
class NameUtilities
{
public:
    static void RenameAssetSafely(Asset*, std::string_view) {}
};

}
