/*
 * At the end of a frame the target's place is projected onto the screen, and the sign goes where
 * the line from the centre to it meets the edge. Only the child Root is switched off, so this node
 * can bring it back later.
 */
#include "game/ui/UIArrow.h"

#include "engine/render/Camera.h"
#include "engine/render/Render.h"
#include "engine/ui/Screen.h"
#include "game/core/EngineExtension.h"
#include "game/ui/UIRoot.h"

COMPONENT_TYPE(UIArrow)

void UIArrow::SetTarget(Node* target, SpriteRef icon) {
    SetTarget(target);
    GetNode().Get("Root/Icon").Need<Image>().SetPicture(std::move(icon));
}

void UIArrow::OnFrameEnd() {
    Node& sign = GetNode().Get("Root");
    const Camera* const camera = Camera::Main();
    if (!Target || !camera) return EngineExtension::SetActiveBetter(&sign, false);
    const Vec3 seen = camera->WorldToScreen(Target->Position());
    const Vec2 centre = Render::ScreenSize() / 2;
    const Vec2 way = (Vec2{seen.x, seen.y} - centre) * (seen.z < 0 ? -1.f : 1.f);            // what lies behind is seen mirrored
    const Vec2 beyond{std::fabs(way.x) / centre.x, std::fabs(way.y) / centre.y};
    const float out = std::max(beyond.x, beyond.y);      // 1 at the edge
    const bool isInSight = seen.z >= 0 && out < 1;
    // A target exactly behind the camera gives a way of zero, hence no direction and a division by
    // zero below; the sign stays hidden.
    EngineExtension::SetActiveBetter(&sign, !isInSight && out > 0);
    if (!sign.IsActiveSelf()) return;
    // All of it stays on the screen.
    const Vec2 room = centre - GetNode().GetRect()->Size() * (Screen::UnitScale() / 2);
    // With room {910, 490} and way {1820, 490} the larger ratio is 2, so reach is 0.5 and the sign
    // sits at {910, 245} from the centre.
    const float reach = 1 / std::max(std::fabs(way.x) / room.x, std::fabs(way.y) / room.y);
    GetNode().SetPosition(UIRoot::Inst()->ScreenToUI(centre + way * reach));
    sign.Get("Pointer").SetLocalDegrees({0, 0, std::atan2(way.y, way.x) / DegreesToRadians});
}
