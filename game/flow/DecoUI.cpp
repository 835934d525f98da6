#include "game/flow/StoryGameUiLocator.h"
