#include "tests/support/Recorder.h"
