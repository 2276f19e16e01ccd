#include "game/core/models/FeatureUnlockModel.h"
#include "game/core/models/PlayerModel.h"
#include "game/core/models/WorldModel.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/progression/WeaponItemModel.h"
#include "game/progression/WeaponModel.h"
#include "game/screens/growth/EquipRoot.h"
#include "game/screens/growth/WeaponPanel.h"
#include "game/ui/UIRoot.h"
#include "tests/ui/ScreenTest.h"
#include <chrono>
#include <iostream>
#include "engine/render/Gpu.h"
#include "engine/render/Render.h"
#include "engine/ui/ScreenRender.h"

class WeaponScreenTest : public ScreenTest {
protected:
    WeaponScreenTest() { for (const FeatureId feature : {FeatureId::Equipment, FeatureId::Merge}) DataContral::Player->Features->Unlock(feature); }
    static void Give(std::initializer_list<int> dataIDs) {
        WeaponModel::Rows rows;
        for (const int id : dataIDs) rows.push_back(FindRow(DataContral::ExcleData().m_WeaponItemData, &WeaponItemData::ID, id));
        ASSERT_TRUE(DataContral::Weapon().TryAddWeapons(rows, false));
    }
};

TEST_F(WeaponScreenTest, Time) {
    for (int i = 0; i < (getenv("FEW") ? 7 : 50); i++) Give({101, 202, 303, 404, 505, 606});
    for (int i = 0; i < 5; i++) {
        auto now = [] { return std::chrono::steady_clock::now(); };
        auto ms = [](auto a, auto b) { return std::chrono::duration<double, std::milli>(b - a).count(); };
        auto a = now();
        UIRoot::Add<WeaponPanel>();
        auto b = now();
        Wait(1 / 60.);
        auto c = now();
        Wait(0.5);
        auto d = now();
        for (int k = 0; k < 30; k++) { Playtest::Find("WeaponPanel/Root/EquipRoot/WeaponRoot/WeaponList")->Need<Scroll>().SetNormalisedPosition({0, 1 - k / 30.f}); Wait(1 / 60.); }
        auto e = now();
        if (i == 4) {
            if (!Render::Open(1080, 2340, true)) std::cerr << "no gl\n";
            for (int k = 0; k < 20; k++) { 
                Playtest::Find("WeaponPanel/Root/EquipRoot/WeaponRoot/WeaponList")->Need<Scroll>().SetNormalisedPosition({0, 1 - k / 30.f});
                Gpu::UseWindow(1080, 2340); Gpu::Drawn() = {}; auto g = now(); ScreenRender::Draw(); std::cerr << "open draw " << ms(g, now()) << " tris " << Gpu::Drawn().triangles << " calls " << Gpu::Drawn().drawCalls << "\n"; }
        }
        Tap("WeaponPanel/Root/Bottom/RootToggleList/Merge");
        auto f = now();
        std::cerr << "open " << ms(a, b) << " first frame " << ms(b, c) << " idle frame " << ms(c, d) / 30 << " scrolled frame " << ms(d, e) / 30 << " merge tap " << ms(e, f) << "\n";
        UIRoot::Close<WeaponPanel>();
        Wait(0.5);
    }
}
