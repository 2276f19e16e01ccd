/*
 * Opens the friend panel at the button, then announces that it opened.
 */
#include "game/world/village/FriendFactory.h"

#include "game/screens/growth/FriendPanel.h"
#include "game/ui/UIRoot.h"

COMPONENT_TYPE(FriendFactory)

void FriendFactory::ClickBtnCB() {
    UIRoot::Add<FriendPanel>();
    EvtDispatcher::Trigger(Events::OnOpenFriendPanel);
}
