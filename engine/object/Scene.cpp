/*
 * Holds the current and the surviving scene and carries out scene changes at the end of a frame.
 * Load and LoadAsync only note what is wanted; EndFrame enters a plain load first and then takes
 * the asynchronous one a step further. Both go through Enter, which empties the current scene and
 * fills it from a template.
 */
#include "engine/object/Scene.h"

#include "engine/base/Log.h"
#include "engine/object/Template.h"

#include <optional>

namespace {
Scene current{"", {}}, surviving{"surviving", {}};
std::optional<std::string> wanted;
struct Pending { std::string name; std::shared_ptr<SceneLoad> load; };
std::optional<Pending> pending;

std::shared_ptr<const Template> Read(const std::string& name) { return Template::Load("../scenes/" + name); }

void Unload(Scene& scene) {
    while (!scene.roots.empty()) DestroyNow(*scene.roots.back());
}

void Enter(const std::string& name) {
    // Reading comes before Unload: if it raises, the old scene still stands.
    const auto source = Read(name);
    Unload(current);
    current.name = name;
    Node& root = Instantiate(*source);
    while (root.ChildCount() > 0) root.Child(0).SetParent(nullptr);          // the nodes below the file's own are the scene's roots
    DestroyNow(root);
}
}

Scene& Scenes::Current() { return current; }
Scene& Scenes::Surviving() { return surviving; }

void Scenes::Load(std::string_view name) {
    if (!Read(std::string(name))) throw MissingReference("There is no scene " + std::string(name) + ".");
    wanted = name;
}

std::shared_ptr<SceneLoad> Scenes::LoadAsync(std::string_view name) {
    pending = {std::string(name), std::make_shared<SceneLoad>()};
    return pending->load;
}

void Scenes::UnloadAll() {
    Unload(current);
    Unload(surviving);
    for (int i = 0; i < 2; i++) Node::RemoveDoomed();    // their memory too
}

void Scenes::EndFrame() {
    // The wish is cleared before Enter runs, so one that raises isn't tried again in the next
    // frame.
    if (wanted) Enter(*std::exchange(wanted, {}));
    if (!pending) return;
    // A copy, since `pending` is reset before the load is finished, and `completed` may ask for
    // another one.
    const Pending now = *pending;
    if (now.load->progress < 0.9f) {                     // reading it is one step, entering it another
        try {
            if (!Read(now.name)) now.load->error = "there is no scene " + now.name;
        } catch (const std::exception& error) {
            now.load->error = error.what();
        }
        now.load->progress = 0.9f;
        // A good read stops here at 0.9 and is entered in a later frame; a failed one goes on to
        // be finished below.
        if (now.load->error.empty()) return;
        Log::Error("[Scenes] " + now.load->error);
    } else if (!now.load->mayActivate) return;
    pending.reset();
    if (now.load->error.empty()) {
        try {
            Enter(now.name);
            now.load->progress = 1;
        } catch (const std::exception& error) {
            now.load->error = error.what();
            Log::Exception("Scenes", error);
        }
    }
    // Set after a failure too: whoever waits has to look at `error`.
    now.load->isDone = true;
    now.load->completed();
}
