// What 300 foes cost that move and are drawn, against the bare sums behind it. Run from the project's folder.
#include "engine/animation/ClipTrack.h"
#include "engine/object/Scene.h"
#include "engine/render/Camera.h"
#include "engine/render/CameraView.h"
#include "engine/render/ModelPass.h"
#include "engine/render/Render.h"
#include "engine/render/Renderer.h"
#include "engine/resources/Files.h"
#include "engine/time/Time.h"

#include <benchmark/benchmark.h>

namespace {
constexpr int Foes = 300, Trees = 2000;
constexpr float Step = 1 / 90.f;

// Lays number i into rows of `across` places, one unit apart, with the first row at z = -5.
// Place(45, 20) is column 5 of row 2: {-5, 0, -3}. The row must come from a whole-number division,
// so the cast follows it.
Vec3 Place(int i, int across) { return {float(i % across) - float(across) / 2, 0, float(i / across) - 5}; }

// The foes are made without a parent, so the destructor clears whole scenes. That also takes the
// trees and the camera that a benchmark made beside them, and the pointers in `foes` are good only
// until then.
struct Herd {
    std::vector<ModelRenderer*> foes;
    Herd() {
        for (int i = 0; i < Foes; i++) {
            Node& node = Node::Create("foe");
            node.SetPosition(Place(i, 20));
            foes.push_back(&node.Add<ModelRenderer>());
            foes.back()->SetModel("enemy_1003");
            AnimationPlayer& player = node.Add<AnimationPlayer>();
            player.clips = "enemy_1003";
            // Each foe is 0.01 s further into the clip than the one before, up to 2.99 s, so that
            // they do not all stand in one pose.
            player.Play("Move")->SetTime(float(i) * 0.01f);
        }
    }
    ~Herd() { Scenes::UnloadAll(); }
};
}

// ---------------------------------------------------------------------------------------------------- clips

static void ClipsOurs(benchmark::State& state) {
    const Herd herd;
    for (auto _ : state) {
        Time::Advance(Step);
        Animation::Step();
    }
}
BENCHMARK(ClipsOurs)->Name("300 foes play a clip/ours");

static void ClipsBare(benchmark::State& state) {
    const ClipRef clip = Clip::Find("enemy_1003/Move");
    struct Part { Vec3 place, scale; Quat turn; Affine local; };
    // One part for each track of each foe, foe after foe. The loops below walk them in just this
    // order.
    std::vector<Part> parts(Foes * clip->tracks.size());
    float time = 0;
    for (auto _ : state) {
        time += Step;
        Part* part = parts.data();
        for (int i = 0; i < Foes; i++)
            for (const ClipTrack& track : clip->tracks) {
                // The same 0.01 s between foes as in Herd. The remainder loops the clip: at 2.5 s
                // a clip of 1.2 s is read at 0.1 s. Its length must not be 0.
                const Vec3 value = track.At(std::fmod(time + float(i) * 0.01f, clip->length));
                if (track.what == ClipTrack::Move) part->place = value;
                else if (track.what == ClipTrack::Turn) part->turn = Quat::FromDegrees(value);
                else part->scale = value;
                part++;
            }
        benchmark::DoNotOptimize(parts.data());
    }
}
BENCHMARK(ClipsBare)->Name("300 foes play a clip/bare");

// ---------------------------------------------------------------------------------------------------- a frame before it is drawn

// 300 foes that move and 2000 trees, most of them out of sight.
static void GatherOurs(benchmark::State& state) {
    if (!Render::Open(64, 64, true)) return state.SkipWithError("no graphics");
    {
        // The inner braces destroy the nodes and the pass before Render::Close, while graphics are
        // still open.
        const Herd herd;
        for (int i = 0; i < Trees; i++) {
            Node& node = Node::Create("tree");
            // Rows of 50, four units apart: from {-100, 0, -20} to {96, 0, 136}, while the last
            // foe stands at {9, 0, 9}.
            node.SetPosition(Place(i, 50) * 4);
            node.Add<MeshRenderer>().SetModel("village_tree");
            node.Get<MeshRenderer>()->OnSettings();
        }
        Node& eye = Node::Create("Camera");
        eye.SetPose({0, 18.8f, -17.2f}, Quat::FromDegrees({45, 0, 0}));
        const Camera& camera = eye.Add<Camera>();
        ModelPass pass;
        for (auto _ : state) {
            // A foe is given its own rotation again. The pose stays the same, but the write stands
            // for a move; the trees are not touched.
            for (ModelRenderer* foe : herd.foes) foe->GetNode().SetLocalRotation(foe->GetNode().LocalRotation());
            pass.Collect(CameraView(camera, Area::Find("plains"), 2048));
        }
    }
    Render::Close();
}
BENCHMARK(GatherOurs)->Name("300 foes and 2000 trees gathered/ours");

// The same poses worked out and sent, with nothing else known about them.
static void GatherBare(benchmark::State& state) {
    if (!Render::Open(64, 64, true)) return state.SkipWithError("no graphics");
    {
        const Herd herd;
        std::vector<std::pair<const Node*, Vec3>> parts;
        for (const ModelRenderer* foe : herd.foes)
            for (size_t i = 0; i < foe->Parts().size(); i++) parts.emplace_back(foe->Parts()[i].Get(), foe->Data()->nodes[i].rest);
        // A part takes 12 floats, three pixels of four, so a row of 768 pixels holds 256 parts.
        // 6000 parts make 6000 / 256 + 1 = 24 rows; the + 1 has room for the remainder.
        std::vector<float> rows(768 * 4 * (parts.size() / 256 + 1));
        Texture poses(Pixels::Floats, 768, int(rows.size()) / (768 * 4));
        for (auto _ : state) {
            for (ModelRenderer* foe : herd.foes) foe->GetNode().SetLocalRotation(foe->GetNode().LocalRotation());
            float* row = rows.data();
            for (const auto& [part, rest] : parts) {
                const Affine& m = part->World();
                // Takes the rest place off before the node's transform, so a point p of the model
                // goes to m.Point(p - rest). A node that only rose from height 1 to 2 gets at.y =
                // 2 - 1 = 1.
                const Vec3 at = m.Point(-rest);
                for (const float value : {m.x.x, m.y.x, m.z.x, at.x, m.x.y, m.y.y, m.z.y, at.y, m.x.z, m.y.z, m.z.z, at.z}) *row++ = value;
            }
            poses.Write(0, 0, 768, poses.height, rows.data());
        }
    }
    Render::Close();
}
BENCHMARK(GatherBare)->Name("300 foes and 2000 trees gathered/bare");

// ---------------------------------------------------------------------------------------------------- loading

static void ModelBaked(benchmark::State& state) {
    // Baked once before the loop, so that only the way back from the bytes is timed.
    const std::string bytes = ModelData::FromText(*Files::Read("models/enemy_1108.txt"), "enemy_1108")->Baked();
    for (auto _ : state) benchmark::DoNotOptimize(ModelData::FromBaked(bytes, "enemy_1108"));
    state.counters["KB"] = double(bytes.size()) / 1024;
}
BENCHMARK(ModelBaked)->Name("a king's model/baked")->Unit(benchmark::kMicrosecond);

static void ModelFromText(benchmark::State& state) {
    const std::string text = *Files::Read("models/enemy_1108.txt");
    // Asking for the vertices of mesh 0 puts the cost of Mesh into the figure too.
    for (auto _ : state) benchmark::DoNotOptimize(ModelData::FromText(text, "enemy_1108")->Mesh(0).vertices.size());
}
BENCHMARK(ModelFromText)->Name("a king's model/from its text")->Unit(benchmark::kMicrosecond);
