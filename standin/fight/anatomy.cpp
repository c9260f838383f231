#include "standin/fight/anatomy.h"
#include "engine/world.h"
#include "standin/fight/space.h"

// Tables stay tables:
// clang-format off
using namespace ODEBodyShapeType;

const std::array<anatomy::Part, 21> anatomy::parts = {{
    {"HEAD",      BODY_SPHERE,   {0.144, 0.144, 0.144},    {0, 0, 1.8648},          5},
    {"BREAST",    BODY_BOX,      {0.144, 0.072, 0.216},    {0, 0.036, 1.5408},      7},
    {"CHEST",     BODY_BOX,      {0.36, 0.108, 0.144},     {0, 0.036, 1.3608},      8},
    {"STOMACH",   BODY_BOX,      {0.252, 0.144, 0.108},    {0, 0.072, 1.2168},      7},
    {"GROIN",     BODY_BOX,      {0.144, 0.108, 0.144},    {0, 0.108, 1.0728},      7},
    {"R_PECS",    BODY_BOX,      {0.144, 0.108, 0.144},    {-0.18, 0.036, 1.5048},  4},
    {"R_BICEPS",  BODY_BOX,      {0.288, 0.144, 0.144},    {-0.396, 0.036, 1.6128}, 2.5},
    {"R_TRICEPS", BODY_BOX,      {0.288, 0.072, 0.072},    {-0.684, 0.036, 1.6128}, 2},
    {"L_PECS",    BODY_BOX,      {0.144, 0.108, 0.144},    {0.18, 0.036, 1.5048},   4},
    {"L_BICEPS",  BODY_BOX,      {0.288, 0.144, 0.144},    {0.396, 0.036, 1.6128},  2.5},
    {"L_TRICEPS", BODY_BOX,      {0.288, 0.072, 0.072},    {0.684, 0.036, 1.6128},  2},
    {"R_HAND",    BODY_BOX,      {0.1584, 0.1584, 0.1584}, {-0.972, 0, 1.6128},     1},
    {"L_HAND",    BODY_BOX,      {0.1584, 0.1584, 0.1584}, {0.972, 0, 1.6128},      1},
    {"R_BUTT",    BODY_BOX,      {0.072, 0.072, 0.072},    {-0.144, 0.108, 1.0008}, 3},
    {"L_BUTT",    BODY_BOX,      {0.072, 0.072, 0.072},    {0.144, 0.108, 1.0008},  3},
    {"R_THIGH",   BODY_CYLINDER, {0.0864, 0.216, 0},       {-0.144, 0.108, 0.7488}, 7},
    {"L_THIGH",   BODY_CYLINDER, {0.0864, 0.216, 0},       {0.144, 0.108, 0.7488},  7},
    {"L_LEG",     BODY_CYLINDER, {0.0936, 0.216, 0},       {0.144, 0.108, 0.3168},  4},
    {"R_LEG",     BODY_CYLINDER, {0.0936, 0.216, 0},       {-0.144, 0.108, 0.3168}, 4},
    {"R_FOOT",    BODY_BOX,      {0.144, 0.36, 0.0576},    {-0.144, 0.036, 0.0288}, 2},
    {"L_FOOT",    BODY_BOX,      {0.144, 0.36, 0.0576},    {0.144, 0.036, 0.0288},  2},
}};

using namespace BODYPARTS;

const std::array<anatomy::Hinge, 20> anatomy::hinges = {{
    {"NECK",           BREAST,    HEAD,      {0, 0.036, 1.7568},       {-1, 0, 0},      -45,  45,  -10,   0.0792, "Raising",        "Lowering"},
    {"CHEST",          CHEST,     BREAST,    {0, 0.036, 1.4328},       {0, 0, -1},      -45,  45,  0,     0.1296, "Right Rotating", "Left Rotating"},
    {"LUMBAR",         STOMACH,   CHEST,     {0, 0.072, 1.2888},       {0, -1, 0},      -40,  40,  0,     0.1152, "Right Bending",  "Left Bending"},
    {"ABS",            GROIN,     STOMACH,   {0, 0.108, 1.1448},       {1, 0, 0},       -35,  60,  10,    0.1008, "Contracting",    "Extending"},
    {"RIGHT PECS",     BREAST,    R_PECS,    {-0.108, 0, 1.5408},      {0, 0, -1},      -110, 30,  -65,   0.1296, "Extending",      "Contracting"},
    {"RIGHT SHOULDER", R_PECS,    R_BICEPS,  {-0.252, 0.036, 1.6128},  {0, 1, 0},       -85,  80,  -50,   0.1296, "Raising",        "Lowering"},
    {"RIGHT ELBOW",    R_BICEPS,  R_TRICEPS, {-0.54, 0.036, 1.6128},   {0, -0.8, -0.6}, -140, 0,   -110,  0.1152, "Extending",      "Contracting"},
    {"LEFT PECS",      BREAST,    L_PECS,    {0.108, 0, 1.5408},       {0, 0, 1},       -110, 30,  -65,   0.1296, "Extending",      "Contracting"},
    {"LEFT SHOULDER",  L_PECS,    L_BICEPS,  {0.252, 0.036, 1.6128},   {0, -1, 0},      -85,  80,  -50,   0.1296, "Raising",        "Lowering"},
    {"LEFT ELBOW",     L_BICEPS,  L_TRICEPS, {0.54, 0.036, 1.6128},    {0, 0.8, 0.6},   -140, 0,   -110,  0.1152, "Extending",      "Contracting"},
    {"RIGHT WRIST",    R_TRICEPS, R_HAND,    {-0.864, 0.036, 1.6128},  {0, -0.8, -0.6}, -60,  60,  0,     0.0792, "Extending",      "Contracting"},
    {"LEFT WRIST",     L_TRICEPS, L_HAND,    {0.864, 0.036, 1.6128},   {0, 0.8, 0.6},   -60,  60,  0,     0.0792, "Extending",      "Contracting"},
    {"RIGHT GLUTE",    GROIN,     R_BUTT,    {-0.072, 0.18, 1.044},    {0, -1, 0},      -50,  20,  0,     0.1152, "Contracting",    "Extending"},
    {"LEFT GLUTE",     GROIN,     L_BUTT,    {0.072, 0.18, 1.044},     {0, 1, 0},       -50,  20,  0,     0.1152, "Contracting",    "Extending"},
    {"RIGHT HIP",      R_BUTT,    R_THIGH,   {-0.1512, 0.108, 0.9648}, {-1, 0, 0},      -35,  115, 0,     0.1152, "Contracting",    "Extending"},
    {"LEFT HIP",       L_BUTT,    L_THIGH,   {0.1512, 0.108, 0.9648},  {-1, 0, 0},      -35,  115, 31.78, 0.1152, "Contracting",    "Extending"},
    {"RIGHT KNEE",     R_THIGH,   R_LEG,     {-0.144, 0.108, 0.5328},  {-1, 0, 0},      -135, 0,   -28,   0.1008, "Extending",      "Contracting"},
    {"LEFT KNEE",      L_THIGH,   L_LEG,     {0.144, 0.108, 0.5328},   {-1, 0, 0},      -135, 0,   -28,   0.1008, "Extending",      "Contracting"},
    {"RIGHT ANKLE",    R_LEG,     R_FOOT,    {-0.144, 0.144, 0.1368},  {-1, 0, 0},      -45,  35,  28,    0.0792, "Contracting",    "Extending"},
    {"LEFT ANKLE",     L_LEG,     L_FOOT,    {0.144, 0.144, 0.1368},   {-1, 0, 0},      -45,  35,  -3.78, 0.0792, "Contracting",    "Extending"},
}};
// clang-format on

const std::array<int, 20> anatomy::fromGroin = {3, 2, 1, 0, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 16, 17, 18, 19};

Vector3Base anatomy::Hinge::parentPoint() const { return space::operator-(pos, parts[parent].pos); }
Vector3Base anatomy::Hinge::childPoint() const { return space::operator-(pos, parts[child].pos); }
