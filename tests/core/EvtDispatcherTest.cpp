/*
 * Checks the order in which EvtDispatcher calls listeners, changes and nested events during a
 * call, errors, and the typed reading of EvtArgs. Listeners add their letter to the shared heard,
 * which Raise empties before it triggers, so the string tells who heard and when. The dispatcher
 * outlives each test, so the expected strings also rely on listeners dropping out with their
 * objects.
 */
#include "game/core/EvtDispatcher.h"

#include "engine/base/Log.h"
#include "game/core/GameTypes.h"

#include <gtest/gtest.h>

namespace {
std::string heard;

struct Listener : Object {
    char name;
    Listener* removes = nullptr;
    explicit Listener(char name) : name(name) {}
    void Hear() {
        heard += name;
        // Bound anew, so the entry has to be found by its object and method.
        if (removes) EvtDispatcher::RemoveListener(Events::OnBackHome, Bind<&Listener::Hear>(removes));
    }
    void Fail() { throw InvalidOperation("no"); }
    void Listen() { EvtDispatcher::AddListener(Events::OnBackHome, Bind<&Listener::Hear>(this)); }
};

std::string Raise() {
    heard.clear();
    EvtDispatcher::Trigger(Events::OnBackHome);
    return heard;
}
}

TEST(EvtDispatcher, NewestFirstAndNobodyTwiceOrAfterLeaving) {
    Listener a('a'), b('b'), c('c');
    a.Listen();
    b.Listen();
    c.Listen();
    EXPECT_EQ(Raise(), "cba");
    c.removes = &b;                                      // an older one, while it waits for its turn
    EXPECT_EQ(Raise(), "ca");
    // c asks for b's removal again, which must do nothing when b is already gone.
    EXPECT_EQ(Raise(), "ca");
    a.Listen();
    EXPECT_EQ(Raise(), "aca");                           // twice asked, twice told
    {
        Listener gone('x');
        gone.Listen();
        EXPECT_EQ(Raise(), "xaca");
    }
    EXPECT_EQ(Raise(), "aca");
    EXPECT_FALSE(EvtDispatcher::HasEvent(Events::OnCoinAnim));
    EXPECT_TRUE(EvtDispatcher::HasEvent(Events::OnBackHome));
}

TEST(EvtDispatcher, WhoHearsMayTellMore) {
    struct Teller : Listener {
        using Listener::Listener;
        int times = 2;
        void Tell() { if (times-- > 0) EvtDispatcher::Trigger(Events::OnBackHome); }
    } teller('t');
    Listener a('a'), b('b');
    a.Listen();
    EvtDispatcher::AddListener(Events::OnBackHome, Bind<&Teller::Tell>(&teller));
    b.Listen();
    // The order is b, teller, a. Each of the first two Tell calls raises the event again before a
    // has its turn, which gives three b; then the three rounds end one after another with an a
    // each.
    EXPECT_EQ(Raise(), "bbbaaa");
}

TEST(EvtDispatcher, AnErrorNamesTheEventAndTheOthersHear) {
    Listener a('a'), broken('b');
    a.Listen();
    // Added after a, so it is called first and its error comes before a's turn.
    EvtDispatcher::AddListener(Events::OnBackHome, Bind<&Listener::Fail>(&broken));
    std::string log;
    const int sink = Log::AddSink([&](LogLevel, std::string_view line) { log += line; });
    EXPECT_EQ(Raise(), "a");
    Log::RemoveSink(sink);
    EXPECT_EQ(log, "Event is Trigger:OnBackHome:no");
}

TEST(EvtDispatcher, ArgumentsKeepTheirType) {
    const EvtArgs args(CurrencyType::Elixir, 2.5f);
    EXPECT_EQ(args.Get<CurrencyType>(0), CurrencyType::Elixir);
    EXPECT_EQ(args.Get<float>(1), 2.5f);
    // The stored type has to match exactly: an enum isn't read as its number, nor a float as a
    // double.
    EXPECT_THROW(args.Get<int>(0), ArgumentError);
    EXPECT_THROW(args.Get<double>(1), ArgumentError);
    // Index 2 lies past the two arguments, so the fallback is returned.
    EXPECT_EQ(args.Get<int>(2, -1), -1);
}
