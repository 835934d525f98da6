#pragma once
#include "engine/core/Component.h"

namespace engine {

/// Where menus get their directions and buttons from; another component of this kind beside the input module
/// replaces it.
class InputSource : public Component
{
public:
    virtual float GetAxisRaw(std::string_view name) const;
    virtual bool GetButtonDown(std::string_view name) const;

    DESCRIBE(InputSource, Component, ())
};

}
