// What every part of the framework may count on.
#pragma once
#include "engine/core/Component.h"
#include "engine/core/Copy.h"
#include "engine/core/Send.h"
#include "engine/core/Transform.h"
#include "engine/data/Asset.h"
#include "engine/maths/Numbers.h"
#include "engine/maths/Random.h"
#include "engine/system/Clock.h"
#include "engine/system/Log.h"
#include "engine/text/Format.h"
#include "engine/text/Strings.h"

namespace framework {

using namespace engine;

}
