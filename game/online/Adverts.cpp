/*
 * Shows a house advert over the game and reports its course through Notices. Show creates the
 * screen and numbers the advert, which then counts down by itself. Closing it sends Rewarded if
 * the countdown had ended, then Closed. The account is shared by the whole file, so log lines
 * appear only after Start has set one that wants them.
 */
#include "game/online/Adverts.h"

#include "engine/base/Log.h"
#include "engine/object/Template.h"
#include "engine/time/Time.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Controls.h"

#include <set>

static Adverts::Account account;
static std::set<std::string> places;
static int showing = 0;
static Adverts::Script script;

static void Tell(Adverts::Notice notice, int number, const char* text) {
    if (account.writesLog) Log::Info(std::string("[广告] ") + text);
    Adverts::Notices()(notice, number);
}

class HouseAdvert : public Component {
    COMPONENT(HouseAdvert, Component, seconds)
public:
    int number = 0;

    void OnCreate() override { GetNode().Get("Close").Need<Button>().onClick.Add(Bind<&HouseAdvert::Close>(this)); }

    void OnFrame() override {
        seconds -= Time::RealDelta();
        // Rounded up and held at 0: with 4.2 seconds left it shows 5, and 0 appears only when the
        // wait is over.
        GetNode().Get("Wait/Seconds").Need<Label>().SetText(std::to_string(int(std::ceil(std::max(seconds, 0.f)))));
        GetNode().Get("Wait").SetActive(seconds > 0);
        GetNode().Get("Done").SetActive(seconds <= 0);
    }

private:
    void Close() {
        // Both values are copied first because the component goes with the screen that is
        // destroyed next.
        const bool isWatched = seconds <= 0;
        const int ended = number;
        Destroy(*GetNode().Parent());
        if (isWatched) Tell(Adverts::Notice::Rewarded, ended, "看完");
        Tell(Adverts::Notice::Closed, ended, "关闭");
    }

    float seconds = 5;
};
COMPONENT_TYPE(HouseAdvert)

Listeners<Adverts::Notice, int>& Adverts::Notices() {
    static Listeners<Notice, int> notices("Adverts");
    return notices;
}

void Adverts::Start(const Account& own, Callback<bool> completed) {
    account = own;
    if (script.start) completed(*script.start);
}

void Adverts::KeepReady(const std::string& place) {
    // A set, so asking again for a place adds nothing, yet Loaded is sent each time.
    places.insert(place);
    Tell(Notice::Loaded, 0, "就绪");
}

bool Adverts::IsReady(const std::string& place) { return script.isReady && places.contains(place); }
void Adverts::SetScript(const Script& own) { script = own; }

int Adverts::Show(const std::string& place) {
    Node& screen = Canvas::MakeScreen("Advert");
    screen.SurviveScenes();
    Canvas& canvas = screen.Need<Canvas>();
    canvas.sortingLayer = SortingLayer::Effect;
    canvas.order = 1000;
    // Numbers start at 1, so 0 in a notice stands for no showing.
    Instantiate(*Template::Load("adverts/House"), &screen).Need<HouseAdvert>().number = ++showing;
    if (account.writesLog) Log::Info("[广告] 播放：" + place);
    return showing;
}
