#include "standin/fight/match.h"

void match::draw() {}
