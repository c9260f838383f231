#include "client/base/files.h"
#include "client/base/helpers.h"
#include "client/base/lines.h"
#include "client/data/request.h"
#include "client/data/texts.h"
#include "client/events/internal.h"
#include "client/menu/menu.h"
#include "client/menu/wait.h"
#include "client/replays/replays.h"
#include "client/store/store.h"
#include "client/ui/listen.h"
#include "engine/game.h"
#include "engine/hooks.h"
#include "engine/network.h"
#include "engine/replays.h"
#include <algorithm>

// A finished run becomes an entry: it is saved under a name of the player's, and uploaded.

using namespace Tutorials;

namespace EventScripts {
void SubmitButton::update(const ElementRef& view, const ReqTable& reqTable) {
    const bool isShown = MVMenu::isAlive(button);
    // In a replay it stays, though the run that is played no longer counts.
    if (isShown && !REPLAY_CAN_BE_SUBMITTED && !get_world_state().replay_mode) return button->kill();
    if (isShown || !REPLAY_CAN_BE_SUBMITTED) return;
    const double width = std::min(WIN_W * size.widthPart, size.widest),
                 height = std::max(WIN_H * size.heightPart, size.height);
    constexpr double rise = 64; // above the game's hints, and the button for replays
    button =
        MVMenu::spawnButton(view, centred(Area(view, 0, rise).takeBottom(height), width, height), tr("BUTTONSUBMIT"),
                            [reqTable, skip = skip] {
                                freeze_game();
                                skipSteps(reqTable, skip);
                                reqTable->ready = true;
                            },
                            {MV_MENU_DEFAULT_BG_COLOR, MV_MENU_DEFAULT_DARKER_COLOR, MV_MENU_DEFAULT_DARKEST_COLOR});
    button->setRounded(size.rounded);
    listen(button, "resolution_changed", [button = button.get()] { button->kill(); }); // the next frame has another one
}

namespace {

bool isUsable(std::string_view name) {
    const bool hasControl = std::ranges::any_of(name, isControl);
    return !hasControl && name.find_first_of("/\\") == name.npos && name.find("..") == name.npos &&
           !name.starts_with("--");
}

bool save(const Entry& entry, const std::string& name) {
    if (!Replays::saveFight(name)) return false;
    if (!in_array(name, SavedEntries)) SavedEntries.push_back(name);
    const std::optional<int> score = entry.score();
    if (!score) return true;
    File file = Files::Open("../" + Replays::savedPath(name), FILES_MODE_READONLY);
    const bool hasEnd = file.readText().ends_with('\n');
    file.reopen(FILES_MODE_APPEND);
    return file.write(hasEnd ? "" : "\n") && file.writeLine("#ENDFRAME " + num(*score)) && file.close();
}
}

std::string entryName(std::string_view typed, std::optional<size_t> longest) {
    typed = trimmed(typed);
    if (typed.ends_with(".rpl")) typed.remove_suffix(4);
    if (typed.starts_with('/')) typed.remove_prefix(1);
    size_t end = std::min(longest.value_or(typed.size()), typed.size());
    while (end > 0 && end < typed.size() && (typed[end] & 0xC0) == 0x80) --end; // not within a character
    return std::string(trimmed(typed.substr(0, end)));                          // the console drops blanks there
}

void saveEntry(const Entry& entry, const EntryQuestion& question) {
    const auto refuse = [question](const std::string& why) {
        MVMenu::showStatusMessage(why);
        question.givenUp();
    };
    const auto keep = [=](const std::string& name) {
        if (!save(entry, name)) return refuse(tr("EVENTSERRORSAVING"));
        question.saved(name);
    };
    const auto take = [=](const std::string& typed) {
        const std::string name = entryName(typed, entry.longest);
        if (name.empty()) return refuse(tr("REPLAYSERROREMPTYNAME"));
        if (!isUsable(name)) return refuse(tr("REPLAYSERRORCHARACTERS"));
        if (in_array(name, SavedEntries) || !Files::Exists("../" + Replays::savedPath(name))) return keep(name);
        MVMenu::showConfirmationWindow(tr("REPLAYWITHNAMEEXISTSPROMPT"), [=] { keep(name); },
                                       {.cancelAction = [=] { saveEntry(entry, question); }, .globalid = Globalid});
    };
    const ElementRef window = MVMenu::showConfirmationWindowInput(
        question.title, tr("REPLAYSENTERNAME"), take,
        {.cancelAction = question.givenUp, .subtitle = question.subtitle, .globalid = Globalid});
    MainView->atEnd([window] { window->kill(); });
}

namespace {
bool isPrizeGiven(std::string_view reply) { return reply.starts_with("SUCCESS") && reply.ends_with(";1"); }

// The next one begins anew. Whoever has left the event meanwhile may have saved that run, or another one, which stays.
void forgetSavedRun(const std::string& event, const std::string& entry, bool isLeft) {
    const std::string saved = savedRun(event);
    if (Files::Exists(saved) && (!isLeft || turnsOf(saved) == turnsOf("../" + Replays::savedPath(entry))))
        delete_replay(saved.substr(std::string_view("../replay/").size()));
}
}

void uploadEntry(const Entry& entry, const std::string& name, const EntryUpload& upload) {
    const auto tell = [upload](const std::string& problem) {
        const ElementRef window = MVMenu::showConfirmationWindow(
            problem, upload.again, {.cancelAction = upload.givenUp, .globalid = Globalid});
        MainView->atEnd([window] { window->kill(); });
    };
    const std::string tag = "GVEVNT" + (entry.tag.empty() ? CurrentTutorial : entry.tag);
    Request::act({.call =
                      [name, tag, description = std::string(entry.description)] {
                          upload_event_replay(name, description, tag, Replays::savedPath(name));
                      },
                  .name = "replayupload" + name,
                  .cover = Wait(tr("REPLAYUPLOADINPROGRESS")).overlay,
                  .owner = MainView,
                  .changes =
                      [name, event = CurrentTutorial, view = MainView](const ActionOutcome& outcome) {
                          if (outcome.isDone) forgetSavedRun(event, name, view->destroyed);
                          if (isPrizeGiven(outcome.reply)) Store::refreshPossessions();
                      },
                  .outcome = Replays::readUpload,
                  .done =
                      [upload](const ActionOutcome& outcome) {
                          MVMenu::showStatusMessage(tr("EVENTSENTRYTAKEN"));
                          upload.accepted(outcome.reply);
                      },
                  .failed = [tell](const ActionOutcome& outcome) { tell(outcome.text); },
                  .cancelled = upload.givenUp});
}

namespace {
void askForEntry(const UploadStep& step, const ElementRef& view, const ReqTable& reqTable) {
    const TutorialStepRef current = CurrentStep;
    current->fallbackrequirement = true;
    if (step.marksTask) taskComplete();
    ignoreKeys(view);

    const auto again = [=] { askForEntry(step, view, reqTable); };
    const auto leave = [=] { // the step's fallback leads back to the run
        current->fallbackrequirement = false;
        reqTable->ready = true;
    };
    const auto goOn = [=](const std::string& reply) {
        if (step.prizeSkip && !isPrizeGiven(reply)) skipSteps(reqTable, step.prizeSkip);
        reqTable->ready = true;
    };
    saveEntry(step.entry, {.title = tr("EVENTSUPLOADINGENTRY"),
                           .saved =
                               [=](const std::string& name) {
                                   uploadEntry(step.entry, name, {.accepted = goOn, .again = again, .givenUp = leave});
                               },
                           .givenUp = leave});
}
}

StepFunction uploadEventEntry(const UploadStep& step) {
    return [step](const ElementRef& view, const ReqTable& reqTable) { askForEntry(step, view, reqTable); };
}
}
