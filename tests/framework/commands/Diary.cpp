#include "tests/framework/commands/Diary.h"
