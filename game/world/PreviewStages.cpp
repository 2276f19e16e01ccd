/*
 * Draws the preview stages into one shared texture and keeps it fitting the panel that shows it.
 * ShowScene switches stages on, RegisterShowOutlineViews hands the texture to a panel's images,
 * and RefreshShowOutlines runs before the canvases draw to adjust size, field of view and outline
 * scale to the topmost view. Changes of stage or views only set showOutlineDirty, and the next
 * refresh does the work.
 */
#include "game/world/PreviewStages.h"

#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphics.h"
#include "engine/ui/Screen.h"
#include "game/core/EngineExtension.h"

COMPONENT_TYPE(PreviewStages)

void PreviewStages::OnCreate() {
    inst = this;
    // The field of view is remembered before SeeMore changes it. The cameras must be collected
    // before DrawInto, which gives them their target.
    for (Camera* camera : GetNode().GetAllInChildren<Camera>()) showOutlineCameras.push_back({camera, camera->fieldOfView});
    DrawInto(std::make_shared<RenderTexture>("Show", 16, 16));               // without one a stage would cover the game
    HideScene();
    CanvasesWillDraw().Add(Bind<&PreviewStages::RefreshShowOutlines>(this));
}

Node* PreviewStages::ShowScene(const std::vector<std::string>& keys) {
    std::vector<Node*> scenes;
    for (const std::string& key : keys) scenes.push_back(GetNode().Find(key));
    return Activate(scenes);
}

Node* PreviewStages::ShowScene(std::initializer_list<int> indices) {
    std::vector<Node*> scenes;
    // An index out of range becomes null, which matches no child; if it comes first, the caller
    // gets null back.
    for (const int index : indices) scenes.push_back(index >= 0 && index < GetNode().ChildCount() ? &GetNode().Child(index) : nullptr);
    return Activate(scenes);
}

Node* PreviewStages::Activate(const std::vector<Node*>& scenes) {
    for (int i = 0; i < GetNode().ChildCount(); i++)
        EngineExtension::SetActiveBetter(&GetNode().Child(i), std::ranges::count(scenes, &GetNode().Child(i)) > 0);
    // A stage that was off may hold renderers without the current outline scale, so it is sent
    // again even if unchanged.
    showOutlineDirty = true;
    return scenes.empty() ? nullptr : scenes.front();
}

bool PreviewStages::IsShowOutlineView(const Node& image) {
    constexpr std::string_view names[]{"Icon", "Player", "RawImage", "BoxShow", "EnemyShow"};
    return std::ranges::count(names, image.name) > 0 || (image.name == "Show" && image.Parent() && image.Parent()->name == "Root");
}

void PreviewStages::RegisterShowOutlineViews(Node& uiRoot) {
    for (RawImage* image : uiRoot.GetAllInChildren<RawImage>()) {
        if (!IsShowOutlineView(image->GetNode()) || std::ranges::count(showOutlineViews, Ref<RawImage>(image)) > 0) continue;
        image->texture = texture;
        showOutlineViews.emplace_back(image);
    }
    showOutlineDirty = true;
}

// The one that lies above all others; among equals the latest.
RawImage* PreviewStages::TopView() {
    // Views whose panel is gone are dropped here, so the list needs no call to unregister.
    std::erase_if(showOutlineViews, [](const Ref<RawImage>& view) { return !view; });
    RawImage* top = nullptr;
    int highest = 0;
    for (const Ref<RawImage>& view : showOutlineViews) {
        const Canvas* const canvas = view->IsActive() ? Canvas::Of(view->GetNode()) : nullptr;
        // Only a strictly lower order is skipped, which lets a later view replace an earlier one
        // of equal order.
        if (!canvas || (top && canvas->TotalOrder() < highest)) continue;
        top = view.Get();
        highest = canvas->TotalOrder();
    }
    return top;
}

// Cameras and views have to change together: a view left with the old texture would no longer show
// what the cameras draw.
void PreviewStages::DrawInto(std::shared_ptr<RenderTexture> picture) {
    texture = std::move(picture);
    for (const Eye& eye : showOutlineCameras) if (eye.camera) eye.camera->target = texture;
    for (const Ref<RawImage>& view : showOutlineViews) if (view) view->texture = texture;
}

// Just before drawing: the picture has as many pixels as the screen shows of it, and its outlines are as thick as the game's.
void PreviewStages::RefreshShowOutlines() {
    const bool isShowing = std::ranges::any_of(showOutlineCameras, [](const Eye& eye) { return eye.camera && eye.camera->IsActive(); });
    const RawImage* const view = isShowing ? TopView() : nullptr;
    const Rect* const place = view ? view->GetNode().GetRect() : nullptr;
    if (!place) return;
    // The lower limit keeps a zoom of zero from giving an empty picture. A 200 by 300 view at unit
    // scale 1.5 and zoom 2 gets 600 by 900 pixels.
    const float pixels = Screen::UnitScale() * std::max(view->zoom, 0.01f);
    const int width = int(std::lround(place->Size().x * pixels)), height = int(std::lround(place->Size().y * pixels));
    if (width <= 0 || height <= 0) return;
    if (texture->width != width || texture->height != height) DrawInto(std::make_shared<RenderTexture>("Show", width, height));
    // exchange stores the new growth first, because SeeMore reads it from the field.
    if (const float now = place->Growth(); std::exchange(growth, now) != now) SeeMore();
    // The absolute value is taken since a mirrored image has a negative uv size.
    const Vec2 scale{std::fabs(view->uv.w), std::fabs(view->uv.h)};          // the lines of an enlarged part would swell
    // The flag is cleared in any case; the renderers are touched only if it was set or the scale
    // differs.
    if (!std::exchange(showOutlineDirty, false) && scale == showOutlineScale) return;
    showOutlineScale = scale;
    ApplyShowOutlineScale(scale);
}

// A higher stage shows more around the hero, not a larger hero.
void PreviewStages::SeeMore() {
    for (const Eye& eye : showOutlineCameras) {
        // Starts from the remembered angle, so repeated calls don't add up. Growth widens the
        // tangent of the half angle: 60 degrees at growth 1.2 become about 69.4.
        const float half = std::atan(std::tan(eye.fieldOfView * DegreesToRadians / 2) * growth);
        if (eye.camera) eye.camera->fieldOfView = 2 * half / DegreesToRadians;
    }
}

void PreviewStages::ApplyShowOutlineScale(Vec2 scale) {
    static const PropertyId id = Property("_ShowOutlineScale");
    const auto hasOutline = [](const auto& material) { return material && material->HasProperty(id); };
    for (Renderer* renderer : GetNode().GetAllInChildren<Renderer>()) {
        if (std::ranges::none_of(renderer->Materials(), hasOutline)) continue;
        // Starts from the renderer's present overrides, so that its other properties survive.
        Properties changed = renderer->Overrides();
        changed.SetVector(id, {scale.x, scale.y, 1, 0});
        renderer->SetOverrides(changed);
    }
}
