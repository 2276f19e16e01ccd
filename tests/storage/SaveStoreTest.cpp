/*
 * Checks a save store against real files in a temporary folder: what it reads back, which of
 * several files it believes, and what it leaves on disk. The tests put torn, altered or unreadable
 * files in place, or make the disk refuse, then open a store and look at its records and at the
 * file names around it. A store holds its save exclusively while it lives, so the tests end one
 * before opening the next on the same path. Records are put and got as JSON text, and a separate
 * test takes described structs through that format and back.
 */
#include "engine/storage/SaveStore.h"

#include "engine/base/Errors.h"
#include "engine/storage/RecordJson.h"

#include <gtest/gtest.h>

#include <atomic>
#include <csignal>
#include <fstream>

#include <sys/mman.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

namespace fs = std::filesystem;

namespace {
class SaveStoreTest : public testing::Test {
protected:
    SaveStoreTest() {
        // Emptied before use as well: a process that was killed leaves its folder behind, and
        // process numbers come round again.
        fs::remove_all(folder);
        fs::create_directories(folder);
    }
    ~SaveStoreTest() override { fs::remove_all(folder); }
    // The stream is a temporary, so the bytes are flushed and the file closed when the statement
    // ends.
    static void Write(const fs::path& path, const std::string& text) { std::ofstream(path, std::ios::binary) << text; }

    const fs::path folder = fs::temp_directory_path() / ("emberwalk-store-" + std::to_string(getpid()));
    const fs::path file = folder / "save.json";
};

struct Inner { int64_t stamp = 0; std::string text; };
DESCRIBE(Inner, (), (stamp, text))
struct Outer {
    float amount = 0;
    bool flag = false;
    std::map<int, Inner> byNumber;
    std::vector<std::shared_ptr<Inner>> slots;
    // Int and float are separate alternatives, and comparing variants compares the alternative
    // first. So 5.f has to come back as a float and 5 as an int, though the numbers are equal.
    std::map<std::string, std::variant<bool, int, float, std::string>> state;
    int untouched = 7;
};
DESCRIBE(Outer, (), (amount, flag, byNumber, slots, state, untouched))
}

TEST_F(SaveStoreTest, RecordsComeBackAsTheyWere) {
    Outer record;
    record.amount = 0.1f;
    // INT64_MIN + 5 has no exact double, so it survives only if integers never pass through one.
    // In the second text 0xff can't occur in UTF-8 and 0xe9 lacks its following bytes, so each
    // becomes one U+FFFD.
    record.byNumber = {{-3, {INT64_MIN + 5, "铜钱 \"\\\n\x01"}}, {12, {1, "broken \xff\xe9 end"}}};
    record.slots = {nullptr, std::make_shared<Inner>(Inner{2, ""})};
    record.state = {{"a", 5.f}, {"b", 5}, {"c", true}, {"d", std::string("x")}};
    std::string text;
    WriteJson(text, record);
    Outer read;
    ReadJson(Json::parse(text), read);
    EXPECT_EQ(read.amount, 0.1f);
    EXPECT_EQ(read.byNumber[-3].stamp, INT64_MIN + 5);
    EXPECT_EQ(read.byNumber[-3].text, record.byNumber[-3].text);
    EXPECT_EQ(read.byNumber[12].text, "broken \uFFFD\uFFFD end");
    EXPECT_FALSE(read.slots[0]);
    EXPECT_EQ(read.slots[1]->stamp, 2);
    EXPECT_EQ(read.state, record.state);

    // The assignment empties the record before it is read into, so 7 is the member's default: null
    // leaves a field alone. A whole number is accepted for a float.
    ReadJson(Json::parse(R"({"amount": 2, "untouched": null})"), read = {});
    EXPECT_EQ(read.amount, 2);
    EXPECT_EQ(read.untouched, 7);
    // In turn: text for a number, a value above the int limit of 2147483647, a fraction for an
    // int, an object for a list, and a key that is no number in a map with int keys.
    for (const char* wrong : {R"({"amount": "2"})", R"({"untouched": 3000000000})", R"({"untouched": 1.5})", R"({"slots": {}})",
             R"({"byNumber": {"x": {}}})"})
        EXPECT_THROW(ReadJson(Json::parse(wrong), read), FormatError) << wrong;
}

TEST_F(SaveStoreTest, TheNewestWholeFileCounts) {
    // Each call opens the store anew and lets go of it on return, so the second call can open the
    // same file.
    const auto written = [&](const std::string& value) {
        SaveStore store(file);
        store.Put("A", value);
        return store.Text();
    };
    const std::string before = written("1"), after = written("2"), torn = after.substr(0, after.size() / 2);
    std::string flipped = after;                         // a record's name: it would begin a new game
    // Flipping the lowest bit turns A into @. The name is still a proper one, so parsing alone
    // wouldn't notice; the store must, and fall back to the previous file.
    flipped[after.find('A')] ^= 1;
    // The plain {"A": 3} is accepted as it stands. The 70000 brackets would take a recursive
    // parser 70000 levels deep, and have to count as a broken file, not end the program.
    const struct { std::string now, previous, expected; } cases[]{
        {after, before, "2"}, {after, torn, "2"}, {"", before, "1"}, {torn, before, "1"}, {std::string(40, '\0'), before, "1"},
        {flipped, before, "1"}, {"{\"A\": 3}", before, "3"}, {std::string(70000, '['), before, "1"}};
    for (const auto& each : cases) {
        fs::remove_all(folder);
        fs::create_directories(folder);
        if (!each.now.empty()) Write(file, each.now);
        Write(folder / "save.json.previous", each.previous);
        Write(folder / "save.json.new", torn);
        SaveStore store(file);
        EXPECT_EQ(store.Get("A"), each.expected) << each.now.substr(0, 99) << "|" << each.previous;
        EXPECT_FALSE(fs::exists(folder / "save.json.broken1")) << "before it is of use";
        store.Accept();
        // Only Accept() moves a broken file away, and only if there was one: a torn file with the
        // answer "1" leaves broken1, while a missing file gives "1" too but leaves nothing.
        EXPECT_EQ(fs::exists(folder / "save.json.broken1"), !each.now.empty() && each.expected == "1");
    }
}

TEST_F(SaveStoreTest, OneGameAtATime) {
    std::optional<SaveStore> first(file);
    // Both stores are in one process, so a lock that belongs to the process as a whole would not
    // be enough.
    EXPECT_THROW(SaveStore second(file), SaveInUse);
    first.reset();
    SaveStore second(file);
}

// What can't be read may be whole: nothing may take its place.
TEST_F(SaveStoreTest, AFileThatRefusesStopsTheLoad) {
    fs::create_directories(file);                        // stands for a disk that fails
    // This one is readable, and still must not be used: falling back is for a file whose content
    // is broken, not for one that can't be read.
    Write(folder / "save.json.previous", "{}");
    EXPECT_THROW(SaveStore store(file), SaveUnreadable);
    EXPECT_TRUE(fs::is_directory(file));
}

// Killed, the program loses nothing that was written. When the power goes, the newest file may be torn, and all that was settled
// is there.
using SaveStoreWaiting = SaveStoreTest;
// The alias gives this slow test a suite name of its own, by which it can be filtered.
TEST_F(SaveStoreWaiting, KilledAtAnyMoment) {
    struct Told { std::atomic<int> begun = -1, written = -1, settled = -1; };
    // Mapped as shared before the fork, so that what the child tells outlives it. Ordinary memory
    // would be copied, and the parent would see nothing.
    void* const shared = mmap(nullptr, sizeof(Told), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    // Constructed in place for the sake of the -1 values: fresh pages are zero, which would claim
    // that write 0 was done.
    Told& told = *new (shared) Told;
    const auto numberIn = [](const SaveStore& store) {
        if (!store.Has("A")) return -1;
        // The x in front keeps 112 from passing for 12.
        EXPECT_TRUE(store.Get("B").ends_with("x" + store.Get("A") + "\"")) << "both records are of one write";
        return std::stoi(store.Get("A"));
    };
    int newest = -1, patience = 500;                     // microseconds: on a busy disk the first write takes its time, too
    for (int round = 0; round < 300; round++) {
        const pid_t child = fork();
        if (child == 0) {
            SaveStore store(file);
            // Told only once the store is open, so the parent's waiting time is spent on writes
            // and not on loading.
            told.begun = round;
            // Goes on after the last number known to be on disk, and ends only by being killed.
            for (int n = told.written + 1;; n++) {
                store.Put("A", std::to_string(n));
                store.Put("B", "\"" + std::string(100000, 'x') + std::to_string(n) + "\"");
                store.Write();
                // Set after Write() has returned. A kill between the two leaves the file one ahead
                // of this number, which is why the parent checks for at least, not for equal.
                told.written = n;
                if (n % 3 == 0) {
                    store.Settle();
                    told.settled = n;
                }
            }
        }
        while (told.begun < round) usleep(100);          // a busy machine takes its time to start it
        // The moment moves by 31 microseconds a round, from 500 to 9769 in the last, so that kills
        // fall on different steps of a write.
        usleep(useconds_t(patience + round * 31));
        kill(child, SIGKILL);
        // Once the child is reaped its files are closed, and the parent can open the store.
        waitpid(child, nullptr, 0);
        ASSERT_GE(numberIn(SaveStore(file)), told.written);
        newest = std::max(newest, told.written.load());
        if (newest < 0) patience += 500;
        if (round % 2 == 0 || !fs::exists(file)) continue;
        // Odd rounds also play the power cut: round 1 leaves a 300th of the file, round 299 nearly
        // all.
        fs::resize_file(file, fs::file_size(file) * size_t(round) / 300);
        // What survived the cut becomes the new starting point, or the next round would demand
        // writes that are gone.
        told.written = numberIn(SaveStore(file));
        ASSERT_GE(told.written, told.settled);
        fs::remove(folder / "save.json.broken1");
    }
    // With no write at all every check above would hold as -1 against -1.
    EXPECT_GT(newest, 0) << "nothing was ever written";
    munmap(shared, sizeof(Told));
}

TEST_F(SaveStoreTest, AKeptCopyComesBack) {
    const auto save = [](SaveStore& store, const char* value) {
        store.Put("A", value);
        return store.Write();
    };
    {
        SaveStore store(file);
        ASSERT_TRUE(save(store, "1"));
        ASSERT_TRUE(store.KeepCopy());
        // After two more saves, 1 is neither the newest nor the one before it.
        for (const char* later : {"2", "3"}) ASSERT_TRUE(save(store, later));
        store.Settle();
    }
    {
        // The first store has left its scope by now, otherwise this would throw SaveInUse.
        SaveStore next(file);
        EXPECT_EQ(next.Get("A"), "3");
        ASSERT_TRUE(next.GoBack());                      // 3 is of no use
        EXPECT_EQ(next.Get("A"), "1");
        next.Accept();
    }
    SaveStore last(file);
    EXPECT_EQ(last.Get("A"), "1");
    EXPECT_FALSE(fs::exists(folder / "save.json.kept"));
    EXPECT_TRUE(fs::exists(folder / "save.json.aside1"));
}

// The restored save lies aside already when the program ends: the kept one is the only one.
TEST_F(SaveStoreTest, AKeptCopyStaysUntilAnotherSaveHoldsIt) {
    const fs::path kept = folder / "save.json.kept";
    Write(kept, R"({"A": 1})");
    // Folders stand for a full disk.
    for (const char* full : {"save.json.new", "save.json.previous.new"}) fs::create_directory(folder / full);
    // No start can write the save elsewhere, so Accept() must leave the kept copy for the next
    // one.
    for (int start = 1; start <= 3; start++) {
        SaveStore store(file);
        ASSERT_TRUE(store.Has("A")) << "in start " << start;
        store.Accept();
    }
    Write(file, R"({"A": 2})");
    Write(kept, R"({"A": 1})");
    SaveStore(file).Accept();
    EXPECT_TRUE(fs::exists(folder / "save.json.aside1")) << "the disk hasn't the restored one yet";
    EXPECT_FALSE(fs::exists(kept)) << "it would come back before what is played from now on";
}

TEST_F(SaveStoreTest, AFullDiskIsNotFilledWithHalves) {
    rlimit before;
    getrlimit(RLIMIT_FSIZE, &before);
    // Going over the limit raises this signal, which ends the process by default. Ignored, the
    // write fails with an error instead, as on a full disk.
    std::signal(SIGXFSZ, SIG_IGN);
    SaveStore store(file);
    store.Put("A", '"' + std::string(100'000, 'a') + '"');
    // Only the soft limit drops. The hard one stays, so the old value can be set again below.
    const rlimit small{50'000, before.rlim_max};
    setrlimit(RLIMIT_FSIZE, &small);
    EXPECT_FALSE(store.Write());
    EXPECT_TRUE(store.SetAside().empty());
    setrlimit(RLIMIT_FSIZE, &before);
    // The store is still open, so its lock file is there. The half-written 50000 bytes must not
    // be.
    for (const auto& left : fs::directory_iterator(folder)) EXPECT_EQ(left.path().filename(), "save.json.lock");
}

TEST_F(SaveStoreTest, WhatWasSetAsideStays) {
    SaveStore store(file);
    for (const char* value : {"1", "2"}) {
        store.Put("A", value);
        ASSERT_FALSE(store.SetAside().empty());
    }
    // Each is a complete save that opens as a store of its own, even while the first store is
    // open, since the lock goes with the path.
    for (const char* number : {"1", "2"}) EXPECT_EQ(SaveStore(folder / ("save.json.aside" + std::string(number))).Get("A"), number);
}
