#include "client/base/lines.h"
#include "client/replays/internal.h"
#include "engine/text.h"

// The tags that the player gives a replay, to find it by.

std::optional<Rect> ReplaysInternal::Flow::place(double width) {
    if (next.x > 0 && next.x + width > room.w) next = {0, next.y + height + gap};
    if (next.y + height > room.h) return {};
    const Rect rect{next.x, next.y, width, height};
    next.x += width + gap;
    return rect;
}

namespace {

constexpr double tagHeight = 35, textScale = 0.7;

struct TagEditor {
    ReplayRef replay;
    MenuWindow window;
    std::vector<std::string> tags = {};
    ElementRef assigned = {};                       // where they stand
    std::map<std::string, ElementRef> popular = {}; // their buttons
};
using EditorRef = std::shared_ptr<TagEditor>;

// Gives where the tags go, under the title.
ElementRef addArea(const ElementRef& view, const Area& place, std::string_view title) {
    const auto [heading, tags] = inRows(place, {tagHeight - 5, REST}, 5);
    MVMenu::spawnLabel(view, heading, title, {.font = FONTS::LMEDIUM, .align = LEFTMID, .maxscale = 0.8});
    return addPart(view, tags);
}

// Shows as many as there is room for.
template <class Items, class Add>
void place(const ElementRef& area, const Items& items, double margin, Add add) {
    ReplaysInternal::Flow flow(area->size, tagHeight, 6);
    for (const std::string& item : items)
        if (const auto rect = flow.place(shownWidth(item, FONTS::LMEDIUM) * textScale + margin)) add(*rect, item);
}
void write(const ElementRef& box, double width, const std::string& tag) {
    MVMenu::spawnLabel(box, {5, 0, width - 10, tagHeight}, tag, {.font = FONTS::LMEDIUM, .maxscale = textScale});
}

void showAssigned(const EditorRef& editor) {
    editor->assigned->kill(true);
    size_t next = 0;
    place(editor->assigned, editor->tags, 22 + tagHeight, [&](const Rect& rect, const std::string& tag) {
        auto chip = addPart(editor->assigned, rect,
                            {.bgColor = MV_MENU_DEFAULT_DARKER_COLOR, .shapeType = ROUNDED, .rounded = 4});
        write(chip, rect.w - tagHeight, tag);
        MVMenu::spawnCloseButton(chip, {-tagHeight, 0, tagHeight, tagHeight}, [editor, tag, i = next++] {
            editor->tags.erase(editor->tags.begin() + std::ptrdiff_t(i));
            if (const auto button = editor->popular.find(tag); button != editor->popular.end())
                button->second->activate(true);
            showAssigned(editor);
        });
    });
}

void addPopular(const EditorRef& editor, const ElementRef& area) {
    place(area, Replays::GetPopularTags(), 30, [&](const Rect& rect, const std::string& tag) {
        auto button = MVMenu::spawnButton(area, rect, {}, {});
        button->inactiveColor = MV_MENU_DEFAULT_INACTIVE_COLOR_DARK;
        write(button, rect.w, tag);
        button->addMouseUpHandler([editor, tag, b = button.get()] {
            editor->tags.push_back(tag);
            b->deactivate(true);
            showAssigned(editor);
        });
        if (in_array(tag, editor->tags)) button->deactivate(true);
        editor->popular[tag] = button;
    });
}

void addTyped(const EditorRef& editor, const ElementRef& field) {
    const std::string tag = *field->textfieldstr;
    const bool hasLetter = std::ranges::any_of(tag, isLatinLetter);
    if (!hasLetter || tag.size() < 2) return MVMenu::showStatusMessage(tr("REPLAYSTAGERRORSHORT"));
    if (in_array(tag, editor->tags)) return MVMenu::showStatusMessage(tr("REPLAYSTAGERRORDUPLICATE"));
    field->clearTextfield();
    editor->tags.push_back(tag);
    showAssigned(editor);
}

void save(const TagEditor& editor) {
    const std::string tags = table::implode(editor.tags, " ");
    if (tags == editor.replay->tags) return;
    ReplayInfo next = *editor.replay;
    next.tags = tags;
    if (Replays::updateReplayCache(*editor.replay, &next)) *editor.replay = next;
    editor.window.overlay->kill();
    Replays::showMain();
}
}

void Replays::showTagsModify(const ReplayRef& replay) {
    const MenuWindow window =
        MVMenu::spawnWindow({std::min(900., WIN_W * 0.7), std::min(500., WIN_H * 0.75)},
                            tr("REPLAYSTAGSMODIFYING", {replay->name, tr("REPLAYSTAGSNAME")}), false);
    const ElementRef& view = window.view;
    const auto editor = std::make_shared<TagEditor>(TagEditor{replay, window});
    for (const std::string_view tag : valuesOf(replay->tags)) editor->tags.emplace_back(tag);

    const auto [popular, assigned, bar] = inRows({view, 10, 0}, {REST, REST, 60});
    const auto [typing, saving] = inColumns({bar, 0, 10}, {REST, view->size.w / 3 - 10});
    const auto [text, adding] = inColumns(Area(typing).takeLeft(view->size.w / 2 - 15), {REST, 100}, 5);
    addPopular(editor, addArea(view, popular, tr("REPLAYSPOPULARTAGS")));
    editor->assigned = addArea(view, assigned, tr("REPLAYSASSIGNEDTAGS"));
    showAssigned(editor);

    const ElementRef field = MVMenu::spawnTextField2(view, text, {}, tr("REPLAYSINPUTTAGHERE"), {.textScale = 0.8});
    const auto add = [editor, f = field.get()] { addTyped(editor, f->shared_from_this()); };
    field->addEnterAction(add);
    MVMenu::spawnButton(view, adding, tr("BUTTONADD"), add);
    MVMenu::spawnButton(view, saving, tr("BUTTONSAVE"), [editor] { save(*editor); });
}
