/*
 * Keeps one follower in the world for each occupied seat in the current world's friend list. Init
 * listens for changes to that list and fills the seats at once, so the hero's FriendPointList must
 * be ready before it. Each refresh compares seat by seat and replaces only what differs; the other
 * calls pass orders on to whoever is present.
 */
#include "game/actors/FollowerSeats.h"

#include "engine/object/Template.h"
#include "game/actors/BaseFriend.h"
#include "game/actors/MainPlayer.h"
#include "game/core/Const.h"
#include "game/core/DataContral.h"
#include "game/core/models/WorldModel.h"
#include "game/growth/FriendItemModel.h"
#include "game/growth/FriendModel.h"

COMPONENT_TYPE(FollowerSeats)

void FollowerSeats::Init(MainPlayer& hero) {
    static_assert(std::tuple_size_v<decltype(friends)> == Const::AllFriendNum);
    inst = this;
    player = hero;
    EvtDispatcher::AddListener(Events::OnCurrentFriendChange, Bind<&FollowerSeats::RefreshFriends>(this));
    RefreshFriends();
}

BaseFriend* FollowerSeats::Friend(int seat) const { return friends.at(size_t(seat)).Get(); }

void FollowerSeats::RefreshFriends() {
    const std::vector<int>& seated = DataContral::CurrentWorld().Friend->CurrentFriendList();
    for (int seat = 0; seat < Const::AllFriendNum; seat++) {
        const int id = size_t(seat) < seated.size() ? seated[size_t(seat)] : -1;
        BaseFriend* const present = Friend(seat);
        // An empty seat is -1 on both sides. If 3 and 7 are present and the list now says 3 and 9,
        // the first stays untouched and only 7 is replaced.
        if ((present ? present->ID() : -1) == id) continue;
        if (present) Destroy(present->GetNode());
        friends[size_t(seat)] = nullptr;
        if (id != -1) CreatFriend(seat, id);
    }
}

void FollowerSeats::CreatFriend(int seat, int id) {
    // The seat number picks the hero's point of the same index; at() throws if he has too few.
    Node& place = *player->FriendPointList().at(size_t(seat));
    BaseFriend& created = Instantiate(*Template::Load("actors/Friend"), place.Position(), place.Rotation()).Need<BaseFriend>();
    friends[size_t(seat)] = created;
    created.Init(DataContral::CurrentWorld().Friend->GetItem(id), place);
}

void FollowerSeats::ResetFriendPos() {
    for (const Ref<BaseFriend>& each : friends) if (each) each->ResetPos();
}

void FollowerSeats::SetTargetEnemy(Attacked* enemy) {
    for (const Ref<BaseFriend>& each : friends) if (each) each->SetTargetEnemy(enemy);
}
