/*
 * Takes a number sign from the pool, places and labels it, and switches it on last, so that it
 * never appears with its former text.
 */
#include "game/ui/world/WorldCanvas.h"

#include "engine/object/Node.h"
#include "engine/ui/Graphics.h"
#include "game/core/EngineExtension.h"
#include "game/core/effects/Pool_OBJ.h"

COMPONENT_TYPE(WorldCanvas)

void WorldCanvas::OnCreate() { Inst = this; }

void WorldCanvas::ShowTip(Vec3 pos, float lv) {
    if (lv == 0) return;
    Node* shown = Pool_OBJ::GetResources("WorldTip", &GetNode());
    if (!shown) return;
    // The height of the given place is ignored: signs lie just above zero.
    shown->SetPosition({pos.x, 0.1f, pos.z});
    if (Label* text = EngineExtension::Find<Label>(*shown, "Tip/Text")) text->SetText(EngineExtension::ToNumString(lv, 1));
    EngineExtension::SetActiveBetter(shown, true);
}
