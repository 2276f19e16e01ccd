/*
 * Holds the COMPONENT_TYPE line that goes with COMPONENT in the class.
 */
#include "tests/online/SlowAdvert.h"

COMPONENT_TYPE(SlowAdvert)
