// What every part of the game may count on.
#pragma once
#include "framework/Framework.h"

namespace game {

using namespace framework;

}
