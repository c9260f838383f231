#include "engine/scripts.h"

void start_client() {}
