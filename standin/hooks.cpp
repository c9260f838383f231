#include "standin/hooks.h"
#include "engine/hooks.h"
#include "standin/folder.h"
#include <algorithm>
#include <map>

namespace {

struct Entry {
    std::string set;
    HookHandler handler; // empty once it is removed
    long since;
};
struct Event {
    std::vector<Entry> entries;
    int passes = 0; // under way; entries keep their places meanwhile
    bool gaps = false;
};
std::map<std::string, Event, std::less<>> events;
long now = 0; // counts registrations and passes

void closeGaps(Event& event) {
    if (event.passes || !event.gaps) return;
    std::erase_if(event.entries, [](const Entry& entry) { return !entry.handler; });
    event.gaps = false;
}
void removeFrom(Event& event, std::string_view set) {
    for (Entry& entry : event.entries)
        if (entry.handler && entry.set == set) {
            entry.handler = nullptr;
            event.gaps = true;
            break;
        }
    closeGaps(event);
}

int run(const Entry& entry, std::string_view event, const HookArgs& args) {
    try {
        return entry.handler(args);
    } catch (const std::exception& error) {
        log_line("hook " + std::string(event) + ": " + error.what());
        return 0;
    }
}
}

void add_hook_handler(std::string_view name, std::string_view set, HookHandler handler) {
    if (std::ranges::find(HookEvent::all, name) == std::end(HookEvent::all))
        log_line("add_hook: there is no event \"" + std::string(name) + "\"");
    Event& event = events.try_emplace(std::string(name)).first->second;
    removeFrom(event, set);
    event.entries.push_back({std::string(set), std::move(handler), ++now});
}
void remove_hook(std::string_view name, std::string_view set) {
    if (const auto event = events.find(name); event != events.end()) removeFrom(event->second, set);
}
void remove_hooks(std::string_view set) {
    for (auto& [name, event] : events) removeFrom(event, set);
}
std::map<std::string, int> count_hooks() {
    std::map<std::string, int> counts;
    for (const auto& [name, event] : events)
        for (const Entry& entry : event.entries)
            if (entry.handler) ++counts[name + ' ' + entry.set.substr(0, entry.set.find_last_not_of("0123456789") + 1)];
    return counts;
}
void remove_script_hooks() {
    for (auto& [name, event] : events) {
        for (Entry& entry : event.entries)
            if (!entry.set.starts_with("__") && !entry.set.starts_with("standin")) {
                entry.handler = nullptr;
                event.gaps = true;
            }
        closeGaps(event);
    }
}
std::vector<HookHandler> get_hooks(std::string_view name) {
    std::vector<HookHandler> handlers;
    if (const auto event = events.find(name); event != events.end())
        for (const Entry& entry : event->second.entries)
            if (entry.handler) handlers.push_back(entry.handler);
    return handlers;
}
bool has_hook(std::string_view name, std::string_view set) {
    const auto event = events.find(name);
    return event != events.end() && std::ranges::any_of(event->second.entries, [&](const Entry& entry) {
               return entry.handler && entry.set == set;
           });
}

int call_hook_args(std::string_view name, const HookArgs& args) {
    const auto found = events.find(name);
    if (found == events.end()) return 0;
    Event& event = found->second;
    const long began = ++now;
    int discarded = 0;
    ++event.passes;
    for (size_t i = 0; i < event.entries.size() && !discarded; ++i)
        if (event.entries[i].handler && event.entries[i].since < began) discarded = run(event.entries[i], name, args);
    --event.passes;
    closeGaps(event);
    return discarded;
}
