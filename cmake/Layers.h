// What the layers above the engine need in nearly every file, compiled once.
#pragma once
#include "cmake/Standard.h"
#include "framework/Framework.h"
