#include "client/base/helpers.h"
#include "client/ui/maths3d.h"
#include "client/ui/tween.h"
#include "tests/game.h"

TEST(Helpers, texts) {
    EXPECT_EQ(explode("a,,b", ","), (std::vector<std::string>{"a", "", "b"}));
    EXPECT_EQ(explode(",a,", ","), (std::vector<std::string>{"", "a", ""}));
    EXPECT_EQ(explode("aaa", "aa"), (std::vector<std::string>{"a", ""}));
    EXPECT_EQ(explode("", ","), (std::vector<std::string>{""}));
    EXPECT_EQ(table::implode({"", "", "b", ""}, ","), "b,");
    EXPECT_EQ(stripColors("^07<^05Uke^07> 50% %1215 ^x"), "<Uke> 50% 5 ^x");

    const std::tuple<const char*, int, const char*> numbers[] = {{"1234567", 0, "1,234,567"},
                                                                 {"-1234.5", 2, "-1,234.50"},
                                                                 {"1234.559", 2, "1,234.55"},
                                                                 {"999", 0, "999"},
                                                                 {"12", 1, "12.0"},
                                                                 {"none", 2, "none"},
                                                                 {"$1000.25", 0, "$1,000.25"},
                                                                 {"1200.5 TC", 2, "1,200.50 TC"}};
    for (const auto& [number, decimals, text] : numbers) EXPECT_EQ(numberFormat(number, decimals), text);
}

TEST(Helpers, colours) {
    EXPECT_EQ(get_color_from_hex("#ff8000"), (Color{0.99609375, 0.5, 0, 1}));
    EXPECT_EQ(get_color_from_hex("1ff000000").r, 1.99609375);
    EXPECT_EQ(get_color_from_hex("ff8"), (Color{0.99609375, 0, 0, 1}));
    EXPECT_EQ(get_hex_from_color({1, 0.5, 0, 1}), "ff7f00");
}

TEST(Helpers, theLastSortKeyCountsMost) {
    struct Friend {
        std::string name;
        bool online;
        double reward;
    };
    const std::vector<Friend> friends = {{"bob", false, 0}, {"Ann", true, 5}, {"cid", true, 0}, {"Dan", false, -2}};
    const auto names = [](const std::vector<Friend>& sorted) {
        std::string all;
        for (const auto& f : sorted) all += f.name[0];
        return all;
    };
    EXPECT_EQ(names(table::qsort(friends, {{&Friend::name}, {&Friend::online, SORT_DESCENDING}})), "AcbD");
    EXPECT_EQ(names(table::qsort(friends, {{&Friend::reward, SORT_DESCENDING}})), "ADbc"); // zeros last, as they stood
    EXPECT_EQ(names(table::qsort(friends, {{&Friend::reward, SORT_DESCENDING}}, true)), "AbcD");
}

TEST(Helpers, easingEndsExactly) {
    EXPECT_EQ(UITween::SineTween(3, 7, 5), 7);
    EXPECT_EQ(UITween::SineTween(3, 7, -2), 3);
    EXPECT_NEAR(UITween::SineTween(0, 10, 0.5), 2.9289, 1e-4);
    EXPECT_EQ(UITween::TweenValue("other", 0, 10, 0.25), 2.5);
}

TEST(Maths3D, conventionsReadEachOtherBack) {
    const auto near = [](const EulerRotation& r, double x, double y, double z) {
        EXPECT_NEAR(r.x, x, 1e-3);
        EXPECT_NEAR(r.y, y, 1e-3);
        EXPECT_NEAR(r.z, z, 1e-3);
    };
    const Matrix3 xyz = EulerRotation::New(10, 20, 30).toMatrix();
    near(Utils3D::GetEulerFromMatrix(xyz, EULER_ZYX), 10, 20, 30);
    near(Utils3D::GetEulerFromMatrix(xyz), -1.116, 22.242, 28.452);
    near(Utils3D::GetEulerFromMatrix(EulerRotation::New(10, 20, 30, EULER_ZYX).toMatrix()), 10, 20, 30);
    near(Utils3D::GetEulerFromMatrix({{{0, 0, 0}, {0, 1, 0}, {1, 0, 0}}}, EULER_ZYX), 0, -90, 0);
    EXPECT_THROW(Utils3D::GetEulerFromMatrix(xyz, "xyz"), ScriptError);

    const MatrixMV quarter = EulerRotation::New(0, 0, 90).toMatrixMV();
    EXPECT_NEAR(quarter.r1, 1, 1e-9);
    EXPECT_NEAR(quarter.r4, -1, 1e-9);
    EXPECT_EQ((Vector3::New(1, 0, 0).cross(Vector3::New(0, 1, 0)).z), 1);
    EXPECT_EQ((Vector2::New(3, 4).clampMagnitude(2.5)), (Vector2::New(1.5, 2)));
}
