#include "standin/fight/fighters.h"
#include "standin/fight/numbers.h"

std::vector<Object> fighters::readObjects(const std::vector<std::string>& modLines) { return {}; }
