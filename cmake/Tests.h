// What nearly every test needs, compiled once.
#pragma once
#include "cmake/Standard.h"
#include "tests/support/TestGame.h"
