/*
 * Keeps one list of pointers for each kind of renderer, and one for cameras, so that drawing can
 * go through a kind without casts. The lists own nothing: what was added has to be removed before
 * it dies.
 */
#include "engine/render/RenderWorld.h"

#include "engine/render/Camera.h"
#include "engine/render/Particles.h"

template <class T>
static std::vector<T*>& All() {
    // Each T gets its own list, made at first use.
    static std::vector<T*> all;
    return all;
}

template <class... Kinds>
struct Lists {
    // Stops at the first kind that fits. A class derived from another in the list would have to
    // stand before it.
    static void Add(Renderer& renderer) { (void)(AddTo<Kinds>(renderer) || ...); }
    // Compares pointers without a cast, and keeps the order of the rest.
    static void Remove(Renderer& renderer) { (std::erase(All<Kinds>(), &renderer), ...); }
    template <class T> static bool AddTo(Renderer& renderer) {
        T* fitting = dynamic_cast<T*>(&renderer);
        if (fitting) All<T>().push_back(fitting);
        return fitting;
    }
};
using Renderers = Lists<ModelRenderer, MeshRenderer, SpriteRenderer, LineRenderer, TrailRenderer, ParticleSystem>;

void RenderWorld::Add(Renderer& renderer) { Renderers::Add(renderer); }
void RenderWorld::Remove(Renderer& renderer) { Renderers::Remove(renderer); }
void RenderWorld::Add(Camera& camera) { All<Camera>().push_back(&camera); }
void RenderWorld::Remove(Camera& camera) { std::erase(All<Camera>(), &camera); }

const std::vector<Camera*>& RenderWorld::Cameras() { return All<Camera>(); }
const std::vector<ModelRenderer*>& RenderWorld::Models() { return All<ModelRenderer>(); }
const std::vector<MeshRenderer*>& RenderWorld::Meshes() { return All<MeshRenderer>(); }
const std::vector<SpriteRenderer*>& RenderWorld::Sprites() { return All<SpriteRenderer>(); }
const std::vector<LineRenderer*>& RenderWorld::Lines() { return All<LineRenderer>(); }
const std::vector<TrailRenderer*>& RenderWorld::Trails() { return All<TrailRenderer>(); }
const std::vector<ParticleSystem*>& RenderWorld::Particles() { return All<ParticleSystem>(); }
