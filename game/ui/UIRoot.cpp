#include "game/ui/UIRoot.h"

#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"

void UIRoot::OnCreate() {
    inst = this;
    GetNode().SurviveScenes();
    root = GetNode().Find("Root");
}

Vec3 UIRoot::GetUIPos(Vec3 worldPos) const {
    const Camera* const camera = Camera::Main();
    const Vec3 seen = camera ? camera->WorldToScreen(worldPos) : worldPos;
    Vec3 place;
    return root && Screen::ToWorldOnRect(*root, {seen.x, seen.y}, place) ? place : seen;
}

void UIRoot::RefreshPlayerPauseState() {}
