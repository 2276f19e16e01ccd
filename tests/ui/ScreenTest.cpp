#include "tests/ui/ScreenTest.h"

#include "engine/object/Template.h"
#include "game/core/DataContral.h"
#include "game/core/GameSupport.h"
#include "game/ui/UIRoot.h"

ScreenTest::ScreenTest() {
    DataContral::LoadData();
    Node::Create("Clock").Add<GameSupport>();
    Instantiate(*Template::Load("Pool/Pool_OBJ"));
    static const auto screens = Template::Parse("UI | centre 0 1080, middle 0 2340 | Canvas isScreen | UIRoot | UITool\n"
                                                "  Root\n"
                                                "  Effect | Canvas sortingLayer=Effect overridesSorting takesTouches=false\n", "screens");
    Instantiate(*screens);
}

void ScreenTest::Restart() {
    DestroyNow(UIRoot::Inst()->GetNode());
    CoreTest::Restart();
}
