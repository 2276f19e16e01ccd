/*
 * Defines small components that a scene file can name to bring its nodes into a certain state, and
 * shows such a scene. Most do their work once in OnStart, from fields that the file fills in;
 * Firefly works in every frame. Show parses the file, puts up its nodes, adds a camera if there is
 * none and then runs frames of fixed length, so the same file goes through the same steps of time
 * each run.
 */
#include "tools/gallery/Gallery.h"

#include "engine/Frame.h"
#include "engine/animation/Animation.h"
#include "engine/object/Scene.h"
#include "engine/object/Template.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/ui/Graphics.h"
#include "game/core/effects/Fragment.h"
#include "game/core/effects/RandomMovePoint.h"
#include "game/world/scenery/AdjustModel.h"
#include "game/world/village/BaseMachine.h"

#include <fstream>
#include <sstream>

namespace {

// A clip for each layer, from a time on: `Play clips=[hero/Move_Sword, hero/Attack_Sword_1] at=0.2`.
class Play : public Component {
    COMPONENT(Play, Component, clips, at)
public:
    std::vector<std::string> clips;
    float at = 0;
    void OnStart() override {
        AnimationPlayer& player = GetNode().GetOrAdd<AnimationPlayer>();
        // The place of a clip in the list is its layer, so the first goes to layer 0 and the
        // second to layer 1. All of them start at the same time of their own. A name without a
        // clip stops the scene with an error instead of showing a wrong pose.
        for (size_t layer = 0; layer < clips.size(); layer++) {
            if (ClipState* state = player.Play(int(layer), Clip::Find(clips[layer]))) state->SetTime(at);
            else throw MissingReference("no clip " + clips[layer]);
        }
    }
};
COMPONENT_TYPE(Play)

class Override : public Component {
    COMPONENT(Override, Component, property, value, slot)
public:
    std::string property;
    std::vector<float> value;
    int slot = -1;
    void OnStart() override {
        Renderer& renderer = GetNode().Need<Renderer>();
        // The overrides that the slot already has are taken over and set again with one more, so
        // several of these components can change different properties of one slot.
        Properties changed = renderer.Overrides(slot);
        // Missing numbers become 0 and surplus ones are dropped: [1, 0.5] is passed on as 1, 0.5,
        // 0, 0.
        value.resize(4);
        changed.SetVector(Property(property), {value[0], value[1], value[2], value[3]});
        renderer.SetOverrides(changed, slot);
    }
};
COMPONENT_TYPE(Override)

// Shows on the screen what a camera sees.
class Preview : public Component {
    COMPONENT(Preview, Component, camera, size)
public:
    Ref<Camera> camera;
    Vec2 size{720, 900};
    void OnStart() override {
        // Camera and picture share one texture: what the camera draws into it is what the RawImage
        // shows. The camera has to be set in the scene file.
        camera->target = std::make_shared<RenderTexture>("Show", int(size.x), int(size.y));
        GetNode().Need<RawImage>().texture = camera->target;
    }
};
COMPONENT_TYPE(Preview)

// What the game does to its node: a machine works, a thing breaks, a heap is so large.
class Begin : public Component {
    COMPONENT(Begin, Component, count)
public:
    int count = 0;
    void OnStart() override {
        // Each kind is optional, so the component does only what its node has a part for. The
        // count matters to an AdjustModel alone.
        if (BaseMachine* machine = GetNode().Get<BaseMachine>()) machine->Init();
        if (Fragment* whole = GetNode().Get<Fragment>()) whole->Explosion();
        if (AdjustModel* heap = GetNode().Get<AdjustModel>()) heap->RefreshModel(count);
    }
};
COMPONENT_TYPE(Begin)

// Follows a point that drifts.
class Firefly : public Component {
    COMPONENT(Firefly, Component, point)
public:
    Ref<RandomMovePoint> point;
    void OnFrameEnd() override { GetNode().SetPosition(point->WorldPos()); }
};
COMPONENT_TYPE(Firefly)

class Circle : public Component {
    COMPONENT(Circle, Component, radius, colour)
public:
    float radius = 1;
    Colour colour{1, 0.35f, 0.31f, 1};
    void OnStart() override {
        LineRenderer& line = GetNode().Add<LineRenderer>();
        // As the line is closed, the last of the 64 points is joined to the first and none is
        // needed twice. The points are the node's own, so the circle moves along with it.
        line.isClosed = true, line.inWorld = false, line.startColour = line.endColour = colour;
        for (int i = 0; i < 64; i++) {
            // Going by 32 makes half a turn of 32 steps: point 16 lies at a quarter turn, at
            // (radius, 0, 0).
            const float angle = float(i) / 32 * std::numbers::pi_v<float>;
            line.points.push_back({std::sin(angle) * radius, 0, std::cos(angle) * radius});
        }
    }
};
COMPONENT_TYPE(Circle)

class Warning : public Component {
    COMPONENT(Warning, Component, isRound, progress, size)
public:
    bool isRound = false;
    float progress = 0.5f, size = 1;
    void OnStart() override {
        auto mesh = std::make_shared<MeshData>();
        if (isRound) {
            mesh->points.push_back({});
            for (uint32_t i = 0; i < 64; i++) {
                const float angle = float(i) / 32 * std::numbers::pi_v<float>;
                mesh->points.push_back({std::sin(angle) * size, 0, std::cos(angle) * size});
                // Point 0 is the middle and 1 to 64 are the rim. The remainder closes the fan: the
                // last triangle, with i = 63, is 0, 64, 1.
                mesh->triangles.insert(mesh->triangles.end(), {0, i + 1, (i + 1) % 64 + 1});
            }
        } else {
            mesh->points = {{-0.6f, 0, -size}, {0.6f, 0, -size}, {0.6f, 0, size}, {-0.6f, 0, size}};
            // Both triangles run clockwise with x to the right and z upwards, as those of the fan
            // do, so that both shapes show the same side.
            mesh->triangles = {0, 2, 1, 0, 3, 2};
        }
        mesh->RecalculateBounds();
        MeshRenderer& renderer = GetNode().Add<MeshRenderer>();
        renderer.SetMaterials({Material::Find("Materials/RangeWarning")});
        renderer.SetMesh(mesh);
        renderer.SetOverride(Property("_Mode"), isRound ? 0.f : 1.f);
        // The same size shapes the mesh and goes to the material, under the name that belongs to
        // the mode. If the two differed, the drawn warning wouldn't fit its mesh.
        renderer.SetOverride(Property(isRound ? "_Radius" : "_HalfLength"), size);
        renderer.SetOverride(Property("_Progress"), progress);
    }
};
COMPONENT_TYPE(Warning)

// Each template so many times at once, as a pool would keep them: the gallery tells what they cost together.
class PoolTool : public Component {
    COMPONENT(PoolTool, Component, TemplateList)
public:
    struct TemplatePreloadEntry { TemplateRef Template; int PreloadAmount = 1; };
    std::vector<TemplatePreloadEntry> TemplateList;
    void OnStart() override {
        // The copies hang below this node. An amount of 0 makes none, but an entry must have a
        // template as soon as its amount is above 0.
        for (const TemplatePreloadEntry& entry : TemplateList)
            for (int i = 0; i < entry.PreloadAmount; i++) Instantiate(*entry.Template, &GetNode());
    }
};
DESCRIBE(PoolTool::TemplatePreloadEntry, (), (Template, PreloadAmount))
COMPONENT_TYPE(PoolTool)

}

void Gallery::Show(const std::string& treeFile, float seconds) {
    std::ostringstream text;
    text << std::ifstream(treeFile).rdbuf();
    Instantiate(*Template::Parse(text.str(), treeFile));
    // Asked only once the scene is up, so that a camera from the file is found and no second one
    // is made.
    if (!Scenes::Find<Camera>()) {
        Node& camera = Node::Create("Camera");
        // Looking down at 45 degrees from 18.8 up and 17.2 back, its middle meets the ground at z
        // = 1.6.
        camera.SetPose({0, 18.8f, -17.2f}, Quat::FromDegrees({45, 0, 0}));
        camera.Add<Camera>();
    }
    // Zero seconds run no frame at all, so nothing moves or starts by way of frames then.
    for (float time = 0; time < seconds; time += 1.f / 90) Frame::Run(1.f / 90);
}
