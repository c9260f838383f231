#pragma once
#include "client/ui/element.h"
#include <map>

// The fight on phones and tablets: its buttons, camera, chat, hub and banners.

namespace Touch {
void load();
}

// Touch screens have no keys: round buttons stand over the fight, in a frame as large as the window. On other devices
// there is none, and all that is asked of it does nothing.
namespace MVHud {
inline constexpr const char* ver = "5.70";
inline constexpr int Globalid = MV_HUD_GLOBALID, HubGlobalid = MV_HUD_HUB_GLOBALID;

double DefaultButtonSize();        // the side of the large button
double DefaultSmallerButtonSize(); // and of the others
UIElementSize HubSize();           // of the panel that slides in at the right

inline ElementRef MainElement; // the frame

// Where each button stands.
inline ElementRef CommitStepButtonHolder, GhostButtonHolder, HoldAllButtonHolder, GripButtonHolder, CameraButtonHolder,
    CameraKeyframeButtonHolder, CameraKeyframeEditButtonHolder, CameraJoystickFreeHolder, HubButtonHolder,
    ChatButtonHolder, ChatMiniHolder;
inline std::vector<ElementRef> MiscButtonHolders; // rewind, pause, edit

// Takes them away until they are shown here again. What the fight has no use for stays hidden.
void setVisible(const std::vector<ElementRef>& holders, bool isShown);

void offerKeyframeEditor(Callback<void()> open = {});  // of the camera's keyframe on which the replay stands
void ToggleReadyLongPress(bool enabled);               // whether a turn can be played frame by frame
void SetTutorialHubOverride(Callback<void()> showHub); // what the hub button does while a lesson or an event runs
// For it: a hub that offers the move memory alone, in a view as large as the window.
void showLessonHub(const ElementRef& view, Callback<void()> chosen = {});

bool isPanelOpen(); // the hub or the chat, also while it slides
void raisePanel();  // over what has been laid over the fight meanwhile

UIElementSize ChatSize(); // of the panel that slides in at the left
void toggleChat(bool isOpen);
bool isChatOpen();                            // also while it slides
void awaitWhisper(const std::string& player); // shows the chat, and the tab of the whisper that is about to begin
}

// ---- Banners slide down from the top of a phone's screen, one after another in the order in which they were made.
//
//     const auto banner = MVHudPopup::New(12);
//     banner.view->addAdaptedText(message);
//     button->addMouseUpHandler(banner.Close);
struct MVHudPopup {
    ElementRef view;
    Callback<void()> Close; // it slides out now

    static constexpr double DefaultDuration = 10; // seconds
    static MVHudPopup New(double duration = DefaultDuration);
};
