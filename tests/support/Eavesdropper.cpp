#include "tests/support/Eavesdropper.h"
