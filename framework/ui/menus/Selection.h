#pragma once
#include "framework/Framework.h"

namespace framework {

/// Whether devices reach the user interface now.
bool HasUiInput();

/// Makes it what is selected, if there is a user interface. Selections that nobody asked for are mute.
void Select(SceneObject* object, bool isMute = false);

}
