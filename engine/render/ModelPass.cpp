/*
 * Turns what a camera can see, or what throws shadows into its view, into instances grouped by
 * shape, so that a shape's instances can be drawn together. Collect empties the lists, the Add
 * overloads append matrices to `nodes` and instances to a ModelShape, and Send uploads both. An
 * instance finds its matrices through the index AddNode gave out, so between the clear and Send
 * `nodes` may only grow at its end. The draw methods replay what the last Collect left in the
 * shapes, so Collect has to run first for each camera.
 */
#include "engine/render/ModelPass.h"

#include "engine/render/Camera.h"
#include "engine/render/CameraView.h"
#include "engine/render/GroundPaint.h"
#include "engine/render/Particles.h"
#include "engine/render/RenderWorld.h"
#include "engine/time/Time.h"

static constexpr int TextureWidth = 768;                 // 256 nodes a row; toy.glsl counts on it

// Twelve floats a node: the three rows of the matrix, each ending in one part of the position. The
// index is counted in nodes, so with 24 floats stored the new node is number 2.
int ModelPass::AddNode(const Affine& m) {
    const int index = int(nodes.size() / 12);
    nodes.insert(nodes.end(), {m.x.x, m.y.x, m.z.x, m.at.x, m.x.y, m.y.y, m.z.y, m.at.y, m.x.z, m.y.z, m.z.z, m.at.z});
    return index;
}

// What its materials and overrides say, one after another: a second surface lies over the first.
void ModelPass::AddSurfaces(ModelShape& shape, Renderer& renderer, ModelInstance instance, bool isSeen, bool hasShadow) {
    static const PropertyId emission = Property("_EmissionColor"), fade = Property("_BuildingFade"), phase = Property("_FlowPhase"),
                            strength = Property("_FlowIntensity"), lineScale = Property("_ShowOutlineScale"), tint = Property("_Color"),
                            embers = Property("_DissolveAmount"), outline = Property("_OutlineColor"),
                            lowest = Property("_LocalBoundsMinimum"), highest = Property("_LocalBoundsMaximum");
    // Each slot starts from a fresh copy of the given instance, so what one material sets does not
    // leak into the next. An empty slot adds nothing.
    for (int slot = 0; slot < int(renderer.Materials().size()); slot++) {
        const Material* material = renderer.Materials()[slot].get();
        if (!material) continue;
        ModelInstance made = instance;
        const auto value = [&](PropertyId id, Vec4 otherwise) { return renderer.PropertyValue(id, slot, otherwise); };
        // A silhouette goes to the hidden list alone: it throws no shadow, and is dropped when
        // only the shadow of its owner is in view.
        if (material->shader == "Silhouette") {
            const Vec4 colour = value(outline, {});
            made.light[0] = colour.x, made.light[1] = colour.y, made.light[2] = colour.z;
            if (isSeen) shape.AddHidden(made);
            continue;
        }
        if (material->shader == "Dissolve") {
            // An amount of 1, also the fallback, gives 0 and draws nothing; 0.75 gives 0.5; from
            // 0.5 down it stays at 1. Embers above 0 put the instance among the fading ones even
            // at full presence.
            made.embers = Clamp01((1 - value(embers, {1}).x) * 2);
            made.presence = value(fade, {1}).x;
            if (made.embers > 0 && made.presence > 0) shape.Add(made, isSeen, hasShadow);
            continue;
        }
        if (material->shader == "Overlay") {
            const int axis = material->HasKeyword("_GRADIENT_AXIS_X") ? 0 : material->HasKeyword("_GRADIENT_AXIS_Z") ? 2 : 1;
            const Vec4 low = value(lowest, {}), high = value(highest, {1, 1, 1}), light = value(tint, {1, 1, 1, 1});
            const float from[] = {low.x, low.y, low.z}, to[] = {high.x, high.y, high.z};
            // The -1 is the mark of an overlay and, not being 0, also sorts it into the fading
            // group. Position along the axis becomes a share from foot and perHeight: bounds from
            // 1 to 3 give foot 1 and perHeight 0.5. The floor of 0.01 keeps flat bounds from
            // dividing by zero.
            made.embers = -1, made.presence = light.w;
            made.light[0] = light.x, made.light[1] = light.y, made.light[2] = light.z;
            made.bandPhase = float(axis), made.foot = from[axis], made.perHeight = 1 / std::max(to[axis] - from[axis], 0.01f);
            made.line = 0;
            shape.Add(made, isSeen, false);
            continue;
        }
        const Vec4 light = value(emission, {}), colour = value(tint, {1, 1, 1, 1});
        // Fade and the tint's alpha multiply, so either one at 0 removes the surface together with
        // its shadow. A product below 1 moves it to the fading group.
        made.presence = value(fade, {1}).x * colour.w;
        if (made.presence <= 0) continue;
        // Tint multiplies and light adds, so what the caller has put into the instance is kept.
        made.tint[0] *= colour.x, made.tint[1] *= colour.y, made.tint[2] *= colour.z;
        made.light[0] += light.x, made.light[1] += light.y, made.light[2] += light.z;
        made.line *= value(lineScale, {1}).x;
        // Height is at least 0.05 for a shape from a ModelMesh and stays 1 for one from MeshData,
        // so this never divides by zero.
        made.perHeight = 1 / shape.Height();
        // Having the property at all switches the band on; its value only moves it, and a phase of
        // 0 still shows.
        made.band = material->HasProperty(phase) ? 0.5f : 0;
        made.bandPhase = value(phase, {}).x;
        const float glow = value(strength, {}).x;
        // The flow's strength brightens all three channels alike, on top of the emission: a
        // strength of 1 adds 0.12 to each.
        for (float& part : made.light) part += glow * 0.12f;
        shape.Add(made, isSeen, hasShadow);
    }
}

// The values follow the order of the fields in ModelInstance, so a change there has to be made
// here too. Full presence and embers of 0 put the instance among the whole ones unless a caller
// changes them.
static ModelInstance Plain(int firstNode, bool hasMovingParts, bool hasLine) {
    return {float(firstNode), hasMovingParts ? 1.f : 0.f, hasLine ? 1.f : 0.f, 0, {1, 1, 1}, 1, {0, 0, 0}, 0, 0, 0, 1, 0};
}

void ModelPass::Add(ModelRenderer& renderer, const CameraView& view) {
    if (!renderer.data || !(view.camera.layers & Layers::Bit(renderer.GetNode().Layer()))) return;
    const Box3 box = renderer.Bounds();
    // Seen and shadow are judged apart: a model outside the picture is still collected if its
    // shadow reaches in. The shadow needs the consent of both the renderer and the model.
    const bool isSeen = view.seen.Touches(box), hasShadow = renderer.castsShadow && renderer.data->castsShadow && view.SeesShadowOf(box);
    if (!isSeen && !hasShadow) return;
    if (isSeen) renderer.lastSeen = Time::Frame();
    // Grade, land and colours are read only when a shape is fetched. While the kept one is alive,
    // a change to them does not show.
    if (!renderer.shape || !renderer.shape->IsAlive()) {
        const GroundPaint* land = GroundPaint::At(renderer.GetNode().Position());
        renderer.shape = ModelShape::Find(*renderer.data, renderer.grade, land ? land->area : view.camera.area, renderer.colours);
    }
    // Every part gets a node in the order of `parts`, even one that is gone or switched off,
    // because a vertex names its part by counting from `first`. Leaving one out would hang all
    // later parts on the wrong matrix.
    const int first = int(nodes.size() / 12);
    for (size_t i = 0; i < renderer.parts.size(); i++) {
        const Node* part = renderer.parts[i].Get();
        if (!part || !part->IsActive()) {                // what is switched off shrinks to nothing
            AddNode({{}, {}, {}, {}});
            continue;
        }
        // Vertices are measured from the model's feet, not from their part, so the part's resting
        // place is taken off first. With rest (0, 2, 0) and an unturned part at (5, 2, 0), the
        // position becomes (5, 0, 0), and a vertex at height 3 lands at (5, 3, 0).
        Affine pose = part->World();
        pose.at = pose.Point(-renderer.data->nodes[i].rest);
        AddNode(pose);
    }
    AddSurfaces(*renderer.shape, renderer, Plain(first, true, renderer.outline), isSeen, hasShadow);
}

void ModelPass::Add(MeshRenderer& renderer, const CameraView& view) {
    if ((!renderer.data && !renderer.mesh) || !(view.camera.layers & Layers::Bit(renderer.GetNode().Layer()))) return;
    // The first material alone decides whether this pass takes the renderer; later slots may have
    // other shaders, as AddSurfaces handles them.
    if (renderer.materials.empty() || !renderer.materials[0] || renderer.materials[0]->shader != "Model") return;
    const Box3 box = renderer.Bounds();
    const bool isSeen = view.seen.Touches(box);
    const bool hasShadow = renderer.castsShadow && (!renderer.data || renderer.data->castsShadow) && view.SeesShadowOf(box);
    if (!isSeen && !hasShadow) return;
    if (isSeen) renderer.lastSeen = Time::Frame();
    // A mesh that is edited in place announces it by its version, and its shape is then built
    // anew.
    const bool isChanged = renderer.mesh && renderer.shapeVersion != renderer.mesh->version;
    if (!renderer.shape || !renderer.shape->IsAlive() || isChanged) {
        renderer.land = GroundPaint::At(renderer.GetNode().Position());
        const std::string& area = renderer.land ? renderer.land->area : view.camera.area;
        // A mesh of its own wins over model data. Its shape belongs to this renderer alone, while
        // Find may hand out one that others share.
        if (renderer.mesh) {
            renderer.shape = std::make_shared<ModelShape>(*renderer.mesh);
            renderer.shapeVersion = renderer.mesh->version;
        } else renderer.shape = ModelShape::Find(*renderer.data, renderer.grade, area, renderer.colours);
    }
    // One node serves the whole model. Without moving parts the instance does not mark its shape
    // as moving, so it can be drawn before the silhouettes.
    ModelInstance instance = Plain(AddNode(renderer.GetNode().World()), false, renderer.outline);
    if (const GroundPaint* land = renderer.land.Get()) instance.grey = land->grey;
    AddSurfaces(*renderer.shape, renderer, instance, isSeen, hasShadow);
}

void ModelPass::Add(Scatter& scatter, const CameraView& view) {
    if (!(view.camera.layers & Layers::Bit(scatter.GetNode().Layer()))) return;
    const GroundPaint* land = scatter.GetNode().GetInParents<GroundPaint>();
    // `shapes` runs parallel to `models`, since a thing picks its shape by that index. A model
    // that is not found leaves a null there; its things are skipped, and the search is repeated at
    // the next Collect.
    scatter.shapes.resize(scatter.models.size());
    for (size_t i = 0; i < scatter.shapes.size(); i++) {
        if (scatter.shapes[i] && scatter.shapes[i]->IsAlive()) continue;
        const auto model = ModelData::Find(scatter.models[i]);
        scatter.shapes[i] = model ? ModelShape::Find(*model, 0, land ? land->area : view.camera.area, {}) : nullptr;
    }
    for (const Scatter::Patch& patch : scatter.Patches()) {
        // Visibility is tested for a patch as a whole; its things are then added without a test of
        // their own.
        if (!view.seen.Touches(patch.bounds)) continue;
        for (const Scatter::Thing& thing : patch.things) {
            ModelShape* shape = scatter.shapes[thing.model].get();
            if (!shape) continue;
            // A turn about the upright axis, with the size multiplied in. At a yaw of 90 degrees c
            // is 0 and s is the size, so the model's x axis points along -z.
            const float angle = thing.yaw * DegreesToRadians, c = std::cos(angle) * thing.size, s = std::sin(angle) * thing.size;
            ModelInstance instance = Plain(AddNode({{c, 0, -s}, {0, thing.size, 0}, {s, 0, c}, thing.at}), false, true);
            instance.grey = land ? land->grey : 0;
            float* tint = instance.tint;
            // Light shifts the hue as well as the brightness: 1 gives (1.12, 1.08, 0.95), which is
            // warmer, and -1 gives (0.88, 0.92, 1.05), which is cooler.
            tint[0] = 1 + thing.light * 0.12f, tint[1] = 1 + thing.light * 0.08f, tint[2] = 1 - thing.light * 0.05f;
            shape->Add(instance, true, false);
        }
    }
}

void ModelPass::Add(const ParticleSystem& system, const CameraView& view) {
    if (system.model.empty() || system.GetNode().GetRect()) return;
    if (!(view.camera.layers & Layers::Bit(system.GetNode().Layer())) || !view.seen.Touches(system.Bounds())) return;
    // The map holds on to the shape, so it outlives the moments when no particle is shown. A
    // reference is used so that a new shape lands in the map.
    std::shared_ptr<ModelShape>& shape = particles[system.model];
    if (!shape || !shape->IsAlive()) {
        const auto model = ModelData::Find(system.model);
        if (!model) return;
        shape = ModelShape::Find(*model, 0, view.camera.area, {});
    }
    system.ForEachShown([&](const ParticleSystem::Shown& each) {
        const Affine pose = Affine::From(each.at, Quat::FromDegrees({each.turn, each.turn * 0.7f, 0}), Vec3::One() * each.size);
        // Particles that live in the world have their final place already; the others still follow
        // the system's node.
        ModelInstance instance = Plain(AddNode(system.inWorld ? pose : system.GetNode().World() * pose), false, system.outline);
        instance.tint[0] = each.colour.r, instance.tint[1] = each.colour.g, instance.tint[2] = each.colour.b;
        instance.presence = each.colour.a;
        shape->Add(instance, true, system.castsShadow);
    });
}

void ModelPass::Collect(const CameraView& view) {
    nodes.clear();
    // Shapes keep their instances from the camera before, so all must be emptied before the first
    // Add, or these would be drawn again.
    for (ModelShape* shape : ModelShape::All()) shape->Clear();
    for (ModelRenderer* renderer : RenderWorld::Models()) Add(*renderer, view);
    for (MeshRenderer* renderer : RenderWorld::Meshes()) Add(*renderer, view);
    for (Scatter* scatter : Scatter::All()) Add(*scatter, view);
    for (const ParticleSystem* system : RenderWorld::Particles()) Add(*system, view);
    Send();
}

void ModelPass::Send() {
    // Rounded up to whole rows, which the upload needs, and the rest filled with zeros. 300 nodes
    // are 3600 floats or 900 texels, so 2 rows and 6144 floats.
    const int rows = int(nodes.size() / 4 + TextureWidth - 1) / TextureWidth;
    nodes.resize(size_t(rows) * TextureWidth * 4);
    // The texture only ever grows, by half as much again: 10 rows ask for 15. It is made even when
    // there are no nodes, since it is bound below in any case.
    if (!poses || poses->height < rows) poses = std::make_unique<Texture>(Pixels::Floats, TextureWidth, std::max(8, rows * 3 / 2));
    if (rows > 0) poses->Write(0, 0, TextureWidth, rows, nodes.data());
    poses->Bind(0);
    for (ModelShape* shape : ModelShape::All()) shape->Send();
}

void ModelPass::DrawShadows(bool isFading) const { for (const ModelShape* shape : ModelShape::All()) shape->DrawShadows(isFading); }
void ModelPass::DrawHidden() const { for (const ModelShape* shape : ModelShape::All()) shape->DrawHidden(); }
void ModelPass::DrawSeen(When when, bool isFading) const {
    // A shape counts as moving as soon as one of its instances has moving parts, and then all its
    // instances wait for the later call. The two calls together draw each shape once.
    for (const ModelShape* shape : ModelShape::All()) if (shape->IsMoving() == (when == AfterHidden)) shape->DrawSeen(isFading);
}

bool ModelPass::HasHidden() const { return std::ranges::any_of(ModelShape::All(), &ModelShape::HasHidden); }
bool ModelPass::HasFadingShadows() const { return std::ranges::any_of(ModelShape::All(), &ModelShape::HasFadingShadow); }
