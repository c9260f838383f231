#include "client/base/files.h"
#include "client/base/helpers.h"
#include "client/base/outside.h"
#include "client/data/texts.h"
#include "client/replays/replays.h"
#include "client/tutorials/internal.h"
#include "engine/console.h"

// Events: step files with a script, texts and perhaps a mod of their own, which the server sends.

using namespace TutorialsInternal;

namespace EventsOnline {
namespace {

constexpr const char* folder = "events/";

// A run that is left can be kept, and the event's script goes on from there another time.
ElementRef QuitPopup(const Callback<void()>& leave) {
    const auto leaving = [leave](bool save) {
        return [=] {
            stay();
            if (!save || Replays::saveFight("--eventtmp" + CurrentTutorial)) leave();
        };
    };
    return MVMenu::showConfirmationWindow(tr("EVENTSLEAVINGPROMPT"), leaving(true),
                                          {.cancelAction = stay,
                                           .thirdAction = leaving(false),
                                           .thirdButtonText = tr("BUTTONCONTINUENOSAVE"),
                                           .globalid = Globalid});
}

void begin(const std::string& eventName) {
    const TutorialSteps steps = loadTutorial(eventName, folder);
    if (steps.empty()) return;
    if (!getLocalization(eventName, {}, folder)) {
        quit();
        return MVMenu::showStatusMessage(tr("TUTORIALSNOLOCALIZATIONFOUND"));
    }
    setQuitPopupOverride(QuitPopup);
    usage_event("event" + eventName + "begin");
    runTutorialBase(steps);
}
}

bool checkFiles(const std::string& eventName, bool requireMod) {
    return isPathName(eventName) && Files::Exists(folder + eventName + ".dat") &&
           FunctionFiles.contains(folder + eventName) && Files::Exists(folder + eventName + "_english.txt") &&
           (!requireMod || Files::Exists("../data/mod/system/events/" + eventName + ".mvm"));
}

void playEvent(const std::string& eventName) {
    takeGame([eventName] { begin(eventName); });
}
}
