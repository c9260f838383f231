#include "client/touch/internal.h"

void MVHud::spawnCameraButtons() {}
