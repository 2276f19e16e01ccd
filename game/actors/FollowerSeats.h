// Keeps a companion in the scene for each seat that holds one.
#pragma once

#include "game/core/EvtDispatcher.h"

#include <array>

class Attacked;
class BaseFriend;
class MainPlayer;

class FollowerSeats : public Component {
    COMPONENT(FollowerSeats, Component)
public:
    static FollowerSeats* Inst() { return inst.Get(); }  // none outside the main scene

    void Init(MainPlayer& player);
    void ResetFriendPos();                               // after the hero has come to another place at once
    void SetTargetEnemy(Attacked* enemy);                // all go after it for two seconds
    BaseFriend* Friend(int seat) const;                  // or none

private:
    void RefreshFriends();
    void CreatFriend(int seat, int id);

    static inline Ref<FollowerSeats> inst;
    Ref<MainPlayer> player;
    std::array<Ref<BaseFriend>, 5> friends;
};
