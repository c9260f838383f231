#include "engine/scripts.h"
#include "standin/journeys/journeys.h"
#include "tests/game.h"
#include <cstring>
#include <dlfcn.h>
#include <fstream>
#include <set>
#include <sys/mman.h>
#include <sys/wait.h>

// Whatever the disk refuses, and whenever the game is ended: nothing is lost, and nothing is called saved that isn't.

namespace fs = std::filesystem;

namespace {

// Which change of the disk from now on fails, or ends the game. Journeys play in processes of their own.
int& due() {
    static void* shared = mmap(nullptr, sizeof(int), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    return *static_cast<int*>(shared);
}
bool isEnd = false;

bool fails() {
    if (due() <= 0 || --due()) return false;
    if (isEnd) _exit(1);
    errno = ENOSPC;
    return true;
}
template <class F>
F* systems(const char* name) {
    return reinterpret_cast<F*>(dlsym(RTLD_NEXT, name));
}
const char* opened(const char* path, const char* mode) {
    return std::strpbrk(mode, "wa+") && fails() ? "/dev/full" : path;
}
}

// They take the place of the system's own.
extern "C" {
std::FILE* fopen(const char* path, const char* mode) {
    static const auto system = systems<std::FILE*(const char*, const char*)>("fopen");
    return system(opened(path, mode), mode);
}
std::FILE* fopen64(const char* path, const char* mode) { return fopen(path, mode); }
int rename(const char* from, const char* to) noexcept {
    static const auto system = systems<int(const char*, const char*)>("rename");
    return fails() ? -1 : system(from, to);
}
int symlink(const char* to, const char* path) noexcept {
    static const auto system = systems<int(const char*, const char*)>("symlink");
    return fails() ? -1 : system(to, path);
}
int mkdir(const char* path, mode_t mode) noexcept {
    static const auto system = systems<int(const char*, mode_t)>("mkdir");
    return fails() ? -1 : system(path, mode);
}
}

struct FolderTest : Game {
    static std::set<fs::path> files() {
        std::set<fs::path> all;
        for (const auto& entry : fs::recursive_directory_iterator(launch.home))
            if (fs::exists(entry)) all.insert(entry.path());
        return all;
    }
};

TEST_F(FolderTest, startsThatWereEndedLoseNothing) {
    const auto all = files();
    for (int step = 1, isEnded = 1; isEnded; ++step) {
        launch.game = step % 2 ? "./game" : "game"; // it has moved, so that all links are laid anew
        if (fork() == 0) {
            isEnd = true;
            due() = step;
            folder::lay();
            _exit(0);
        }
        wait(&isEnded);
        due() = 0;
        EXPECT_FALSE(folder::lay());
        ASSERT_EQ(files(), all) << step;
    }
}

TEST_F(FolderTest, aModThatIsNoLongerShippedGoes) {
    const fs::path mod = launch.home / "data/mod/gone.mvm";
    fs::create_symlink("/nowhere/gone.mvm", mod);
    std::ofstream(launch.home / ".laid", std::ios::app) << "data/mod/gone.mvm\n";
    EXPECT_FALSE(folder::lay());
    EXPECT_FALSE(fs::is_symlink(mod));
}

TEST_F(FolderTest, gamesThatShareItWriteOneAfterAnother) {
    const bool isOther = fork() == 0;
    bool isGood = true;
    for (int i = 0; i < 300; ++i) isGood &= folder::write("data/news.txt", isOther ? "theirs" : "ours");
    if (isOther) _exit(isGood ? 0 : 1);
    int other = 0;
    wait(&other);
    EXPECT_TRUE(isGood && other == 0);
}

// Something is saved after `ls full`. Then one of the ends is what the player finds.
struct Saving {
    const char* steps;
    std::vector<const char*> ends;
};
struct SavingTest : testing::TestWithParam<Saving> {};

TEST_P(SavingTest, isDoneOrTold) {
    static int step;
    add_script("full", [] { due() = step; });
    const fs::path file = fs::temp_directory_path() / ("full-" + std::to_string(getpid()) + ".journey");
    const auto endsWith = [&](const char* end) {
        std::ofstream(file) << GetParam().steps << end;
        const pid_t self = getpid();
        const int code = run_journey(file);
        if (getpid() != self) _exit(code); // a run of the game
        return code == 0;
    };
    due() = 0;
    for (step = 1; !due(); ++step) {
        testing::internal::CaptureStderr();
        const bool isGood = std::ranges::any_of(GetParam().ends, endsWith);
        const std::string told = testing::internal::GetCapturedStderr();
        ASSERT_TRUE(isGood) << "change " << step << " of the disk failed:\n" << told;
    }
    fs::remove(file);
}

const Saving savings[] = {
    // Settings.
    {R"(
start
click settings.tga
click {SETTINGSOTHER}
click box near {SETTINGSMOUSESCROLLCONTROLS}
console "ls full"
click {SETTINGSAPPLY}
)",
     {"has custom.cfg *", "see \"custom.cfg can't be written\""}},

    // A fighter's turns, beside those that are there.
    {R"(
file data/script/system/movememory.mm "NAME old\nTURN 1; 4 1 \n"
start
key Escape
key m
click addsign.tga
set tori.joint.4 1
key space
is game.match_turn 1
click savewhite.tga
type punch
console "ls full"
click {BUTTONSAVE}
)",
     {"has data/script/system/movememory.mm \"NAME old\\n*NAME punch\\n*\"", R"(
see {MOVEMEMORYERRORUPDATINGDATA}
has data/script/system/movememory.mm "NAME old\nTURN 1; 4 1 \n"
)"}},

    // A shader in the place of another one.
    {R"(
file data/shader/mine.inc "sky_on 1 0 0 0\n"
start
key Escape
console "ls system/atmo"
click {SHADERSEDITOR}
click {SHADERSSAVESHADER}
type mine
click {BUTTONCONTINUE}
console "ls full"
click {BUTTONCONTINUE}
)",
     {"has data/shader/mine.inc \"*\\nsky_color *\"", R"(
see {ERRORCREATINGFILE}
has data/shader/mine.inc "sky_on 1 0 0 0\n"
)"}},

    // A flame, beside those that are there.
    {R"(
file data/flames_stored.dat "FLAME old;4 30 100\n"
start
key Escape
console "ls system/flames"
click savewhite.tga
type fire
console "ls full"
click {BUTTONCONTINUE}
)",
     {R"(
see {FLAMESSTORAGESUCCESS}
has data/flames_stored.dat "FLAME old;4 30 100\nFLAME fire;*"
)",
      R"(
see {FLAMESERROROPENINGSTORAGE}
has data/flames_stored.dat "FLAME old;4 30 100\n"
)"}},

    // A world in the place of another one.
    {R"(
file data/script/world "# Environment exported by WorldBuilder\nold\n"
start
key Escape
console "ls worldbuilder"
key "Keypad *"
key Return
type world
console "ls full"
key Return
)",
     {R"(
chat "world written. 1 objects."
has data/script/world "*env_obj 1\n*"
)",
      R"(
chat "world can't be written."
has data/script/world "# Environment exported by WorldBuilder\nold\n"
)"}},

    // A picture of the screen, and those of a movie.
    {R"(
start
key Escape
console "ls full"
key F5
)",
     {R"(
chat "Saved screenshots/fight 2030-01-01 12-00-00.png"
has "screenshots/fight 2030-01-01 12-00-00.png" *
)",
      R"(
see "screenshots/* can't be written"
no chat "Saved *"
)"}},
    {R"(
set window 320 180
file replay/kick.rpl sample
start
key Escape
console "loadreplay kick"
console "ls movie"
key r
console "ls full"
key space
frames 9
)",
     {R"(
has screenshots/3349_screenshot_0001.ppm "P6\n*"
has screenshots/3349_screenshot_0002.ppm "P6\n*"
has screenshots/3349_screenshot_0003.ppm "P6\n*"
)",
      "command \"echo The pictures can't be written: there is no movie\""}},

    // A finished fight.
    {R"(
set option.autosave 1
set rule.matchframes 20
start
key Escape
console reset
console "ls full"
key space
wait 1
key space
wait 1
)",
     {"has replay/autosave/Tori_vs_Uke-0_0.rpl *", "see \"replay/autosave/* can't be written\""}},

    // A fight that takes the place of another one, after one that was given up.
    {R"(
file "replay/my replays/best.rpl" "FIGHTNAME 0; mine\nFRAME 0;\n"
file "replay/my replays/--localreplaytempfile.rpl" "FIGHTNAME 0; another\nFRAME 0;\n"
start
key Escape
console "ls full"
key f
)",
     {R"(
type best
click {BUTTONSAVE}
click {BUTTONCONTINUE}
see "{REPLAYSSAVEREPLAYSUCCESS} my replays/best.rpl"
has "replay/my replays/best.rpl" "FIGHTNAME 0; best\nBOUT *"
)",
      R"(
type best
click {BUTTONSAVE}
click {BUTTONCONTINUE}
see {REPLAYSERRORRENAMING}
has "replay/my replays/best.rpl" "FIGHTNAME 0; --localreplaytempfile\nBOUT *"
)",
      R"(
type best
click {BUTTONSAVE}
click {BUTTONCONTINUE}
see {EVENTSERRORSAVING}
has "replay/my replays/best.rpl" "FIGHTNAME 0; mine\n*"
has "replay/my replays/--localreplaytempfile.rpl" "*\nBOUT *"
)",
      R"(
see {EVENTSERRORSAVING}
has "replay/my replays/best.rpl" "FIGHTNAME 0; mine\n*"
)"}},

    // The tags of a folder that gets another name.
    {R"(
set me.nick Ann
file replay/a.rpl "FIGHTNAME 0; old\nBOUT 0; Ann\nFRAME 0;\n"
file replay/best/b.rpl "FIGHTNAME 0; Other\nBOUT 0; Eve\nFRAME 0;\n"
file replay/replaycache.dat "replay/best/b.rpl\tOther\tEve\tclassic\tEve\tdear tags\t\t0\t\n"
start
click {NAVBUTTONPLAY}
click {MAINMENUREPLAYSNAME}
see "{REPLAYSTAGS}: *"
click best
click edit.tga
click best near {BUTTONSAVE}
type x
console "ls full"
click {BUTTONSAVE}
)",
     {"has replay/replaycache.dat \"replay/bestx/b.rpl\\t*dear tags*\"", "see {REPLAYSERRORUPDATINGTAGS}",
      "see \"{REPLAYSERRORRENAMINGFOLDER}: *\""}},

    // An event's run that the player leaves, to go on another time.
    {R"(
set me.nick Ann
file data/script/events/rovevarevev.dat sample
file data/script/events/rovevarevev_english.txt sample
file data/mod/system/events/rovevarevev.mvm sample
file "replay/my replays/--eventtmprovevarevev.rpl" "FIGHTNAME 0; before\nFRAME 0;\n"
start
play rovevarevev
wait 2
set tori.joint.4 1
key space
wait 2
key Escape
console "ls full"
click {BUTTONCONTINUE}
)",
     {"has \"replay/my replays/--eventtmprovevarevev.rpl\" \"*\\nBOUT *\"", R"(
see {EVENTSERRORSAVING}
no command "lm classic"
has "replay/my replays/--eventtmprovevarevev.rpl" "FIGHTNAME 0; before\n*"
)"}}};
INSTANTIATE_TEST_SUITE_P(Folder, SavingTest, testing::ValuesIn(savings));
