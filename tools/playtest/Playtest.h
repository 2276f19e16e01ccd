// Plays the game as a player does: taps, drags, walks, waits and looks. README.md describes the commands.
#pragma once

#include "engine/object/Node.h"

#include <filesystem>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

class LongPlay;

std::string PathOf(const Node& node);                    // from its root

class Playtest {
public:
    struct Options {
        std::filesystem::path save;                      // the folder of the save; empty: as it is
        std::filesystem::path pictures = ".";
        int64_t calendar = 1767571200;                   // UTC; in the game it is 2026-01-05 08:00
        int rate = 90;                                   // frames a second
        std::string size;                                // of the screen in pixels, "1080x1920"; empty: a usual phone
        bool showsWindow = false;
        int errors = 0;                                  // logged before a restart
        uint64_t seed = 0;                               // of the game's random numbers
        std::vector<int64_t> had;                        // his belongings before a restart
    };
    // Only prepares the ground: the game is started by the caller.
    explicit Playtest(Options options);
    ~Playtest();

    void Do(const std::string& line);                    // raises InvalidOperation with the reason when it can't be done or isn't so
    void Pass(double seconds);
    double Played() const { return played; }
    void Touch(Vec2 point, double seconds);              // in pixels
    // The finger on the joystick leads along the way that the hero could walk, until there is no place to go to.
    void Steer(double limit, const std::function<std::optional<Vec3>(Vec3 hero)>& getTarget);
    Options Here() const;                                // to go on in another process

    static inline thread_local size_t Allocations = 0;   // counted by the program

    static Node* Find(const std::string& path);          // an active one if there is any
    std::string Read(const std::vector<std::string>& words) const;           // a value, see README.md

private:
    using Words = std::vector<std::string>;
    void Step();
    void Wait(const Words& words);
    void Tap(const Words& words);
    void Hold(const std::string& place, double seconds);
    void Drag(const Words& words);
    void Walk(const Words& words);
    void Hunt(Node& area, double minutes);
    void Watch(Node& area, double minutes);              // he hunts by himself
    void Learn(const Words& words);
    void Skip();                                         // all lessons
    void Live(Words words);
    void CheckBelongings() const;                        // since the last restart
    void Seed(uint64_t seed);
    void SetClock(const Words& words);
    void Save(const std::string& picture);
    void Resize(const std::string& size);
    void Listen();
    void SaveSound(const std::string& name) const;
    std::string Remembered(const Words& words) const;
    void Expect(const Words& words) const;
    bool Holds(const Words& words, std::string& found) const;                // "VALUE is X"; found: the value

    Options options;
    double played = 0;
    struct {                                             // since the last command that did something
        double milliseconds = 0, longest = 0;
        size_t allocations = 0;
        int frames = 0;
    } work;
    std::optional<std::vector<float>> heard;             // since he listens
    double heardSince = 0;
    int logSink = 0;
    std::vector<std::string> log;                        // since the last line that was waited for
    std::map<std::string, std::string> remembered;       // by the value as it was asked for
    std::shared_ptr<LongPlay> life;                      // who plays on by himself
};
