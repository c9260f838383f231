#include "client/base/helpers.h"
#include "client/settings/internal.h"
#include "engine/platform.h"
#include "engine/window.h"

// What the picture looks like: the rows of the first two screens.

using namespace Settings;

namespace {

// Most of the renderer's own options make it start anew, and the Apply button says so.
SettingsItem rendererRow(std::string_view name, const std::string& option, bool redraw = false) {
    SettingsItem row = toggleRow(name, option);
    row.reload = true;
    row.redraw = redraw;
    return row;
}

SettingsItem presetRow() {
    const std::string_view names[] = {"SETTINGSCUSTOM"_key, "SETTINGSLOWEST"_key, "SETTINGSLOW"_key,
                                      "SETTINGSMEDIUM"_key, "SETTINGSHIGH"_key,   "SETTINGSHIGHEST"_key};
    SettingsItem row{
        .name = tr("SETTINGSVISUALSQUALITY"), .type = SettingControlType::DROPDOWN, .selected = getGraphicsPreset()};
    for (int preset = 0; preset < int(std::size(names)); ++preset)
        row.dropdown.push_back({tr(names[preset]), [preset] {
                                    if (preset) applyPreset(preset);
                                }});
    return row;
}

SettingsItem framerateRow() {
    const int now = shownValue("framerate");
    SettingsItem row{.name = tr("SETTINGSFRAMERATE"), .type = SettingControlType::DROPDOWN};
    for (const int rate : {30, 60, 75}) {
        if (rate == now && !(rate == 75 && is_mobile())) row.selected = int(row.dropdown.size());
        const auto choose = [rate] {
            leave("framerate", rate);
            leave("fixedframerate", 1);
            settingsApplyActivate();
        };
        row.dropdown.push_back(
            {.text = num(rate) + " " + tr("SETTINGSFPS"), .action = choose, .hidden = rate == 75 && is_mobile()});
    }
    return row;
}

std::vector<SettingsItem> advancedRows() {
    const bool shaders = shownValue("shaders"), bleeds = shaders && shownValue("blood") > 0;
    std::vector<SettingsItem> rows = {
        hiddenIf(is_mobile(), rendererRow("SETTINGSSHADERS"_key, "shaders", true)),
        hiddenIf(!shaders, rendererRow("SETTINGSRAYTRACING"_key, "raytracing")), framerateRow(),
        choiceRow("SETTINGSBLOOD"_key, "blood",
                  {{tr("WORDNONE"), 0}, {tr("SETTINGSVANILLA"), 1}, {tr("SETTINGSMODERN"), 2}}, {}, true)};
    const auto add = [&](SettingsItem row) { rows.push_back(std::move(row)); };
    if (bleeds) {
        add(choiceRow("SETTINGSFLUIDBLOOD"_key, "fluid",
                      {{tr("SETTINGSDISABLED"), 0}, {tr("SETTINGSQUALITYLOW"), 2}, {tr("SETTINGSQUALITYHIGH"), 1}}));
        add(toggleRow("SETTINGSBLOODSTAINS"_key, "bloodstains"));
    }
    if (shaders) {
        add(rendererRow("SETTINGSFLOORREFLECTIONS"_key, "reflection"));
        add(rendererRow("SETTINGSSOFTSHADOWS"_key, "softshadow"));
        add(rendererRow("SETTINGSAMBIENTOCCLUSION"_key, "ambientocclusion"));
    }
    add(selecting(3 - std::clamp(shownValue("mipmaplevels"), 1, 3),
                  choiceRow("SETTINGSTEXTUREQUALITY"_key, "mipmaplevels",
                            {{tr("SETTINGSMIPMAPPERFORMANCE"), 3},
                             {tr("SETTINGSMIPMAPBALANCED"), 2},
                             {tr("SETTINGSMIPMAPQUALITY"), 1}})));
    return rows;
}

// ---- The window

SettingsItem fullscreenRow(bool isFull) {
    const bool isNamed = hasText("SETTINGSFULLSCREEN"); // a language may only have a word for the opposite
    return {.name = isNamed ? tr("SETTINGSFULLSCREEN") : tr("SETTINGSWINDOWED"),
            .systemname = "fullscreen",
            .val = double(isFull == isNamed),
            .redraw = true,
            .action = [isNamed](int value) { leave("fullscreen", isNamed ? value : 1 - value, {.reload = true}); }};
}

SettingsItem sizeRow(std::string_view name, const std::string& option, int now, int most) {
    const auto within = [most](const std::string& typed) {
        return typed.empty() ? "" : num(math::clamp(std::floor(numberOr(typed, 0)), 1, most));
    };
    return {.name = tr(name),
            .type = SettingControlType::INPUT,
            .systemname = option,
            .val = double(pendingOr(option, now)),
            .reload = true,
            .valueVerifyAction = within};
}

std::string timesOne(double tenths) { return num(std::floor(tenths) / 10) + "x"; }

SettingsItem scaleRow(int most) {
    return {.name = tr("SETTINGSGUISCALING"),
            .type = SettingControlType::SLIDER,
            .systemname = "highdpi",
            .val = double(std::clamp(shownValue("highdpi"), 10, most)),
            .change = {.reload = true},
            .slider = {.minValue = 10, .maxValue = double(most), .minValueDisp = "1x", .maxValueDisp = timesOne(most)},
            .label = timesOne,
            .kept = [](double value) { return std::floor(value); }};
}
}

std::vector<SettingsItem> Settings::getResolutionItems() {
    std::vector<SettingsItem> rows;
    const bool isFull = shownValue("fullscreen") == 1;
    if (!is_mobile() && !isFull) {
        const WindowSize size = get_window_size();
        const WindowMaximumSize most = get_maximum_window_size();
        const WindowResolution now =
            SETTINGS_LAST_RESOLUTION.value_or(WindowResolution{size.physicalWidth, size.physicalHeight});
        rows.push_back(sizeRow("SETTINGSWIDTH"_key, "width", now.width, most.width));
        rows.push_back(sizeRow("SETTINGSHEIGHT"_key, "height", now.height, most.height));
    }
    if (!is_mobile()) rows.push_back(fullscreenRow(isFull));
    if (isFull && PLATFORM == "WINDOWS") rows.push_back(toggleRow("SETTINGSBORDERLESS"_key, "borderless"));
    if (PLATFORM == "APPLE") rows.push_back(toggleRow("SETTINGSHIGHDPI"_key, "dpiscale", {.reload = true}));
    if (const int most = get_maximum_dpi_scale(); most > 10) rows.push_back(scaleRow(most));
    if (PLATFORM == "WINDOWS" && get_dpiawareness().DPISCALING != 1)
        rows.push_back(withHint(toggleRow("SETTINGSDPIAWARENESS"_key, "dpiawareness"), "HINTREQUIRESRESTART"_key));
    return rows;
}

std::vector<SettingsSection> Settings::graphicsSections() {
    return {{tr("SETTINGSGRAPHICSPRESETS"), {presetRow()}},
            {tr("SETTINGSRESOLUTION"), getResolutionItems()},
            {tr("SETTINGSADVANCED"), advancedRows()},
            {tr("SETTINGSGRAPHICSOTHER"),
             {hiddenIf(is_mobile(),
                       withHint(toggleRow("SETTINGSSYSTEMCURSOR"_key, "systemcursor"), "SETTINGSSYSTEMCURSORHINT"_key)),
              withHint(toggleRow("SETTINGSUILIGHT"_key, "uilight"), "SETTINGSUILIGHTHINT"_key)}}};
}

std::vector<SettingsSection> Settings::effectsSections() {
    const int effects = shownValue("effects");
    std::vector<SettingsSection> sections = {
        {tr("SETTINGSGENERAL"),
         {hiddenIf(!shownValue("shaders"), rendererRow("SETTINGSITEMEFFECTS"_key, "itemeffects", true)),
          hiddenIf(!shownValue("itemeffects"),
                   withHint(toggleRow("SETTINGSEFFECTSVARIABLESPEED"_key, "effectsvariablespeed"),
                            "SETTINGSEFFECTSVARIABLESPEEDINFO"_key)),
          selecting(std::clamp(effects, 0, 2),
                    choiceRow("SETTINGSEFFECTSINFO"_key, "effects",
                              {{tr("SETTINGSDISABLED"), 0}, {tr("SETTINGSREPLAYSONLY"), 1}, {tr("SETTINGSENABLED"), 3}},
                              {}, true))}}};
    if (effects <= 0) return sections;

    const auto whose = [](std::string_view name, const std::string& option) {
        return choiceRow(name, option,
                         {{tr("SETTINGSDISABLED"), 0}, {tr("SETTINGSENABLED"), 1}, {tr("SETTINGSONLYSHOWMINE"), 2}}, {},
                         true);
    };
    const bool noModels = !shownValue("obj");
    sections.push_back(
        {tr("SETTINGSPLAYERCUSTOMIZATION"),
         {whose("SETTINGSOBJMODELS"_key, "obj"), whose("SETTINGSFLAMES"_key, "particles"),
          toggleRow("SETTINGSHAIRS"_key, "hair"), rendererRow("SETTINGSBODYTEXTURES"_key, "bodytextures"),
          toggleRow("SETTINGSTRAILS"_key, "trails"), toggleRow("SETTINGSCOMICFX"_key, "comicfx"),
          SettingsItem{.name = tr("SETTINGSJOINTOBJOPACITY"),
                       .type = SettingControlType::SLIDER,
                       .systemname = "jointobjopacity",
                       .val = double(shownValue("jointobjopacity")),
                       .hidden = noModels,
                       .slider = {.minValue = 0, .maxValue = 100}},
          hiddenIf(noModels, toggleRow("SETTINGSGHOSTOBJ"_key, "ghostobj"))}});
    return sections;
}
