#include "standin/fight/fighters.h"
#include "standin/fight/appearance.h"
#include "standin/fight/blows.h"
#include "standin/fight/ghost.h"
#include "standin/fight/space.h"
#include "tests/game.h"
#include <algorithm>

using namespace space;

// Tori and uke as a mod's rules place them.
struct FightersTest : Game {
    GameRules rules;

    void place(int distance = 100) {
        rules.engagedistance = distance;
        fighters::place(rules);
    }
    static void set(int player, std::initializer_list<int> joints, int state) {
        for (const int joint : joints) set_joint_state(player, joint, state);
    }
    static void setAll(int state) {
        for (int player : {0, 1})
            for (int joint = 0; joint < 20; ++joint) set_joint_state(player, joint, state);
    }
    static void pass(int frames) {
        for (int i = 0; i < frames; ++i) fighters::step();
    }
    static double height(int player, int body = BODYPARTS::HEAD) { return get_body_info(player, body).pos.z; }
    // Tori jumps and kicks uke.
    static void kick() {
        const std::string_view states = "32333323341141233322";
        for (int joint = 0; joint < 20; ++joint) set_joint_state(0, joint, states[joint] - '0');
        pass(100);
    }
    static void expectSame(const fighters::Moment& one, const fighters::Moment& other) {
        for (size_t i = 0; i < one.all.size(); ++i)
            for (int body = 0; body < 21; ++body)
                ASSERT_EQ(one.all[i].bodies[body].pos, other.all[i].bodies[body].pos) << i << " " << body;
    }
};

TEST_F(FightersTest, standFaceToFaceUntilTheyLetGo) {
    place();
    EXPECT_NEAR(get_joint_pos(0, JOINTS::ABS).x, 1, 0.01);
    EXPECT_LT(get_joint_pos(0, JOINTS::ABS).y, get_joint_pos(1, JOINTS::ABS).y);
    EXPECT_GT(get_body_info(0, BODYPARTS::R_HAND).pos.y, get_body_info(0, BODYPARTS::BREAST).pos.y);
    EXPECT_GT(get_body_info(0, BODYPARTS::R_HAND).pos.x, get_body_info(0, BODYPARTS::L_HAND).pos.x);
    pass(500);
    EXPECT_GT(height(0), 1.7);
    EXPECT_EQ(get_player_info(0)->injury, 0);
    EXPECT_EQ(fighters::forbiddenOnFloor(0, false), -1);

    setAll(JOINT_STATE::RELAX);
    pass(500);
    EXPECT_LT(height(0), 0.7);
    EXPECT_NE(fighters::forbiddenOnFloor(0, true), -1);
    for (int body = 0; body < 21; ++body) EXPECT_GT(height(0, body), 0.02) << body;
}

TEST_F(FightersTest, wristsMayTouchTheFloorInSumo) {
    place();
    Body& forearm = fighters::all[0].bodies[BODYPARTS::R_TRICEPS];
    forearm.onFloor = Body::BY_TIP;
    EXPECT_EQ(fighters::forbiddenOnFloor(0, true), -1);
    EXPECT_EQ(fighters::forbiddenOnFloor(0, false), BODYPARTS::R_TRICEPS);

    for (const int joint : {JOINTS::R_ELBOW, JOINTS::R_WRIST}) dismember_joint(0, joint);
    for (const bool onItsWrist : {true, false}) {
        set_body_rotation(0, BODYPARTS::R_TRICEPS, 0, onItsWrist ? -90 : 90, 0);
        set_body_pos(0, BODYPARTS::R_TRICEPS, 5, 5, 0.14);
        pass(1);
        EXPECT_EQ(forearm.onFloor, onItsWrist ? Body::BY_TIP : Body::LYING);
    }
}

TEST_F(FightersTest, straightLegsLift) {
    place(400);
    set(0, {JOINTS::R_KNEE, JOINTS::L_KNEE}, JOINT_STATE::FORWARD);
    set(0, {JOINTS::R_HIP, JOINTS::L_HIP, JOINTS::R_ANKLE, JOINTS::L_ANKLE}, JOINT_STATE::BACK);
    double highest = 0;
    for (int i = 0; i < 30; ++i, pass(1)) highest = std::max(highest, height(0));
    EXPECT_GT(highest, 1.85);
}

TEST_F(FightersTest, theSameHappensAgain) {
    place();
    kick();
    const fighters::Moment first = fighters::moment();
    place();
    kick();
    expectSame(first, fighters::moment());

    pass(20);
    const fighters::Moment later = fighters::moment();
    fighters::restore(first);
    const fighters::Moment foreseen = ghost::ahead(20).back();
    expectSame(first, fighters::moment());
    expectSame(later, foreseen);
    pass(20);
    expectSame(later, fighters::moment());
}

TEST_F(FightersTest, blowsHurt) {
    place();
    kick();
    EXPECT_GT(get_player_info(1)->injury, 100);
    EXPECT_GT(get_score(0), get_score(1));
    EXPECT_FALSE(fighters::blows.empty());
    EXPECT_FALSE(get_active_bloods().empty());
    const Blow blow = fighters::blows.front();
    EXPECT_GE(get_body_on_frame_info(blow.player, blow.body, blow.frame).damage, blow.damage);
    EXPECT_GT(get_body_bruise(blow.player, blow.body), 0);

    const auto anyTorn = [] { return std::ranges::any_of(fighters::all[1].joints, &Joint::dismembered); };
    EXPECT_TRUE(anyTorn());
    rules.dismemberment = 0;
    place();
    EXPECT_FALSE(anyTorn());
    EXPECT_EQ(get_player_info(1)->injury, 0);
    rules.fracture = 1;
    place();
    kick();
    EXPECT_FALSE(anyTorn());
    EXPECT_TRUE(std::ranges::any_of(fighters::all[1].joints, &Joint::fractured));
}

TEST_F(FightersTest, whatStaysJammedHurtsOnce) {
    place(400);
    const auto touch = [](int frames) {
        const double before = get_player_info(1)->injury;
        for (int i = 0; i < frames; ++i) {
            ++fighters::frame;
            blows::part();
            blows::strike({BODYPARTS::R_HAND, 21 + BODYPARTS::CHEST, {}, 15, 4, 0});
        }
        return get_player_info(1)->injury - before;
    };
    EXPECT_GT(touch(10), 0);
    EXPECT_EQ(touch(100), 0);
    pass(10);
    EXPECT_GT(touch(1), 0);
}

TEST_F(FightersTest, aTornHeadFallsOff) {
    place(400);
    dismember_joint(0, JOINTS::NECK);
    pass(200);
    EXPECT_LT(height(0), 0.2);
    EXPECT_GT(height(0, BODYPARTS::BREAST), 1.2);
}

TEST_F(FightersTest, handsHoldOnToWhatTheyTouch) {
    place(20);
    const auto gap = [] {
        return length(get_body_info(0, 11).pos - get_body_info(1, fighters::all[0].holds[0].id).pos);
    };
    set_grip_info(0, BODYPARTS::R_HAND, 1);
    set(0, {JOINTS::R_ELBOW}, JOINT_STATE::FORWARD);
    for (int i = 0; i < 100 && get_grip_lock(0, BODYPARTS::R_HAND).player < 0; ++i) pass(1);
    ASSERT_EQ(get_grip_lock(0, BODYPARTS::R_HAND).player, 1);
    const double held = gap();
    setAll(JOINT_STATE::RELAX);
    pass(100);
    EXPECT_NEAR(gap(), held, 0.03);
    set_grip_info(0, BODYPARTS::R_HAND, 0);
    pass(1);
    EXPECT_EQ(get_grip_lock(0, BODYPARTS::R_HAND).player, -1);

    set_grip_info(0, BODYPARTS::R_HAND, 1);
    fighters::rules.grabmode = fighters::rules.tearthreshold = 1;
    pass(20);
    EXPECT_EQ(get_grip_info(0, BODYPARTS::R_HAND), 0);
}

TEST_F(FightersTest, whatAJourneySetsStays) {
    place();
    fighters::Pins& tori = fighters::pins[0];
    tori.joints.fill(Vector3Base{1, 19.9, 0});
    tori.bodies[0] = {0, 7.5, 0.5};
    tori.speeds[3] = {0, 60, 0};
    tori.score = 12;
    tori.torn[2] = true;
    fighters::objectPins.resize(3);
    fighters::objectPins[2] = {4, 5, 6};
    fighters::show();
    const fighters::Moment before = fighters::moment();
    for (const auto& next : {+[] { pass(50); }, +[] { fighters::place(fighters::rules); }}) {
        next();
        EXPECT_EQ(get_joint_pos(0, 7), (Vector3Base{1, 19.9, 0}));
        EXPECT_EQ(get_body_info(0, 0).pos, (Vector3Base{0, 7.5, 0.5}));
        EXPECT_EQ(get_body_linear_vel(0, 3).y, 60);
        EXPECT_EQ(get_obj_pos(2), (Vector3Base{4, 5, 6}));
        EXPECT_GT(height(1), 1.7);
    }
    EXPECT_EQ(get_score(0), 0);
    EXPECT_FALSE(get_joint_dismember(0, 2));
    set_body_pos(0, 0, 1, 2, 3);
    EXPECT_EQ(get_body_info(0, 0).pos, (Vector3Base{1, 2, 3}));
    fighters::restore(before);
    EXPECT_NE(get_body_info(0, 0).pos, (Vector3Base{0, 7.5, 0.5}));
}

TEST_F(FightersTest, joints) {
    place();
    EXPECT_EQ(get_joint_info(0, 5).name, "RIGHT SHOULDER");
    EXPECT_EQ(get_joint_info(0, 5).screen_state, "Holding");
    EXPECT_EQ(get_joint_state_name(JOINTS::L_KNEE, JOINT_STATE::FORWARD), "Extending");
    EXPECT_EQ(get_body_info(0, 18).name, "R_LEG");
    set_joint_state(0, 5, JOINT_STATE::FORWARD);
    set_joint_state(0, 5, 7);
    EXPECT_EQ(get_joint_info(0, 5).state, JOINT_STATE::FORWARD);
    undo_move_changes();
    EXPECT_EQ(get_joint_info(0, 5).state, JOINT_STATE::HOLD);
    EXPECT_FALSE(get_player_info(2));
    EXPECT_THROW(set_joint_state(2, 0, 1), ScriptError);
    EXPECT_THROW(set_joint_state(-1, 0, 1), ScriptError);
    EXPECT_THROW(get_joint_fracture(0, -1), ScriptError);
    EXPECT_THROW(get_body_info(0, 21), ScriptError);
    EXPECT_THROW(get_grip_info(0, 3), ScriptError);
}

TEST_F(FightersTest, places) {
    rules.numplayers = 3;
    rules.engageplayerpos = "-10,-21,1,0,8,1,0,0,0";
    rules.engageplayerrot = "0,0,90";
    place();
    ASSERT_EQ(fighters::all.size(), 3u);
    const Vector3Base tori = get_joint_pos(0, JOINTS::ABS);
    EXPECT_NEAR(tori.x, -9, 0.1);
    EXPECT_NEAR(tori.y, -21.1, 0.1);
    EXPECT_LT(get_body_info(0, BODYPARTS::HEAD).rot.r5, 0.1); // he looks along x
    EXPECT_GT(height(0), 2.7);
}

TEST_F(FightersTest, objectsOfAMod) {
    // As the world builder writes them, with what players make of such a file.
    fighters::setObjects({"gravity 0 0 -9.82", "env_obj 1", "    shape box", "    pos 1 -0.1 0.5", "    color 0 0 1 1",
                          "    rot 0 0 0", "    sides 6 6 1", "    material steel", "    mass 0.1", "    flag 8",
                          "#END 1", "    pos 9 9 9", "", "env_obj 3", "    shape sphere", "    pos 1 8 5",
                          "    sides 0.5", "    mass x", "    flag 99999999999999"});
    rules.engageheight = 100;
    place();
    ASSERT_EQ(fighters::objects.size(), 3u);
    EXPECT_EQ(get_obj_shape(2), ODEBodyShapeType::BODY_SPHERE);
    pass(200);
    EXPECT_EQ(get_obj_pos(0), (Vector3Base{1, -0.1, 0.5}));
    EXPECT_NEAR(get_obj_pos(2).z, 0.5, 0.02);
    EXPECT_GT(height(0), 2.6); // he stands on the box
    set_obj_color(7, 1, 1, 1, 1);
    EXPECT_EQ(get_obj_pos(7), Vector3Base{});
    place();
    EXPECT_EQ(get_obj_pos(2).z, 5);
    set_obj_bounce(2, 0.8);
    pass(150);
    EXPECT_GT(get_obj_pos(2).z, 2);

    fighters::setObjects({"env_obj 1", "shape sphere", "sides 1e300"});
    place();
    pass(5);
    EXPECT_TRUE(std::isfinite(height(0)));
}

TEST_F(FightersTest, wearTheirCustoms) {
    folder::write("custom/ann/item.dat",
                  "FORCOL 0;0 12\r\nRELCOL 0;0 0\nGRADCOL1 0;0 999\nBODCOL 0;0 0 1 5\nBODCOL 0;\n"
                  "TEXBODY 0; 0 1 x\nEFFECT3 0; 1 2 7 0.5\nEFFECT1 0; 0 2\nEFFECT9 0; 1 1\n"
                  "FLAME4 0; 1 -2 99999999999\nFLAME\nnonsense\nOBJ0 0; 1 33 200 0 1 0 0\nOBJ1 0; 0\n"
                  "OBJJOINT0 0; 1 5 255 0 0 1 0\nOBJJOINT20 0; 1\nOBJ 0; 1\nOBJ99999999999 0; 1\n"
                  "TRAIL3 0; 26\nTRAIL9 0; 5\nHAIR 0; 3 1\nHAIR 0; 99 1\nHAIR 0; -1\n");
    set_joint_color(0, 3, 4);
    load_player(0, "Ann");
    const Look& look = looks::of(0);
    EXPECT_EQ(get_joint_colors(0, 19).force, 12);
    EXPECT_EQ(get_joint_colors(0, 19).relax, 0);
    EXPECT_EQ(look.gradientPrimary, 0);
    EXPECT_EQ(look.textures[0], "custom/ann/head.tga");
    EXPECT_EQ(look.textures[1] + look.textures[2], "");
    EXPECT_EQ(look.effects[Look::HEAD].glowColor, 7);
    EXPECT_EQ(look.effects[Look::RELAX].id, 0);
    EXPECT_EQ(get_flame_setting(0, 0, 1), -2);
    EXPECT_TRUE(look.trails[BodyTrail::RIGHT_LEG]);
    EXPECT_EQ(look.hair[3][1], 1);
    ASSERT_EQ(look.models.size(), 2u);
    EXPECT_EQ(look.models.at(0).file, "custom/ann/head");
    EXPECT_EQ(look.models.at(Look::firstJoint).file, "custom/ann/j_neck");
    EXPECT_TRUE(look.models.at(Look::firstJoint).partless);
    for (const char* name : {"Eve", "../ann", "", "a/b"}) {
        load_player(0, name);
        EXPECT_EQ(get_joint_colors(0, 0).force, 0) << name;
    }
    EXPECT_THROW(set_torso_color(0, COLORS::NUM_COLORS), ScriptError);
    EXPECT_THROW(get_flame_setting(0, 5, 0), ScriptError);
}

TEST_F(FightersTest, raysMeetWhatScriptsPlaced) {
    const int ball = *create_raycast_body(ODEBodyShapeType::BODY_SPHERE, {0, 5, 0}, {1, 0, 0});
    const int wall = *create_raycast_body(ODEBodyShapeType::BODY_BOX, {0, 9, 0}, {4, 0.5, 1}, {0, 0, 90});
    const auto hit = shoot_ray({0, 0, 0}, {0, 20, 0});
    ASSERT_TRUE(hit);
    EXPECT_EQ(hit->body, ball);
    EXPECT_DOUBLE_EQ(hit->distance, 4);
    EXPECT_NEAR(shoot_ray({0, 0, 0}, {0, 20, 0}, {ball})->distance, 7, 1e-9);
    EXPECT_FALSE(shoot_ray({0, 0, 0}, {0, 3, 0}));
    destroy_raycast_body(ball);
    set_raycast_body_pos(wall, {0, 0, 9});
    EXPECT_FALSE(shoot_ray({0, 0, 0}, {0, 20, 0}));
    EXPECT_FALSE(create_raycast_body(7, {}, {}));
}
