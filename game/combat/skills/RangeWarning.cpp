/*
 * Draws a flat area on the ground and fills it over a given time. The three factories refuse empty
 * sizes, build a mesh around its own origin and pass it to Create, which sets up the node, the
 * material and the clock. OnFrame moves the progress on and hands it to the material; at the end,
 * or earlier by hand, Stop tells the listeners and destroys the node.
 */
#include "game/combat/skills/RangeWarning.h"

#include "engine/time/Time.h"
#include "game/combat/AttackRangeUtility.h"
#include "game/core/Const.h"

COMPONENT_TYPE(RangeWarning)

namespace {
constexpr int CircleSegments = 64;

std::shared_ptr<MeshData> MakeMesh(std::vector<Vec3> points, std::vector<uint32_t> triangles) {
    auto mesh = std::make_shared<MeshData>();
    // Must come before the move below, which takes the points away and with them their number.
    mesh->normals.assign(points.size(), Vec3::Up());
    mesh->points = std::move(points);
    mesh->triangles = std::move(triangles);
    mesh->RecalculateBounds();
    return mesh;
}

// Around north; a full circle meets itself.
std::shared_ptr<MeshData> MakeFan(float radius, float angle) {
    // A sector takes its share of the circle's 64 segments: 90 degrees get 16. A narrow one of 10
    // degrees would get 1.8, rounded up to 2.
    const int segments = std::max(2, int(std::ceil(angle * CircleSegments / 360)));
    // Point 0 is the centre, so the rim begins at index 1; that makes segments + 2 points in all.
    std::vector<Vec3> points{{}};
    std::vector<uint32_t> triangles;
    points.reserve(size_t(segments) + 2);
    triangles.reserve(size_t(segments) * 3);
    for (int i = 0; i <= segments; i++) {
        // Runs from minus half the angle to plus half, with 0 along +z, so that a rotation of the
        // node can point the sector anywhere.
        const float at = (float(i) / float(segments) - 0.5f) * angle * DegreesToRadians;
        points.push_back(Vec3{std::sin(at), 0, std::cos(at)} * radius);
        // Joins the centre with the last two rim points; the first rim point has no partner yet.
        if (i > 0) triangles.insert(triangles.end(), {0, uint32_t(i), uint32_t(i + 1)});
    }
    return MakeMesh(std::move(points), std::move(triangles));
}
}

RangeWarning* RangeWarning::CreateCircle(Vec3 center, float radius, float duration, float yOffset) {
    if (radius <= 0 || duration <= 0) return nullptr;
    return &Create("RangeWarning_Circle", center + Vec3::Up() * yOffset, {}, MakeFan(radius, 360), ShapeMode::Radial, radius, duration);
}

RangeWarning* RangeWarning::CreateSector(Vec3 center, Vec3 forward, float radius, float angle, float duration, float yOffset) {
    if (radius <= 0 || angle <= 0 || duration <= 0) return nullptr;
    const Quat rotation = Quat::Look(AttackRangeUtility::NormalizeForward(forward));
    return &Create(
        "RangeWarning_Sector", center + Vec3::Up() * yOffset, rotation, MakeFan(radius, angle), ShapeMode::Radial, radius, duration);
}

RangeWarning* RangeWarning::CreateRectangle(Vec3 start, Vec3 end, float width, float duration, float yOffset) {
    const Vec3 way = (end - start).Flat();
    // Half sizes, as the mesh lies around its middle: from z 0 to z 6 with width 2 gives x 1 and z
    // 3, and the node stands at z 3.
    const float x = width / 2, z = way.Length() / 2;
    // Start and end in one place, or one above the other, leave no direction to turn the area to.
    if (width <= 0 || duration <= 0 || z * 2 <= 0.001f) return nullptr;
    auto mesh = MakeMesh({{-x, 0, -z}, {x, 0, -z}, {x, 0, z}, {-x, 0, z}}, {0, 2, 1, 0, 3, 2});
    return &Create("RangeWarning_Rectangle", (start + end) * 0.5f + Vec3::Up() * yOffset, Quat::Look(way), std::move(mesh),
        ShapeMode::Linear, z, duration);
}

RangeWarning& RangeWarning::Create(
    const char* name, Vec3 position, Quat rotation, std::shared_ptr<MeshData> mesh, ShapeMode mode, float size, float duration) {
    static const PropertyId modeId = Property("_Mode"), background = Property("_BackgroundColor"), radius = Property("_Radius"),
        halfLength = Property("_HalfLength");
    Node& node = Node::Create(name);
    node.SetPose(position, rotation);
    auto& shown = node.Add<MeshRenderer>();
    shown.SetMesh(std::move(mesh));
    // Without the material it is only logged: the warning still runs its time and calls its
    // listeners.
    if (const auto material = Material::Find("Materials/RangeWarning")) {
        shown.SetMaterials({material});
        shown.SetOverride(modeId, float(mode));
        shown.SetOverride(background, Const::SkillWarningBackgroundColor);
        // The material measures a radial area by its radius and a linear one by half its length.
        shown.SetOverride(mode == ShapeMode::Radial ? radius : halfLength, size);
    } else {
        Log::Error("[RangeWarning] 未找到预警材质 Resources/Materials/RangeWarning。");
    }
    auto& warning = node.Add<RangeWarning>();
    warning.meshRenderer = shown;
    warning.duration = duration;
    warning.StartProgress();
    return warning;
}

void RangeWarning::ShowProgress(float value) {
    static const PropertyId id = Property("_Progress");
    progress = value;
    if (meshRenderer) meshRenderer->SetOverride(id, value);
}

void RangeWarning::StartProgress() {
    ShowProgress(0);
    isRunning = true;
}

void RangeWarning::OnFrame() {
    if (!isRunning) return;
    // With a duration of 2 seconds, a frame of 0.5 adds 0.25. The cap at 1 keeps a long last frame
    // from overfilling the area.
    ShowProgress(std::min(progress + Time::Delta() / std::max(duration, 0.001f), 1.f));
    if (progress >= 1 && !waitsWhenFull) Stop();
}

void RangeWarning::Stop() {
    // Cleared before the listeners are called, so one that calls Stop again does no harm, and
    // OnCompleted comes once for a run.
    if (!std::exchange(isRunning, false)) return;
    // The listeners get a reference to this warning, so they must be called before its node is
    // destroyed.
    OnCompleted(*this);
    Destroy(GetNode());
}
