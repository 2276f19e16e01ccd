/*
 * Plays the game from a script, without anybody at the screen. Do takes one line, looks up its
 * command and either acts on the game or reads a value from it. Acting mostly means putting finger
 * 0 somewhere and letting frames pass; looking means finding a node by its path and turning
 * something about it into text. Time passes through Step, which runs one frame of fixed length and
 * moves `played` on, and the time limits here are counted in that game time. The log, the work of
 * the last command, the recorded sound and the remembered values stay between lines, so "listen"
 * has to come before "sound" and "remember" before "remembered". What goes wrong ends the script
 * as an exception thrown by Fail.
 */
#include "tools/playtest/Playtest.h"

#include "engine/Frame.h"
#include "engine/audio/Audio.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/device/Device.h"
#include "engine/device/Window.h"
#include "engine/navigation/Navigation.h"
#include "engine/object/Scene.h"
#include "engine/object/TextTree.h"
#include "engine/render/Gpu.h"
#include "engine/render/Render.h"
#include "engine/time/Time.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Screen.h"
#include "engine/ui/Touches.h"
#include "tools/bake/sound/Level.h"
#include "tools/playtest/Fingers.h"
#include "tools/playtest/Game.h"
#include "tools/playtest/Lessons.h"
#include "tools/playtest/LongPlay.h"
#include "tools/playtest/Publisher.h"

#include <array>
#include <cstdio>
#include <ctime>
#include <epoxy/gl.h>
#include <malloc.h>
#include <iostream>
#include <thread>

namespace {
// In seconds, eight hours ahead of UTC. The calendar itself is set in UTC, so SetClock takes this
// off the local time that a script writes.
constexpr int LocalOffset = 8 * 3600;

[[noreturn]] void Fail(const std::string& reason) { throw InvalidOperation(reason); }
std::string Plain(const std::string& word) { return Value{word, "the command"}.Text(); }
double Number(const std::string& word) { return Value{word, "the command"}.Number(); }

// Takes "up to 30" or "within 2" off the end of a command.
double TakeOption(std::vector<std::string>& words, const std::vector<std::string>& name, double otherwise) {
    // The option's words and its number: 3 for "up to 30", 2 for "within 2". A command that
    // consists of nothing but the option keeps it, since at least one word must be left over.
    const size_t count = name.size() + 1;
    if (words.size() <= count || !std::equal(name.begin(), name.end(), words.end() - int(count))) return otherwise;
    const double value = Number(words.back());
    words.resize(words.size() - count);
    return value;
}

// Six significant digits, so that small errors of floating point don't show when a script compares
// with "is": 0.30000001 becomes 0.3. From a million on it turns to powers of ten, 1234567 to
// 1.23457e+06.
std::string Round(double value) {
    char text[32];
    std::snprintf(text, sizeof text, "%.6g", value);
    return text;
}

// Finds hidden nodes too. Who needs a visible one has to ask IsActive himself, as PointOf does.
Node& Need(const std::string& word) {
    const std::string path = Plain(word);
    if (Node* node = Playtest::Find(path)) return *node;
    Fail("there is no " + path);
}

// Where a finger would go: (x, y) in units from the lower left, or the middle of a node.
Vec2 PointOf(const std::string& place) {
    if (place[0] == '(') {
        Vec2 point;
        TemplateScope none;
        ReadValue(Value{place, "the command"}, point, none);
        // From units to pixels, which is what the touches and CheckReach work with.
        return point * Screen::UnitScale();
    }
    Node& node = Need(place);
    if (!node.IsActive()) Fail(place + " is not shown");
    // A node without a rectangle is touched at its own origin.
    const Vec2 middle = node.GetRect() ? node.GetRect()->Area().Middle() : Vec2{};
    return Screen::FromWorld(node, node.World().Point({middle.x, middle.y, 0}));
}

// A finger that would miss is a fault of the screen or of the script.
void CheckReach(const std::string& place, Vec2 point) {
    const Vec2 screen = Render::ScreenSize();
    if (point.x < 0 || point.y < 0 || point.x > screen.x || point.y > screen.y) Fail(place + " lies outside the screen");
    // A bare point names no node that could be covered, so being on the screen is enough.
    if (place[0] == '(') return;
    const Node& node = Need(place);
    const std::vector<Node*> hits = Touches::AllAt(point);
    if (hits.empty()) Fail(place + " doesn't answer to a finger");
    const Node& top = *hits[0];
    // The topmost thing hit may be a part of the node, such as the text on a button, or something
    // the node itself is part of. The joystick doesn't count as a cover either, nor does what
    // LetsThrough accepts. Anything else on top would get the finger instead.
    if (!top.IsBelow(node) && !node.IsBelow(top) && !top.Get<Joystick>() && !LetsThrough(top, node))
        Fail(place + " is covered by " + top.name);
    if (const Selectable* control = top.GetInParents<Selectable>(); control && Touches::IsSecondTap(control->GetNode(), point))
        Fail("wait before you tap " + place + ": a finger was there just now");
}
}

// Replaces what stood in the field instead of adding to it.
static void Type(Input& input, const std::string& letters) {
    input.SetText("");
    input.Type(letters);
}

Playtest::Playtest(Options given) : options(std::move(given)) {
    if (!options.save.empty()) Device::SetDataFolder(options.save);
    Time::SetCalendar(options.calendar, LocalOffset);
    // The sink holds on to this object, so the destructor must take it out again. Errors are
    // counted in the options and not beside them, so that Here carries the count over to the next
    // start.
    logSink = Log::AddSink([this](LogLevel level, std::string_view line) {
        log.emplace_back(line);
        if (level == LogLevel::Error) options.errors++;
    });
    if (!options.size.empty()) Resize(options.size);
    Frame::SetDrawing(options.showsWindow);
    if (options.showsWindow && !Render::Open(int(Device::FirstWindowSize().x), int(Device::FirstWindowSize().y), false))
        Fail("there is no display");
}

void Playtest::Seed(uint64_t seed) {
    options.seed = seed;
    // The number from the script goes into the upper half of the 64 bits: 1 becomes 4294967296.
    // Only its lower 32 bits have an effect.
    Random().Seed(seed << 32);
}

void Playtest::Resize(const std::string& size) {
    int width, height;
    if (std::sscanf(size.c_str(), "%dx%d", &width, &height) != 2) Fail("a size is written like 1080x1920");
    Render::SetScreenSize(width, height);
    options.size = size;                                 // also after a restart
}

Playtest::~Playtest() { Log::RemoveSink(logSink); }

// What the next start of the game needs to go on from here: the same options, but with the clock
// as it stands now and a list of what the player owns, which CheckBelongings compares with later.
Playtest::Options Playtest::Here() const {
    Options here = options;
    here.calendar = Time::UtcSeconds();
    here.had = Belongings();
    return here;
}

// Time the processor has spent, not time on the wall, so sleeping or waiting for other programs
// doesn't count. By default it is that of the calling thread alone.
static double CpuMilliseconds(clockid_t clock = CLOCK_THREAD_CPUTIME_ID) {
    timespec now;
    clock_gettime(clock, &now);
    return double(now.tv_sec) * 1e3 + double(now.tv_nsec) / 1e6;
}

// One frame of the game, always 1/rate seconds long however long it takes to compute, so the same
// script gets the same frame times on a slow machine. The work is measured around Frame::Run only;
// recording sound and showing the window stay out of it.
void Playtest::Step() {
    const double seconds = 1.0 / options.rate, start = CpuMilliseconds();
    const size_t known = Allocations;
    Frame::Run(float(seconds));
    const double milliseconds = CpuMilliseconds() - start;
    work.milliseconds += milliseconds;
    work.longest = std::max(work.longest, milliseconds);
    work.allocations += Allocations - known;
    work.frames++;
    played += seconds;
    if (heard) {
        // Asks for the samples due since Listen began, less those already there; two values make
        // one stereo sample, hence the half. Counting from the beginning keeps roundings from
        // adding up: with 44100 samples and 32 frames a second a frame lasts 1378.125 samples, and
        // after eight frames there are exactly 11025.
        const std::vector<float> next = AudioMixer::Hear(int((played - heardSince) * sound::Samples{}.rate) - int(heard->size() / 2));
        heard->insert(heard->end(), next.begin(), next.end());
    }
    if (!options.showsWindow) return;
    Device::ShowFrame();
    if (!Device::PollEvents()) Fail("the window was closed");
    std::this_thread::sleep_for(std::chrono::duration<double>(seconds));
}

void Playtest::Pass(double seconds) {
    // Rounded to whole frames, and at least one, so that a touch is seen by the game however short
    // it is. At 60 frames a second 0.05 seconds are 3 frames.
    const int frames = std::max(1, int(seconds * options.rate + 0.5));
    for (int i = 0; i < frames; i++) Step();
}

void Playtest::Do(const std::string& line) {
    const Words words = SplitOutside(line, ' ');
    if (words.empty() || words[0][0] == '#' || words[0] == "restart") return;    // who runs the script starts the game again
    const Words rest(words.begin() + 1, words.end());
    struct Command { size_t needs; std::function<void()> act; };                 // so many words after its own
    // The key is either the whole line or its first word. "print" and "remember" cut their own
    // word and the space off the line, 6 and 9 letters, and keep the rest as it was written.
    const std::map<std::string, Command> commands{
        {"wait", {1, [&] { Wait(rest); }}},
        {"tap", {1, [&] { Tap(rest); }}},
        {"hold", {2, [&] { Hold(rest[0], Number(rest[1])); }}},
        {"type", {2, [&] { Type(Need(rest[0]).Need<Input>(), Plain(rest[1])); }}},
        {"network off", {0, [] { Publisher::IsReachable = false; }}},
        {"network on", {0, [] { Publisher::IsReachable = true; }}},
        {"drag", {3, [&] { Drag(rest); }}},
        {"walk", {2, [&] { Walk(rest); }}},
        {"hunt", {2, [&] { Hunt(Need(rest[0]), Number(rest[1])); }}},
        {"watch", {2, [&] { Watch(Need(rest[0]), Number(rest[1])); }}},
        {"open", {1, [&] { OpenScreen(rest[0]); }}},
        {"learn", {0, [&] { Learn(rest); }}},
        {"skip lessons", {0, [&] { Skip(); }}},
        {"live", {1, [&] { Live(rest); }}},
        {"fumble", {1, [&] { Fumble(*this, Number(rest[0])); }}},
        {"seed", {1, [&] { Seed(uint64_t(Number(rest[0]))); }}},
        {"clock", {2, [&] { SetClock(rest); }}},
        {"size", {1, [&] { Resize(rest[0]); }}},
        {"rate", {1, [&] { options.rate = int(Number(rest[0])); }}},
        {"expect nothing lost", {0, [&] { CheckBelongings(); }}},
        {"picture", {1, [&] { Save(Plain(rest[0])); }}},
        {"listen", {0, [&] { Listen(); }}},
        {"sound", {1, [&] { SaveSound(Plain(rest[0])); }}},
        {"print", {1, [&] { std::cout << line.substr(6) + " = " + Read(rest) << std::endl; }}},
        {"expect", {3, [&] { Expect(rest); }}},
        {"remember", {1, [&] { remembered[line.substr(9)] = Read(rest); }}},
    };
    // The whole line goes first; otherwise "expect nothing lost" would be taken for an ordinary
    // "expect", and "network off" wouldn't be found at all.
    auto command = commands.find(line);
    if (command == commands.end()) command = commands.find(words[0]);
    if (command == commands.end()) Fail("unknown command " + words[0]);
    if (rest.size() < command->second.needs) Fail(words[0] + " needs more than that");
    // Commands that only look leave the measurements alone. After "wait 5" one can print "work"
    // and then expect something of "longest", and both still speak of those five seconds.
    if (words[0] != "print" && words[0] != "expect" && words[0] != "remember") work = {};
    command->second.act();
}

// ---- looking

// "List/Row#3/Buy" goes through the third of those that are called Row.
static Node* FindBelow(Node& node, const std::string& path) {
    // Only the first # is dealt with here; what follows the next slash goes through this function
    // again and may have a # of its own. For "List/Row#3/Buy" the first List/Row is found, its
    // parent's children of the same name are counted down from 3, and Buy is looked for below the
    // third. Hidden rows count as well.
    const size_t sign = path.find('#');
    if (sign == std::string::npos) return node.Find(path);
    Node* const first = node.Find(path.substr(0, sign));
    int left = std::atoi(path.c_str() + sign + 1);
    for (int i = 0; first && i < first->Parent()->ChildCount(); i++) {
        Node& each = first->Parent()->Child(i);
        if (each.name != first->name || --left > 0) continue;
        const size_t slash = path.find('/', sign);
        return slash == std::string::npos ? &each : FindBelow(each, path.substr(slash + 1));
    }
    return nullptr;
}

// The first name of the path may stand anywhere in either scene, the rest is followed below it. An
// active match beats a hidden one, and among equals the first is kept. A hidden node is still
// returned when there is no other, so that a script can tell "not shown" from "doesn't exist".
Node* Playtest::Find(const std::string& path) {
    const size_t slash = path.find('/');
    const std::string first = path.substr(0, slash);
    Node* found = nullptr;
    for (Scene* scene : {&Scenes::Surviving(), &Scenes::Current()})
        for (const auto& root : scene->roots)
            root->ForEachBelow([&](Node& node) {
                if (node.name != first || (found && found->IsActive())) return;
                Node* match = slash == std::string::npos ? &node : FindBelow(node, path.substr(slash + 1));
                if (match && (!found || match->IsActive())) found = match;
            });
    return found;
}

// What is shown of a node and below it, with its texts.
static std::string Tree(const Node& node, const std::string& indent = "\n") {
    const Label* label = node.Get<Label>();
    std::string text = indent + node.name + (label ? ": \"" + label->Text() + "\"" : "");
    // Children that are switched off are left out with all that is below them. The node asked for
    // is written even when it is hidden itself.
    for (int i = 0; i < node.ChildCount(); i++) if (node.Child(i).IsActiveSelf()) text += Tree(node.Child(i), indent + "  ");
    return text;
}

// Opened only when a picture or a drawing time is asked for, since a run without a window can do
// without. The size is noted before and put back afterwards: the surface is made at least 2560
// each way, but the game keeps the size it had.
static void OpenRender() {
    if (Render::IsOpen()) return;
    constexpr float largest = 2560;                      // the size may change later
    const Vec2 size = Render::ScreenSize();
    if (!Render::Open(int(std::max(size.x, largest)), int(std::max(size.y, largest)), true)) Fail("nothing can be drawn here");
    Render::SetScreenSize(int(size.x), int(size.y));
}

// Of all cores, since software may draw, on threads of its own. The first frames also make shaders and textures.
static double DrawingMilliseconds() {
    OpenRender();
    std::array<double, 9> frames;
    for (double& frame : frames) {
        const double start = CpuMilliseconds(CLOCK_PROCESS_CPUTIME_ID);
        Render::DrawFrame();
        // Waits until the drawing is really done; without it the clock would stop while commands
        // are still queued.
        glFinish();
        frame = CpuMilliseconds(CLOCK_PROCESS_CPUTIME_ID) - start;
    }
    // The fifth of nine, the median: slow first frames end up behind it and don't shift the
    // result, as they would an average.
    const auto middle = frames.begin() + frames.size() / 2;
    std::nth_element(frames.begin(), middle, frames.end());
    return *middle;
}

// Everything comes back as text, since Holds compares text and turns it into numbers only for
// "above" and "below". One word asks about the whole run or the game, more words about a node.
std::string Playtest::Read(const Words& words) const {
    const std::string& what = words[0];
    if (words.size() == 1) {
        if (what == "errors") return std::to_string(options.errors);
        // Per frame since the last command that acted. The 1 guards against dividing by zero when
        // no frame has run since.
        if (what == "work") return Round(work.milliseconds / std::max(1, work.frames));
        if (what == "diary") return LongPlay::Summary(options.save);
        if (what == "longest") return Round(work.longest);
        if (heard && what == "loudness") return Round(sound::Loudness({.channels = 2, .data = *heard}));
        if (heard && what == "peak") return Round(sound::Peak({.channels = 2, .data = *heard}));
        if (what == "draws") return std::to_string(Gpu::Drawn().drawCalls);
        if (what == "drawing") return Round(DrawingMilliseconds());
        if (what == "allocations") return Round(double(work.allocations) / std::max(1, work.frames));
        if (what == "memory") return Round(float(mallinfo2().uordblks) / 1e6f);
        if (what == "nodes") {
            int count = 0;
            for (const Scene* scene : {&Scenes::Surviving(), &Scenes::Current()})
                for (const auto& root : scene->roots) root->ForEachBelow([&](Node&) { count++; });
            return std::to_string(count);
        }
        if (const auto value = GameValue(what)) return *value;
        Fail("there is no value " + what);
    }
    const std::string path = Plain(words[1]);
    // Asked before Need, because here a node that doesn't exist is an answer, "no", and not a
    // failure. "wait for" relies on that.
    if (what == "shown") {
        const Node* node = Find(path);
        return node && node->IsActive() ? "yes" : "no";
    }
    Node& node = Need(words[1]);
    if (what == "tree") return Tree(node);
    if (what == "text") {
        const Label* label = node.GetInChildren<Label>(false);
        if (!label) Fail(path + " shows no text");
        return label->Text();
    }
    if (what == "fill") return Round(node.Need<Image>().FillAmount());
    if (what == "children") {
        int count = 0;
        for (int i = 0; i < node.ChildCount(); i++) count += node.Child(i).IsActiveSelf();
        return std::to_string(count);
    }
    const Vec3 at = node.Position();
    if (what == "position") return Round(at.x) + " " + Round(at.y) + " " + Round(at.z);
    if (what == "distance" && words.size() > 2) return Round(Distance(at, Need(words[2]).Position()));
    Fail("unknown value " + what);
}

std::string Playtest::Remembered(const Words& words) const {
    std::string value = words[0];
    // Leaves out the last two words, the relation and "remembered". From "fill Bar above
    // remembered" comes "fill Bar", the very text under which "remember fill Bar" stored its
    // value.
    for (size_t i = 1; i + 2 < words.size(); i++) value += " " + words[i];
    const auto found = remembered.find(value);
    if (found == remembered.end()) Fail("nobody remembered " + value);
    return found->second;
}

// The last two words are the relation and the wanted value, all before them is what Read gets. The
// value read is handed back in `found` also when the comparison fails, for the message.
bool Playtest::Holds(const Words& words, std::string& found) const {
    constexpr std::string_view relations[] = {"is", "has", "above", "below"};
    const std::string& relation = words[words.size() - 2];
    const std::string wanted = words.back() == "remembered" ? Remembered(words) : Plain(words.back());
    if (std::ranges::count(relations, relation) == 0) Fail("compare with is, has, above or below");
    found = Read({words.begin(), words.end() - 2});
    if (relation == "is") return found == wanted;
    if (relation == "has") return found.find(wanted) != std::string::npos;
    // Text that doesn't begin with a number counts as 0. Both comparisons are strict, so 5 is
    // neither above nor below 5.
    const double value = std::strtod(found.c_str(), nullptr);
    return relation == "above" ? value > Number(wanted) : value < Number(wanted);
}

void Playtest::Expect(const Words& words) const {
    std::string found;
    if (!Holds(words, found)) Fail("it is " + found);
}

void Playtest::Wait(const Words& given) {
    if (given.size() == 1) return Pass(Number(given[0]));
    Words words = given;
    // Taken off before anything else looks at the words, for Holds expects the relation and the
    // value at the very end: "until fill Bar above 0.5 up to 20" has to lose its last three words
    // first.
    const double limit = TakeOption(words, {"up", "to"}, 30), end = played + limit;
    std::string found = "nothing";
    const auto isThere = [&] {
        if (words[0] == "for") return Read({"shown", words[1]}) == "yes";
        if (words[0] == "until") return Holds({words.begin() + 1, words.end()}, found);
        if (words[0] != "log") Fail("wait for a node, until a value, or log \"text\"");
        const std::string text = Plain(words[1]);
        const auto line = std::ranges::find_if(log, [&](const std::string& each) { return each.find(text) != std::string::npos; });
        if (line == log.end()) return false;
        // Forgets the line found and those before it. A second wait for the same text then needs a
        // new line and isn't satisfied by the old one.
        log.erase(log.begin(), line + 1);
        return true;
    };
    // Looks before it steps, so what is already true costs no frame.
    while (!isThere()) {
        if (played > end) Fail("after " + Round(limit) + " seconds still not" + (words[0] == "until" ? "; it is " + found : ""));
        Step();
    }
}

void Playtest::Save(const std::string& picture) {
    OpenRender();
    // Without a window the frames aren't drawn, so drawing is switched on for this one. A picture
    // therefore moves the game on by a frame.
    Frame::SetDrawing(true);
    Step();
    Frame::SetDrawing(options.showsWindow);
    std::filesystem::create_directories(options.pictures);
    if (!Render::SavePicture((options.pictures / picture).string())) Fail("the picture can't be written");
}

void Playtest::Listen() {
    if (!AudioMixer::OpenUnheard()) Fail("nothing can be heard here");
    // Starts with an empty recording; a second "listen" drops the first. From now on Step adds to
    // it.
    heard.emplace();
    heardSince = played;
}

void Playtest::SaveSound(const std::string& name) const {
    if (!heard) Fail("listen first");
    std::filesystem::create_directories(options.pictures);
    sound::WriteOgg({.channels = 2, .data = *heard}, options.pictures / name);
}

// ---- acting

void Playtest::Hold(const std::string& place, double seconds) {
    const Vec2 point = PointOf(place);
    CheckReach(place, point);
    Touch(point, seconds);
}

// Twice: as somebody does who isn't sure whether he was felt. The second one may find something else there.
void Playtest::Tap(const Words& words) {
    const Vec2 point = PointOf(words[0]);
    Hold(words[0], 0.05);
    if (words.size() < 2 || words[1] != "twice") return;
    Pass(0.1);
    // At the old point and without CheckReach: after the first tap the node may be gone or
    // covered, which is just what this is meant to try.
    Touch(point, 0.05);
}

// The last step lets the game see the lifted finger before the script goes on.
void Playtest::Touch(Vec2 point, double seconds) {
    Touches::Press(0, point);
    Pass(seconds);
    Touches::Release(0, point);
    Step();
}

void Playtest::Drag(const Words& words) {
    if (words[1] != "to") Fail("drag one place to another");
    const Vec2 from = PointOf(words[0]), to = PointOf(words[2]);
    CheckReach(words[0], from);
    Touches::Press(0, from);
    Step();
    // 18 moves at 60 frames a second when no time is given, and at least two, so that the finger
    // is seen on its way and doesn't just jump.
    const int frames = std::max(2, int((words.size() > 3 ? Number(words[3]) : 0.3) * options.rate));
    for (int i = 1; i <= frames; i++) {
        Touches::Move(0, Lerp(from, to, float(i) / float(frames)));
        Step();
    }
    Pass(0.1);                                           // a list would fly on
    Touches::Release(0, to);
    Step();
}

void Playtest::Walk(const Words& given) {
    Words words = given;
    // Options are taken from the end, "up to" first. So "within 2 up to 30" is understood, while
    // the other way round leaves words over and fails below.
    const double limit = TakeOption(words, {"up", "to"}, 60), near = TakeOption(words, {"within"}, 0.5);
    if (words[0] != "to" || words.size() != 2) Fail("walk to a node or to (x, z)");
    const Ref<Node> node = words[1][0] == '(' ? nullptr : &Need(words[1]);
    Vec2 place;
    TemplateScope none;
    if (!node) ReadValue(Value{words[1], "the command"}, place, none);
    Steer(limit, [&](Vec3 hero) -> std::optional<Vec3> {
        // A node is asked for its position in each frame, so he follows one that moves. A written
        // place has only x and z and takes its height from the hero.
        const Vec3 target = node ? node->Position() : Vec3{place.x, hero.y, place.y};
        if (Distance(hero.XZ(), target.XZ()) <= near) return {};
        return target;
    });
}

// From one to the next, again and again. Who can't be reached or doesn't fall is a fault.
void Playtest::Hunt(Node& area, double minutes) {
    constexpr float blow = 1.2f;
    constexpr double limit = 120;
    const double end = played + minutes * 60;
    int fallen = 0;
    for (size_t i = 0; played < end; i++) {
        const std::vector<Node*> foes = FoesOf(area);
        if (foes.empty()) Fail("nobody is there");
        const Ref<Node> foe = foes[i % foes.size()];
        if (!IsAlive(*foe)) {
            // Time has to pass here. When all foes are down, `played` would otherwise stand still
            // and the loop would never end.
            Step();
            continue;
        }
        // Steer returns once he is close enough, and then frames pass with no finger on the
        // joystick while the foe falls. If it moves away, the next round follows it. The reference
        // is tested each time because the foe's node may be gone.
        for (const double start = played; foe && IsAlive(*foe); Step()) {
            if (played > start + limit)
                Fail(foe->name + " doesn't fall; it is at " + Round(foe->Position().x) + " " + Round(foe->Position().z));
            Steer(limit, [&](Vec3 hero) -> std::optional<Vec3> {
                if (!foe || !IsAlive(*foe) || Distance(hero.XZ(), foe->Position().XZ()) <= blow + FootOf(*foe)) return {};
                return foe->Position();
            });
        }
        fallen++;
    }
    std::cout << "  " << area.name << ": " << fallen << " fell" << std::endl;
}

void Playtest::Watch(Node& area, double minutes) {
    constexpr double limit = 60;
    std::vector<bool> stood;
    int fallen = 0;
    double last = played, longest = 0;
    for (const double end = played + minutes * 60; played < end; Step()) {
        const std::vector<Node*> foes = FoesOf(area);
        // New places begin as false, so a foe that has just been added doesn't count as fallen.
        // Only the change from standing to not standing does.
        stood.resize(foes.size());
        for (size_t i = 0; i < foes.size(); i++) {
            const bool stands = IsAlive(*foes[i]);
            if (stood[i] && !stands) {
                fallen++;
                longest = std::max(longest, played - last);
                last = played;
            }
            stood[i] = stands;
        }
        const Vec3 hero = Hero()->Position();
        if (played > last + limit) Fail("nobody has fallen in a minute; he is at " + Round(hero.x) + " " + Round(hero.z));
    }
    std::cout << "  " << area.name << ": " << fallen << " fell, never more than " << Round(longest) << " seconds apart" << std::endl;
}

// Nothing: until he has learnt a lesson. "20": or until so many seconds have passed. "to 20": until he is in that step of them all.
void Playtest::Learn(const Words& words) {
    constexpr double limit = 900, blink = 0.3;           // a popup needs that long to fade
    Wait({"for", "MainPlayer"});
    // Two measures: groups of lessons for plain "learn", single steps for "learn to 20". The
    // number of groups at the start is kept, so any change of it counts as a lesson learnt.
    const size_t known = LessonsLearnt(), wanted = words.size() > 1 ? size_t(Number(words[1])) : 0;
    const double seconds = words.size() == 1 ? Number(words[0]) : 0, end = played + (seconds > 0 ? seconds : limit);
    const auto hasLearnt = [&] { return wanted ? StepsLearnt() >= wanted : LessonsLearnt() != known; };
    while (!hasLearnt() && played < end) {
        Wish wish = NewcomersWish();
        // Gives the game a second to come up with something better, then takes whatever the second
        // answer is.
        if (wish.hesitates) {
            Pass(1);
            wish = NewcomersWish();
        }
        if (wish.press) Touch(*wish.press, 0.05);
        else if (wish.place) Steer(limit, [&](Vec3 hero) {
            // Asked anew in each frame of the walk, since the tutorial may change its mind on the
            // way. The walk ends when he is near enough, when a press or nothing is wanted
            // instead, or when the time is up.
            const Wish now = NewcomersWish();
            return now.place && Distance(hero.XZ(), now.place->XZ()) > now.near && played < end ? now.place : std::nullopt;
        });
        Pass(blink);
    }
    // With a number of seconds, running out of time is the expected end and no failure.
    if (!hasLearnt() && seconds == 0) Fail("he has learnt nothing in " + Round(limit / 60) + " minutes");
}

void Playtest::Skip() {
    Step();                                              // a scene that has just come starts with its first frame
    SkipLessons();
}

void Playtest::Live(Words words) {
    const double adverts = TakeOption(words, {"adverts"}, 0);
    // Made once and kept, so a later "live" goes on with the same player instead of a new one.
    if (!life) life = std::make_shared<LongPlay>(*this);
    life->Run(Number(words[0]), int(adverts));
}

std::string PathOf(const Node& node) { return (node.Parent() ? PathOf(*node.Parent()) + "/" : "") + node.name; }

// ": the joystick is covered by WeaponForgePanel/Root"; nothing when a finger would reach it.
static std::string WhatCoversJoystick(Vec2 place) {
    const std::vector<Node*> hits = Touches::AllAt(place);
    if (!hits.empty() && hits[0]->Get<Joystick>()) return "";
    return ": the joystick is covered by " + (hits.empty() ? "nothing that answers" : PathOf(*hits[0]));
}

// Leads the hero by the joystick, with the finger held down all the way, until getTarget returns
// nothing. That is asked before the time limit, so arriving in the last moment still counts.
// Failures within the loop are only noted in `reason`, so that the finger is lifted before the
// exception leaves.
void Playtest::Steer(double limit, const std::function<std::optional<Vec3>(Vec3 hero)>& getTarget) {
    const double end = played + limit;
    const Ref<Joystick> joystick = Scenes::Find<Joystick>(false);
    if (!joystick) Fail("there is no joystick");
    // In the middle and a quarter up: (540, 480) on a screen of 1080x1920.
    const Vec2 start = Render::ScreenSize() * Vec2{0.5f, 0.25f};
    if (const std::string covered = WhatCoversJoystick(start); !covered.empty()) Fail("he can't go" + covered);
    Touches::Press(0, start);
    std::string reason;
    // A way is kept for a moment: asked for in each frame, it would lead around a tree now on this side, now on that.
    NavPath way;
    size_t corner = 0;
    double keepUntil = 0;
    Vec3 goal;
    while (true) {
        const Node* hero = Hero();
        if (!hero) {
            reason = "there is no hero";
            break;
        }
        const Vec3 at = hero->Position();
        const std::optional<Vec3> target = getTarget(at);
        if (!target) break;
        if (played > end) {
            reason = "after " + Round(limit) + " seconds the hero stands at " + Round(at.x) + " " + Round(at.z) + WhatCoversJoystick(start);
            break;
        }
        // A new way twice a second, or at once when the target has moved more than half a metre.
        // The first round always gets here, as keepUntil starts at 0.
        if (played >= keepUntil || Distance(goal, *target) > 0.5f) {
            keepUntil = played + 0.5;
            goal = *target;
            // Skips corner 0, the beginning of the way, where he already stands.
            corner = 1;
            // Without a way he goes straight for the target, because the empty list makes `next`
            // fall back to it.
            if (!Navigation::FindPath(at, *target, Areas::All, way)) way.corners.clear();
        }
        while (corner < way.corners.size() && Distance(way.corners[corner].XZ(), at.XZ()) <= 0.3f) corner++;
        const Vec3 next = corner < way.corners.size() ? way.corners[corner] : *target;
        if (!joystick->IsHeld()) {                       // a presentation took it away
            // The joystick takes hold only of a new press, so the finger is lifted for a frame and
            // put down again.
            Touches::Release(0, start);
            Step();
            Touches::Press(0, start);
        }
        // Always pushed to its full reach; only the direction changes. With the next corner 3
        // metres to the right and 4 ahead the finger goes 0.6 of the reach to the right and 0.8
        // up. World x and z are used as right and up on the screen.
        Touches::Move(0, start + (next - at).XZ().Normalised() * joystick->reach * Screen::UnitScale());
        Step();
    }
    Touches::Release(0, start);
    Step();
    if (!reason.empty()) Fail(reason);
}

void Playtest::CheckBelongings() const {
    const std::vector<int64_t> has = Belongings();
    if (options.had.empty()) Fail("nobody has closed the game");
    // Fewer entries than before mean that the player's data isn't there yet, and comparing entry
    // by entry would read past the end.
    if (has.size() < options.had.size()) Fail("no game is loaded");
    for (size_t i = 0; i < options.had.size(); i++)
        if (has[i] < options.had[i])
            Fail("of " + NameOfBelonging(i) + " he had " + std::to_string(options.had[i]) + ", now " + std::to_string(has[i]));
}

void Playtest::SetClock(const Words& words) {
    DateTime date;
    const int days = std::sscanf(words[0].c_str(), "%d-%d-%d", &date.year, &date.month, &date.day);
    const int hours = std::sscanf(words[1].c_str(), "%d:%d:%d", &date.hour, &date.minute, &date.second);
    // The seconds may be left out, the rest may not.
    if (days < 3 || hours < 2) Fail("write clock 2026-01-05 08:00:00");
    Time::SetCalendar(Time::SecondsOf(date) - LocalOffset, LocalOffset);
}
