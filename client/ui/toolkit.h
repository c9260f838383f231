#pragma once
// All that a screen is built with:
//
//     element.h      elements: boxes, buttons, texts, fields, lists
//     look.h         their colours, sizes and places; the layers, the window, the pointer
//     element3d.h    things of the 3D scene, in the fighting world or in an element
//     tween.h        easing
//     helpers.h      commands, texts, colours, sorting
#include "client/base/helpers.h"
#include "client/ui/element.h"
#include "client/ui/element3d.h"
#include "client/ui/text.h"
#include "client/ui/tween.h"

// Installs the toolkit's hooks, once. It comes before anything that draws a layer, so that the clock, the world's state
// and the window's size are fresh when layers are drawn.
void loadToolkit();
