#include "standin/fight/anatomy.h"
#include "engine/world.h"
#include "standin/fight/space.h"

// Tables stay tables:
// clang-format off
using namespace ODEBodyShapeType;

const std::array<anatomy::Part, 21> anatomy::parts = {{
    {"HEAD",      BODY_SPHERE,   {0.155, 0.155, 0.155}, {0, 0.02, 1.83},      5},
    {"BREAST",    BODY_BOX,      {0.28, 0.20, 0.19},    {0, 0, 1.52},         9},
    {"CHEST",     BODY_BOX,      {0.31, 0.18, 0.11},    {0, 0, 1.36},         6},
    {"STOMACH",   BODY_BOX,      {0.28, 0.17, 0.11},    {0, 0, 1.235},        6},
    {"GROIN",     BODY_BOX,      {0.16, 0.17, 0.15},    {0, 0, 1.09},         7},
    {"R_PECS",    BODY_BOX,      {0.13, 0.18, 0.16},    {0.19, 0, 1.54},      3},
    {"R_BICEPS",  BODY_BOX,      {0.11, 0.11, 0.28},    {0.29, 0, 1.38},      2.5},
    {"R_TRICEPS", BODY_BOX,      {0.09, 0.09, 0.26},    {0.29, 0, 1.05},      2},
    {"L_PECS",    BODY_BOX,      {0.13, 0.18, 0.16},    {-0.19, 0, 1.54},     3},
    {"L_BICEPS",  BODY_BOX,      {0.11, 0.11, 0.28},    {-0.29, 0, 1.38},     2.5},
    {"L_TRICEPS", BODY_BOX,      {0.09, 0.09, 0.26},    {-0.29, 0, 1.05},     2},
    {"R_HAND",    BODY_BOX,      {0.09, 0.12, 0.13},    {0.29, 0, 0.82},      1},
    {"L_HAND",    BODY_BOX,      {0.09, 0.12, 0.13},    {-0.29, 0, 0.82},     1},
    {"R_BUTT",    BODY_BOX,      {0.13, 0.19, 0.16},    {0.13, -0.01, 1.06},  4},
    {"L_BUTT",    BODY_BOX,      {0.13, 0.19, 0.16},    {-0.13, -0.01, 1.06}, 4},
    {"R_THIGH",   BODY_CYLINDER, {0.08, 0.25, 0},       {0.14, 0, 0.775},     7},
    {"L_THIGH",   BODY_CYLINDER, {0.08, 0.25, 0},       {-0.14, 0, 0.775},    7},
    {"L_LEG",     BODY_CYLINDER, {0.06, 0.29, 0},       {-0.14, 0, 0.345},    4},
    {"R_LEG",     BODY_CYLINDER, {0.06, 0.29, 0},       {0.14, 0, 0.345},     4},
    {"R_FOOT",    BODY_BOX,      {0.13, 0.32, 0.08},    {0.14, 0.07, 0.04},   2},
    {"L_FOOT",    BODY_BOX,      {0.13, 0.32, 0.08},    {-0.14, 0.07, 0.04},  2},
}};

using namespace BODYPARTS;

const std::array<anatomy::Hinge, 20> anatomy::hinges = {{
    {"NECK",           BREAST,    HEAD,      {0, 0, 1.65},        {1, 0, 0},        -45, 45, -10,  0.065, 900, "Raising", "Lowering"},
    {"CHEST",          CHEST,     BREAST,    {0, 0.03, 1.42},     {0, 0, -1},       -45, 45, 0,    0.085, 900, "Right Rotating", "Left Rotating"},
    {"LUMBAR",         STOMACH,   CHEST,     {0, 0.03, 1.30},     {0, 1, 0},        -40, 40, 0,    0.085, 900, "Right Bending", "Left Bending"},
    {"ABS",            GROIN,     STOMACH,   {0, 0.03, 1.17},     {-1, 0, 0},       -35, 60, 10,   0.085, 900, "Contracting", "Extending"},
    {"RIGHT PECS",     BREAST,    R_PECS,    {0.13, 0.03, 1.54},  {0, 0, -1},       -110, 30, -70, 0.085, 900, "Extending", "Contracting"},
    {"RIGHT SHOULDER", R_PECS,    R_BICEPS,  {0.29, 0, 1.55},     {0, -1, 0},       0, 160, 45,    0.085, 900, "Raising", "Lowering"},
    {"RIGHT ELBOW",    R_BICEPS,  R_TRICEPS, {0.29, 0, 1.21},     {-0.8, 0.6, 0},   -140, 0, -95,  0.07, 900,  "Extending", "Contracting"},
    {"LEFT PECS",      BREAST,    L_PECS,    {-0.13, 0.03, 1.54}, {0, 0, 1},        -110, 30, -70, 0.085, 900, "Extending", "Contracting"},
    {"LEFT SHOULDER",  L_PECS,    L_BICEPS,  {-0.29, 0, 1.55},    {0, 1, 0},        0, 160, 45,    0.085, 900, "Raising", "Lowering"},
    {"LEFT ELBOW",     L_BICEPS,  L_TRICEPS, {-0.29, 0, 1.21},    {-0.8, -0.6, 0},  -140, 0, -95,  0.07, 900,  "Extending", "Contracting"},
    {"RIGHT WRIST",    R_TRICEPS, R_HAND,    {0.29, 0, 0.90},     {-0.8, 0.6, 0},   -60, 60, 0,    0.055, 900, "Extending", "Contracting"},
    {"LEFT WRIST",     L_TRICEPS, L_HAND,    {-0.29, 0, 0.90},    {-0.8, -0.6, 0},  -60, 60, 0,    0.055, 900, "Extending", "Contracting"},
    {"RIGHT GLUTE",    GROIN,     R_BUTT,    {0.08, 0.04, 1.07},  {0, 1, 0},        -50, 20, 0,    0.085, 900, "Contracting", "Extending"},
    {"LEFT GLUTE",     GROIN,     L_BUTT,    {-0.08, 0.04, 1.07}, {0, -1, 0},       -50, 20, 0,    0.085, 900, "Contracting", "Extending"},
    {"RIGHT HIP",      R_BUTT,    R_THIGH,   {0.14, 0, 0.98},     {1, 0, 0},        -35, 115, 0,   0.095, 900, "Contracting", "Extending"},
    {"LEFT HIP",       L_BUTT,    L_THIGH,   {-0.14, 0, 0.98},    {1, 0, 0},        -35, 115, 28,  0.095, 900, "Contracting", "Extending"},
    {"RIGHT KNEE",     R_THIGH,   R_LEG,     {0.14, 0, 0.56},     {1, 0, 0},        -135, 0, -28,  0.08, 900,  "Extending", "Contracting"},
    {"LEFT KNEE",      L_THIGH,   L_LEG,     {-0.14, 0, 0.56},    {1, 0, 0},        -135, 0, -28,  0.08, 900,  "Extending", "Contracting"},
    {"RIGHT ANKLE",    R_LEG,     R_FOOT,    {0.14, 0, 0.12},     {1, 0, 0},        -45, 35, 28,   0.06, 900,  "Contracting", "Extending"},
    {"LEFT ANKLE",     L_LEG,     L_FOOT,    {-0.14, 0, 0.12},    {1, 0, 0},        -45, 35, 0,    0.06, 900,  "Contracting", "Extending"},
}};
// clang-format on

const std::array<int, 20> anatomy::fromGroin = {3, 2, 1, 0, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 16, 17, 18, 19};

Vector3Base anatomy::Hinge::parentPoint() const { return space::operator-(pos, parts[parent].pos); }
Vector3Base anatomy::Hinge::childPoint() const { return space::operator-(pos, parts[child].pos); }
