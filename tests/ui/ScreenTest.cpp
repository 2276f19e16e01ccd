/*
 * Builds what the screen tests stand on, in order: the loaded data, the clock, the pools, and last
 * the UI tree with Root and Effect under UIRoot.
 */
#include "tests/ui/ScreenTest.h"

#include "engine/object/Template.h"
#include "engine/ui/Controls.h"
#include "game/core/GameSupport.h"
#include "game/core/loading/AssetPackageManager.h"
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

bool ScreenTest::IsLit(const std::string& button) { return Playtest::Find(button)->Need<Selectable>().IsInteractable(); }

void ScreenTest::LoadIcons() {
    auto& assets = Node::Create("Assets").Add<AssetPackageManager>();
    assets.StartRoutine(assets.InitializeStartupResources());
    Wait(0.5);
}

void ScreenTest::Restart() {
    // The screens are destroyed at once, before CoreTest starts over, so that none is left showing
    // the data of the run before.
    DestroyNow(UIRoot::Inst()->GetNode());
    CoreTest::Restart();
}
