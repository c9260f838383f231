#include "client/settings/internal.h"
#include "engine/sound.h"
#include "tests/screen.h"
#include <cstdlib>

namespace {

struct Options : Screen {
    Options() { MVMenu::load(); }
    static void set(std::initializer_list<std::pair<const char*, int>> options) {
        for (const auto& [name, value] : options) set_option(name, value);
    }
    static SettingsItem find(const std::vector<SettingsSection>& sections, std::string_view row) {
        for (const SettingsSection& section : sections)
            for (const SettingsItem& item : section.items)
                if (item.name == tr(row)) return item;
        ADD_FAILURE() << "there is no row " << row;
        return {.dropdown = {{}}};
    }
    static std::string selected(const std::vector<SettingsSection>& sections, std::string_view row) {
        const SettingsItem item = find(sections, row);
        return item.dropdown[size_t(item.selected)].text;
    }
    static double shown(const std::vector<SettingsSection>& sections, std::string_view row) {
        return find(sections, row).val;
    }
};
}

TEST_F(Options, keysAreNamedAsOnTheKeyboard) {
    const std::pair<int, const char*> cases[] = {{65, "A"},        {283, "F2"},      {294, "F13"},
                                                 {311, "L Super"}, {312, "R Super"}, {233, "é"},
                                                 {350, ""},        {-1, ""},         {400, "???"}};
    for (const auto& [key, name] : cases) EXPECT_EQ(Settings::getKeyName(key), name) << key;
}

TEST_F(Options, thePictureCostsWhatItsOptionsDo) {
    using namespace Settings;
    set({{"shaders", 0}, {"raytracing", 1}, {"ambientocclusion", 1}});
    EXPECT_EQ(GetLevel(), GRAPHICS_LOW);
    set({{"shaders", 1}});
    EXPECT_EQ(GetLevel(), GRAPHICS_HIGH);
    set({{"raytracing", 0}, {"reflection", 1}, {"softshadow", 1}, {"fluid", 2}});
    EXPECT_EQ(GetLevel(), GRAPHICS_MEDIUM);
}

TEST_F(Options, rowsShowWhatTheEngineDoes) {
    using namespace Settings;
    set({{"effects", 2}, {"mipmaplevels", 1}, {"showbroadcast", 6}, {"replaycache", 2}, {"sysreplaycache", 0}});
    EXPECT_EQ(selected(effectsSections(), "SETTINGSEFFECTSINFO"), tr("SETTINGSENABLED"));
    EXPECT_EQ(selected(graphicsSections(), "SETTINGSTEXTUREQUALITY"), tr("SETTINGSMIPMAPQUALITY"));
    EXPECT_EQ(selected(otherSections(), "SETTINGSBROADCASTS"), tr("SETTINGSALWAYSSHOW"));
    EXPECT_EQ(selected(otherSections(), "SETTINGSREPLAYCACHE"), tr("SETTINGSDISABLEDREPLAYCACHEMEMORY"));
    set({{"replaycache", 1}, {"sysreplaycache", 1}});
    EXPECT_EQ(selected(otherSections(), "SETTINGSREPLAYCACHE"), tr("SETTINGSREPLAYCACHESECONDPLAYTHROUGH"));
    set({{"replaycache", 0}, {"sysreplaycache", 0}});
    EXPECT_EQ(selected(otherSections(), "SETTINGSREPLAYCACHE"), tr("SETTINGSDISABLED"));
}

// Also after the player has looked at another screen.
TEST_F(Options, rowsShowWhatWaitsForApply) {
    using namespace Settings;
    set({{"showbroadcast", 6}, {"chatcensor", 3}, {"replaycache", 2}, {"sysreplaycache", 0}, {"framerate", 30}});
    leave("showbroadcast", 5);
    leave("replaycache", 1);
    leave("framerate", 75);
    leave("chatcensorhidesystem", 0);
    leave("soundvolume", 12);
    leave(soundKey(SoundCategoryId::GRIP), 1, {.default_ = 1});
    EXPECT_EQ(selected(otherSections(), "SETTINGSBROADCASTS"), tr("SETTINGSSHOWINMP"));
    EXPECT_EQ(selected(otherSections(), "SETTINGSREPLAYCACHE"), tr("SETTINGSREPLAYCACHESECONDPLAYTHROUGH"));
    EXPECT_EQ(selected(graphicsSections(), "SETTINGSFRAMERATE"), "75 " + tr("SETTINGSFPS"));
    EXPECT_EQ(selected(audioSections(), "SETTINGSGRIP"), tr("SETTINGSONLYDEFAULTSOUNDS"));
    EXPECT_EQ(selected(audioSections(), "SETTINGSSOUNDMASTER"), tr("SETTINGSENABLED")) << "that one acts at once";
    EXPECT_EQ(shown(otherSections(), "SETTINGSHIDEECHO"), 0);
    EXPECT_EQ(shown(otherSections(), "SETTINGSPROFANITYFILTER"), 1);
    EXPECT_EQ(shown(audioSections(), "SETTINGSEFFECTSVOLUME"), 12);
}

TEST_F(Options, allSoundsAreOneChoiceWhenTheyAgree) {
    using namespace Settings;
    for (int category = 0; category < 17; ++category) set_sound_category(category, 1, 1);
    EXPECT_EQ(getAdvancedAudioOptionMaster(), 2);
    set_sound_category(16, 0, 0);
    EXPECT_EQ(getAdvancedAudioOptionMaster(), 0);
    EXPECT_EQ(getAdvancedAudioOption(16), 2);
}

TEST_F(Options, theWindowsSizeIsKeptUntilFullscreenIsSwitchedOff) {
    using namespace Settings;
    leave("fullscreen", 1, {.reload = true});
    EXPECT_TRUE(applyStored());
    leave("trails", 1);
    EXPECT_FALSE(applyStored()) << "another change";
    ASSERT_TRUE(SETTINGS_LAST_RESOLUTION);
    EXPECT_EQ(SETTINGS_LAST_RESOLUTION->width, 1280);
    leave("fullscreen", 0, {.reload = true});
    EXPECT_EQ(getResolutionItems()[0].val, 1280);
    applyStored();
    EXPECT_FALSE(SETTINGS_LAST_RESOLUTION);
}

TEST_F(Options, paymentsAreShownInThePlayersTimeZone) {
    setenv("TZ", "Asia/Tokyo", 1);
    tzset();
    EXPECT_EQ(MVMenu::timeOf({.time = 1893456000}), "Jan 01, 2030 @ 09:00AM");
    EXPECT_EQ(MVMenu::priceOf({.price = 4.5, .currency = "USD"}), "$4.5");
    EXPECT_EQ(MVMenu::priceOf({.price = 500, .currency = "EUR"}), "500 EUR");
}
