#include "tests/framework/wiring/Diary.h"
