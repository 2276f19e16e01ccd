/*
 * Paints a frame camera by camera, the lowest depth first. For each one the models are collected,
 * the shadow map is drawn, and then models, ground and flat things go onto a canvas. Cameras with
 * a target have their canvas copied into its picture; the others share one canvas, which Finish
 * brings to the window. There is a single shadow map, drawn anew for each camera, so a camera's
 * shadows and its picture have to be drawn together. The chosen detail sets the size of that map
 * and the size and smoothness of the window's canvas.
 */
#include "engine/render/WorldPainter.h"

#include "engine/render/Camera.h"
#include "engine/render/CameraView.h"
#include "engine/render/Lamp.h"
#include "engine/render/Pace.h"
#include "engine/render/Render.h"
#include "engine/render/RenderWorld.h"
#include "engine/time/Time.h"
#include "engine/ui/ScreenRender.h"

static constexpr std::string_view ToySource =
#include "engine/render/shaders/toy.glsl"
    ;
static constexpr std::string_view FinishSource =
#include "engine/render/shaders/finish.glsl"
    ;

// Cameras with a target use this at every level of detail, the window only at the first.
static constexpr int Samples = 4;
// What Pace has to choose from: smooth edges, points of the shadow map, and the size of the picture in parts of the window's.
static constexpr struct { int samples, shadows; float size; } Details[Pace::Simplest + 1] = {
    {Samples, 2048, 1}, {0, 1024, 1}, {0, 1024, 0.7f}, {0, 1024, 0.5f}};

WorldPainter::Sunlit::Sunlit(std::string_view shadows)
    : model("model", ToySource, {shadows}), fadingModel("fading model", ToySource, {shadows, "FADING"}),
      ground("ground", ToySource, {shadows, "GROUND"}), groundWithPools("ground with pools", ToySource, {shadows, "GROUND", "POOLS"}) {}

WorldPainter::WorldPainter()
    : shadow("shadow", ToySource, {"SHADOW"}), fadingShadow("fading shadow", ToySource, {"SHADOW", "FADING"}),
      hidden("hidden", ToySource, {"HIDDEN"}), finish("finish", FinishSource),
      whole(sizeof(Vec2), {{0, Attribute::Float, 2, 0}}) {
    // The slanted edge runs through (1, 1), so the triangle just covers the square from -1 to 1.
    const Vec2 corners[] = {{-1, -1}, {-1, 3}, {3, -1}};
    whole.SetVertices(corners, 3, true);
}

// Smaller than the window. Texts on the ground are drawn when it has been enlarged.
bool WorldPainter::IsCoarse() const { return Details[simpler].size < 1; }

const Target& WorldPainter::CanvasOf(int width, int height, int samples) {
    for (const auto& canvas : canvases)
        if (canvas->width == width && canvas->height == height && canvas->samples == samples) return *canvas;
    // At most five are kept, and the one made first goes first. The reference handed out lasts
    // until its canvas is erased; growing the list does not move it.
    if (canvases.size() > 4) canvases.erase(canvases.begin());               // each screen's stage has a size of its own
    return *canvases.emplace_back(std::make_unique<Target>(width, height, samples));
}

bool WorldPainter::Draw(int width, int height, const Area& area, int wanted) {
    const auto& detail = Details[wanted];
    // The -1 at the start differs from every level, so the first frame makes the shadow map here
    // too.
    if (std::exchange(simpler, wanted) != wanted) {
        canvases.clear();
        shadows = std::make_unique<Texture>(Pixels::Depth, detail.shadows, detail.shadows);
        shadowTarget = std::make_unique<Target>(*shadows);
    }
    groundPainter.PaintWhatChanged();
    // A copy is sorted, which leaves the world's own list in its order.
    order.assign(RenderWorld::Cameras().begin(), RenderWorld::Cameras().end());
    std::sort(order.begin(), order.end(), [](const Camera* a, const Camera* b) { return a->depth < b->depth; });
    for (const Camera* camera : order) {
        // Targets are filled before the window's cameras draw, and also when a screen hides the
        // world.
        if (!camera->target) continue;
        RenderTexture& target = *camera->target;
        const Target& canvas = CanvasOf(target.width, target.height, Samples);
        Draw(*camera, Area::Find(camera->area), canvas, true);
        if (!target.picture || !target.picture->IsAlive())
            target.picture = std::make_shared<Texture>(Pixels::Colour, target.width, target.height);
        target.picture->isOpaque = camera->background.a >= 1;
        canvas.CopyTo(Target(*target.picture));
    }
    const bool isSeen = !ScreenRender::HidesWorld() && std::ranges::any_of(order, [](const Camera* each) { return !each->target; });
    if (!isSeen) {
        Gpu::UseWindow(width, height);
        const Colour black{0, 0, 0, 1};
        Gpu::Clear(&black, false);
        return false;
    }
    // Rounded up, so even a tiny window keeps at least one point: half of 1081 is 541.
    const auto part = [&](int pixels) { return int(std::ceil(float(pixels) * detail.size)); };
    const Target& canvas = CanvasOf(part(width), part(height), detail.samples);
    bool isFirst = true;
    // Only the first camera has to lay down a backdrop; later ones draw over its picture.
    for (const Camera* camera : order) if (!camera->target) Draw(*camera, area, canvas, std::exchange(isFirst, false));
    Finish(canvas, width, height);
    return true;
}

void WorldPainter::Finish(const Target& canvas, int width, int height) {
    if (!picture || picture->width != canvas.width || picture->height != canvas.height) {
        const auto isOld = [&](const auto& each) { return picture && each->width == picture->width && each->height == picture->height; };
        // The canvas at hand survives this, as its size differs from the old picture's.
        std::erase_if(canvases, isOld);                  // the window was resized
        picture = std::make_unique<Texture>(Pixels::Colour, canvas.width, canvas.height);
    }
    canvas.CopyTo(Target(*picture));
    Gpu::UseWindow(width, height);
    Gpu::SetState({.depthTest = false, .depthWrite = false});
    finish.Use();
    finish.Set("uCorners", 0.55f);
    Colour veil{0, 0, 0, 0};
    // The last sprite that fills the view wins; without one the veil stays fully transparent.
    for (const SpriteRenderer* sprite : RenderWorld::Sprites()) if (sprite->fillsView) veil = sprite->colour;
    finish.Set("uVeil", veil);
    picture->Bind(0);
    whole.Draw();
    if (IsCoarse()) ScreenRender::DrawGround(canvas.depths.get());
}

void WorldPainter::SetLight(const Shader& shader, const CameraView& view, const Target& canvas) const {
    const Area& area = view.area;
    shader.Use();
    shader.Set("uView", view.toScreen);
    shader.Set("uSunView", view.toShadow);
    shader.Set("uEye", view.eye);
    shader.Set("uToSun", area.toSun);
    shader.Set("uSun", area.sun);
    shader.Set("uSky", area.sky);
    shader.Set("uEarth", area.earth);
    shader.Set("uRim", area.rim);
    shader.Set("uFog", area.fog);
    const float most = view.camera.isOrthographic ? 0 : area.fogMost;        // nothing is farther than the rest there
    // Near and far are given in parts of the view's focus: 1.5 with a focus of 10 begins at 15.
    // The most the fog may cover is not scaled.
    shader.Set("uFogRange", Vec3{area.fogNear, area.fogFar, 0} * view.focus + Vec3{0, 0, most});
    shader.Set("uPoolGlow", area.poolGlow);
    shader.Set("uPixel", Vec2{2.f / float(canvas.width), 2.f / float(canvas.height)});
    // The line is given for a height of 1920, so 3 becomes 1.5 at 960.
    const float height = view.camera.target ? Render::ScreenSize().y : float(canvas.height);         // a target is a part of the screen
    const bool isSmooth = canvas.samples > 0;
    shader.Set("uLine", std::max(area.line * height / 1920, isSmooth ? 0.f : 1.f));          // a thinner one would be dashed
    shader.Set("uDither", isSmooth ? 0.f : 1.f);
    shader.Set("uShadowStep", 1 / float(shadows->width));
    shader.Set("uFlow", GlobalProperty(Property("_CoinFlowCycle")).x);
    // Wrapped before it becomes a float, which would lose the fine steps of a large time.
    shader.Set("uTime", float(std::fmod(Time::Now(), 1000)));
    // One lamp at most, the nearest to the place looked at. Without any, reach and colour are 0.
    const Lamp* lamp = Lamp::NearestTo(view.eye + view.forward * view.focus);
    const Vec3 place = lamp ? lamp->GetNode().Position() : Vec3{};
    shader.Set("uLamp", Vec4{place.x, place.y, place.z, lamp ? lamp->reach : 0});
    shader.Set("uLampColour", lamp ? Linear(lamp->colour) * lamp->strength : Vec3{});
}

// Leaves the shadow map's target in use and the map itself bound at 1, so the canvas has to be
// chosen again afterwards.
void WorldPainter::DrawShadows(const CameraView& view) {
    shadowTarget->Use();
    Gpu::Clear(nullptr, true);
    // The offset keeps lit surfaces from throwing shadows on themselves.
    Gpu::SetState({.cull = Cull::Back, .depthOffset = 3});
    for (const bool isFading : {false, true}) {
        const Shader& shader = isFading ? fadingShadow : shadow;
        shader.Use();
        shader.Set("uSunView", view.toShadow);
        models.DrawShadows(isFading);
    }
    shadows->Bind(1);
}

// Solid models first, then the fading ones. Each shader has values of its own, so the light is set
// for both.
void WorldPainter::DrawModels(const CameraView& view, const Target& canvas, ModelPass::When when) {
    Gpu::SetState({.cull = Cull::Back});
    SetLight(Lit().model, view, canvas);
    models.DrawSeen(when, false);
    Gpu::SetState({.cull = Cull::Back, .isSampled = true});
    SetLight(Lit().fadingModel, view, canvas);
    models.DrawSeen(when, true);
}

void WorldPainter::Draw(const Camera& camera, const Area& area, const Target& canvas, bool isFirst) {
    const CameraView view(camera, area, shadows->width);
    // Has to come before the rest: the shadows, and the choice between crisp and soft in Lit,
    // depend on the models.
    models.Collect(view);
    DrawShadows(view);

    canvas.Use();
    const bool hasBackground = camera.background.a > 0, isOnWindow = !camera.target;
    // From linear light to what a screen shows: 0.5 becomes about 0.73.
    const auto shown = [](float linear) { return std::pow(Clamp01(linear), 1 / 2.2f); };
    const Colour fog{shown(area.fog.x), shown(area.fog.y), shown(area.fog.z), 1};
    // A window camera without a background stands before the fog's colour; a target keeps its own
    // background, even a transparent one.
    const Colour behind = hasBackground || !isOnWindow ? camera.background : fog;
    Gpu::Clear(isFirst || hasBackground ? &behind : nullptr, true);

    DrawModels(view, canvas, ModelPass::BeforeHidden);
    if (models.HasHidden()) {
        // Writes no depth, so the models that follow are tested against the same depths as if this
        // had not been drawn.
        Gpu::SetState({.cull = Cull::Back, .depthWrite = false, .isHidden = true, .isSampled = true});
        SetLight(hidden, view, canvas);
        models.DrawHidden();
    }
    DrawModels(view, canvas, ModelPass::AfterHidden);
    if (area.hasGround) {
        Gpu::SetState({.cull = Cull::Back});
        for (const bool hasPools : {false, true}) {
            SetLight(hasPools ? Lit().groundWithPools : Lit().ground, view, canvas);
            groundPainter.Draw(view, hasPools);
        }
    }
    // At full size the texts are drawn here, for the main camera; on a coarse canvas Finish does
    // it instead, so they do not appear twice.
    if (&camera == Camera::Main() && !IsCoarse()) ScreenRender::DrawGround();
    flat.Collect(view);
    // Blending needs everything behind to be there already, so this comes last. Without depth
    // writes, flat things do not cut holes into each other, and the offset lifts them off the
    // surface they lie on.
    Gpu::SetState({.blend = Blend::Mix, .depthWrite = false, .depthOffset = -1});
    flat.Draw(view.toScreen);
}
