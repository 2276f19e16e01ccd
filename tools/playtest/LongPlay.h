// Somebody who plays on and on, as players do: he does what he is taught and asked, hunts where he is strong enough, carries home,
// spends on what makes him stronger, and tries the next king when he dares. He only taps and steers; he reads the game's state as
// others read the screen. He tells the minute of everything new.
#pragma once

#include "engine/base/Maths.h"

#include <filesystem>
#include <functional>
#include <map>
#include <set>
#include <string>
#include <vector>

class Node;
class Playtest;

class LongPlay {
public:
    explicit LongPlay(Playtest& player) : player(player) {}
    void Run(double minutes, int adverts);               // how many he will watch at most

    struct Entry { double minute = 0; std::string news; };
    static std::vector<Entry> ReadDiary(const std::filesystem::path& save);
    static std::string Summary(const std::filesystem::path& save);           // the diary beside its targets

private:
    void Step();
    void Count();
    bool Tap(Node* control);                             // false: it can't be reached now
    bool Tap(const std::string& place);
    bool Watch(Node* advert);                            // false: he can't, or has seen enough
    bool Watch(const std::string& place);
    bool WalkTo(Vec3 place, float near, double limit, const std::function<bool()>& hasEnough = {});
    void LeaveScreens();

    // ---- what he does at home, or whenever he can pay for it
    void Spend();
    void Forge();
    void Grow();
    void Arm();
    void Collect();
    void Draw();
    void OpenBoxes();
    bool Build();
    void Climb();
    bool BuyTicket();
    void Bless();

    // ---- out in the lands
    void Act();
    bool Hunt(int kind, double seconds);                 // 0: whoever is right
    bool Duel(int foe);                                  // with a king, or who is as strong
    void PickUp();
    bool FetchBox();
    void GoHome();
    int BestArea() const;
    bool IsTooHard(int area) const;
    float Dps() const;
    float Strength() const;

    void Tell(const std::string& news);
    void TellMilestones();
    std::set<std::string> told;
    bool isRemembering = false, armsFirst = false;
    int adverts = 0;                                     // that he will still watch
    float reserve = 1e9f;                                // coins that he saves; all that he has when he begins
    double countedAt = 0, spentAt = -1e9, boxAt = -1e9, climbedAt = -1e9, collectedAt = -1e9, blessedAt = -1e9, homeAt = 0;
    std::map<std::string, double> spent;                 // seconds, by what he did
    std::map<int, float> drivenOutWith;                  // how strong he was, by land
    std::map<int, float> failedWith;                     // how strong he was when he lost to a king
    std::string doing;                                   // for whoever reads why he stands still
    Playtest& player;
};
