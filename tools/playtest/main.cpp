// playtest [options] SCRIPT: plays the game from a script. README.md describes both.
#include "engine/Frame.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/render/Render.h"
#include "engine/resources/AssetPackage.h"
#include "engine/resources/Files.h"
#include "tools/playtest/Game.h"
#include "tools/playtest/Playtest.h"
#include "tools/playtest/Publisher.h"

#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <fstream>
#include <iostream>
#include <new>
#include <unistd.h>

#ifndef __SANITIZE_ADDRESS__                             // which watches memory itself
// The counter is thread_local, so each thread counts its own allocations. Nothing in here may use
// new itself, or it would call itself without end.
void* operator new(std::size_t size) {
    Playtest::Allocations++;
    if (void* memory = std::malloc(size)) return memory;
    throw std::bad_alloc();
}
// Memory from malloc has to go back through free, so both forms of delete are replaced along with
// new.
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }
#endif

namespace {
constexpr char usage[] = "Use: playtest [OPTION ...] SCRIPT\n"
                         "     --save FOLDER, --start SAVE.json     the save it goes on with, or begins with a copy of\n"
                         "     --pictures FOLDER, --content FOLDER\n"
                         "     --seed N, --rate FRAMES, --size WIDTHxHEIGHT\n"
                         "     --window, --log                      shows the game, or all that is logged\n"
                         "tools/playtest/README.md tells what a script can say; tests/play has some.";

struct Run {
    Playtest::Options options;
    // The link leads to the running program, and its folder's parent holds the content:
    // /game/build/playtest gives /game/content, wherever it is started from.
    std::filesystem::path content = std::filesystem::canonical("/proc/self/exe").parent_path().parent_path() / "content";
    std::string script;
    std::filesystem::path start;                         // a save; empty: the one beside the script, if any
    int from = 0;                                        // lines that another process has done
    // A temporary save folder is emptied before the first line and removed at the end. A folder
    // named with --save is neither, unless --temporary follows.
    bool isTemporary = true, showsLog = false;
    // Seconds, summed over the processes before this one.
    double played = 0;
};

Run ReadArguments(int count, char** arguments) {
    Run run;
    for (int i = 1; i < count; i++) {
        const std::string name = arguments[i];
        // Takes the next word and moves i past it, so the loop doesn't read a value as an option
        // or as the script.
        const auto value = [&] {
            if (i + 1 >= count) throw ArgumentError(name + " needs a value");
            return std::string(arguments[++i]);
        };
        if (name == "--save") {
            run.options.save = value();
            run.isTemporary = false;
        } else if (name == "--start") run.start = value();
        else if (name == "--pictures") run.options.pictures = value();
        else if (name == "--content") run.content = value();
        else if (name == "--rate") run.options.rate = std::stoi(value());
        else if (name == "--size") run.options.size = value();
        else if (name == "--seed") run.options.seed = std::stoull(value());
        else if (name == "--window") run.options.showsWindow = true;
        else if (name == "--log") run.showsLog = true;
        else if (name == "--from") run.from = std::stoi(value());            // these: from before a restart
        else if (name == "--at") run.options.calendar = std::stoll(value());
        else if (name == "--played") run.played = std::stod(value());
        else if (name == "--errors") run.options.errors = std::stoi(value());
        else if (name == "--had") run.options.had.push_back(std::stoll(value()));
        else if (name == "--temporary") run.isTemporary = true;
        else if (name == "--help" || name == "-h") throw ArgumentError(usage);
        else if (name.starts_with("-")) throw ArgumentError("unknown option " + name + "\n" + usage);
        else run.script = name;
    }
    if (run.script.empty()) throw ArgumentError(usage);
    // The process id keeps runs at the same time out of each other's folders.
    if (run.options.save.empty()) run.options.save = std::filesystem::temp_directory_path() / ("playtest-" + std::to_string(getpid()));
    return run;
}

// A new process with the same save, as when a player closes the game and opens it again.
[[noreturn]] void StartAgain(const Run& run, const Playtest::Options& here, int line, double played) {
    // Takes the state from here, not from the options of this run, since clock, errors and
    // belongings have moved on. --start is left out: the save already lies in the folder.
    std::vector<std::string> words{"playtest", "--save", here.save, "--pictures", here.pictures, "--content", Files::Root(),
        "--rate", std::to_string(here.rate), "--from", std::to_string(line), "--at", std::to_string(here.calendar),
        "--played", std::to_string(played), "--errors", std::to_string(here.errors), "--seed", std::to_string(here.seed),
        run.script};
    if (!here.size.empty()) words.insert(words.end(), {"--size", here.size});
    for (const int64_t amount : here.had) words.insert(words.end(), {"--had", std::to_string(amount)});
    // Has to stand after --save, which clears isTemporary when the arguments are read.
    if (run.isTemporary) words.push_back("--temporary");
    if (run.showsLog) words.push_back("--log");
    if (here.showsWindow) words.push_back("--window");
    // These point into the strings of words, which must not change from here on. execv wants a
    // null at the end.
    std::vector<char*> arguments;
    for (std::string& word : words) arguments.push_back(word.data());
    arguments.push_back(nullptr);
    // execv drops this process with its buffers, so text that isn't flushed would be lost.
    std::cout.flush();
    execv("/proc/self/exe", arguments.data());
    // Reached only when execv has failed.
    throw InvalidOperation(std::strerror(errno));
}

// The lines with their numbers; what stands between "repeat 20" and "end" so many times, with 1 to 20 in place of TURN.
struct Line { int number; std::string text; };
// Blocks are unrolled when their end is read, so inner ones come first. Each unrolling replaces
// the first TURN of a line: in "tap TURN TURN" within two repeats, the first gets the inner number
// and the second the outer one. Copies keep the line number of the file for messages.
std::vector<Line> ReadScript(const std::string& script) {
    std::ifstream file(script);
    if (!file) throw ArgumentError(script + ": no such script");
    std::vector<Line> lines;
    std::vector<std::pair<size_t, int>> repeats;         // where each begins, and how often
    std::string text;
    for (int number = 1; std::getline(file, text); number++) {
        if (text.starts_with("repeat ")) repeats.emplace_back(lines.size(), std::stoi(text.substr(7)));
        else if (text != "end") lines.push_back({number, text});
        else {
            if (repeats.empty()) throw ArgumentError(script + ": an end without a beginning");
            const auto [first, times] = repeats.back();
            repeats.pop_back();
            // A copy, because resize cuts these lines off. With 2 lines before it, a block of 2
            // repeated 3 times leaves 2 + 6 = 8; repeated 0 times it vanishes.
            const std::vector<Line> block(lines.begin() + std::ptrdiff_t(first), lines.end());
            lines.resize(first);
            for (int i = 1; i <= times; i++)
                for (Line line : block) {
                    const size_t turn = line.text.find("TURN");
                    if (turn != std::string::npos) line.text.replace(turn, 4, std::to_string(i));
                    lines.push_back(line);
                }
        }
    }
    return lines;
}

// Returns 0 when the script got through and 1 when a line failed; what is thrown outside the loop
// over the lines goes on to main.
int Play(const Run& run) {
    const std::vector<Line> lines = ReadScript(run.script);
    Log::SetConsole(run.showsLog);
    AssetPackage::LongestStep = 1e9;                     // every run with the same seed is the same
    Random().Seed((run.options.seed << 32) + uint64_t(run.from) + 1);
    // Prints the first 20 errors; with --log the console shows them already.
    Log::AddSink([&, shown = 0](LogLevel level, std::string_view text) mutable {
        if (level == LogLevel::Error && shown++ < 20 && !run.showsLog) std::cout << "  error: " << text << "\n";
    });

    // Only the first process may do this. The restart is itself a line, so from is at least 1
    // afterwards and the save stays.
    if (run.isTemporary && run.from == 0) std::filesystem::remove_all(run.options.save);         // of a process that was killed
    const auto beside = std::filesystem::path(run.script).replace_extension(".json");
    // The save beside the script serves only a temporary folder; one given with --save keeps its
    // own content unless --start names another.
    const bool hasOwn = run.start.empty() && run.isTemporary && std::filesystem::exists(beside);
    if (const auto save = hasOwn ? beside : run.start; run.from == 0 && !save.empty()) {
        std::filesystem::create_directories(run.options.save);
        std::filesystem::copy_file(save, run.options.save / "save.json", std::filesystem::copy_options::overwrite_existing);
    }

    // Done in each process and before StartGame, since the game reads its settings from the
    // environment that Open fills. The players' file lies with the save and so goes through
    // restarts with it.
    if (const auto codes = std::filesystem::path(run.script).replace_extension(".codes"); std::filesystem::exists(codes)) {
        std::filesystem::create_directories(run.options.save);
        Publisher::Open(codes, run.options.save / "publisher.json");
    }

    Playtest::Options here = run.options;
    double played = run.played;
    // Counts lines after the repeats are unrolled, not lines of the file.
    size_t next = size_t(run.from);
    bool startsAgain = false;
    double hours = 0;                                    // until he plays again
    std::string reason;
    {
        // This block ends before StartAgain, so that play is destroyed properly; execv wouldn't
        // run its destructor.
        Playtest play(run.options);
        StartGame();
        play.Pass(0);
        try {
            while (!startsAgain && next < lines.size()) {
                const std::string& line = lines[next++].text;
                startsAgain = line.starts_with("restart");
                // "restart 8" is longer than the 8 characters of "restart " and gives 8 hours,
                // which put the calendar 28800 seconds ahead. A bare "restart" adds none.
                if (startsAgain && line.size() > 8) hours = std::stod(line.substr(8));
                play.Do(line);
            }
        } catch (const std::exception& error) { reason = error.what(); }
        here = play.Here();
        here.calendar += int64_t(hours * 3600);
        played += play.Played();
        Frame::Quit();
        Render::Close();
    }
    if (!reason.empty()) {
        // next has already moved past the line that failed.
        const Line& line = lines[next - 1];
        std::cout << run.script << ":" << line.number << ": " << line.text << "\n  " << reason << std::endl;
    } else if (startsAgain) StartAgain(run, here, int(next), played);
    // Also after a failed line, but not at a restart, because StartAgain doesn't return and the
    // next process needs the folder.
    if (run.isTemporary) std::filesystem::remove_all(here.save);
    // 125.7 seconds are shown as 2:05.
    std::printf("%s: played %d:%02d, %d errors in the log\n", run.script.c_str(), int(played) / 60, int(played) % 60, here.errors);
    return reason.empty() ? 0 : 1;
}
}

int main(int count, char** arguments) {
    try {
        const Run run = ReadArguments(count, arguments);
        // Before Play, which starts the game; StartAgain hands the root on as --content.
        Files::SetBakedRoot(run.content);
        return Play(run);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        // Sets bad arguments or an unreadable script apart from a script that failed, which gives
        // 1.
        return 2;
    }
}
