/*
 * Moves a list of particles and emits new ones. Play sets time and owed back and sends off the
 * burst; after that OnFrameEnd ages, moves and removes particles, then emits by rate until
 * duration is over. A stopped system goes on moving what is left, since the moving comes before
 * the test of isPlaying. Places are kept either in the world or from the node, and Emit and the
 * orbit must agree on which.
 */
#include "engine/render/Particles.h"

#include "engine/base/Geometry.h"
#include "engine/base/Random.h"
#include "engine/time/Time.h"

COMPONENT_TYPE(ParticleSystem)

// Its own numbers: what is only looked at must not change what the game draws by lot.
static RandomSource& Chance() {
    static RandomSource source(7);
    return source;
}
static float Between(Vec2 range) { return Chance().Float(range.x, range.y); }
static Vec3 AnyDirection() {
    // An even choice of height gives even cover of the sphere; two even angles would crowd the
    // poles.
    const float height = Chance().Float(-1, 1), angle = Chance().Float(0, 2 * std::numbers::pi_v<float>);
    const float wide = std::sqrt(1 - height * height);
    return {wide * std::cos(angle), height, wide * std::sin(angle)};
}

template <class Visit>
static void ForEachSystem(ParticleSystem& self, bool withChildren, Visit&& visit) {
    if (!withChildren) return visit(self);
    for (ParticleSystem* each : self.GetNode().GetAllInChildren<ParticleSystem>()) visit(*each);
}

void ParticleSystem::Play(bool withChildren) {
    ForEachSystem(*this, withChildren, [](ParticleSystem& each) {
        each.time = each.owed = 0;
        each.isPlaying = true;
        // An inactive system gets no burst here, though it counts as playing.
        if (each.IsActive()) for (int i = 0; i < each.burst; i++) each.Emit();
    });
}

void ParticleSystem::Stop(bool withChildren, bool clear) {
    ForEachSystem(*this, withChildren, [&](ParticleSystem& each) {
        each.isPlaying = false;
        if (clear) each.particles.clear();
    });
}

bool ParticleSystem::IsPlaying() const { return isPlaying; }

bool ParticleSystem::IsAlive(bool withChildren) const {
    bool isAlive = isPlaying || !particles.empty();
    if (withChildren && !isAlive)
        for (const ParticleSystem* each : GetNode().GetAllInChildren<ParticleSystem>()) isAlive |= each->IsAlive(false);
    return isAlive;
}

void ParticleSystem::OnEnable() {
    Renderer::OnEnable();
    if (playOnStart) Play(false);
}

void ParticleSystem::OnDisable() {
    Renderer::OnDisable();
    particles.clear();
    isPlaying = false;
}

// Forward is where a cone and a disc point; `spread` is how far from it a way may turn.
void ParticleSystem::Emit() {
    Particle particle{};
    Vec3 way = Vec3::Up();
    switch (shape) {
    case Shape::Point:
        way = AnyDirection();
        break;
    case Shape::Sphere:
        way = AnyDirection();
        particle.at = way * radius;
        break;
    case Shape::Disc: {
        const Vec2 place = Chance().InDisc();
        // The way stays up, so a disc sends its particles along the node's y axis.
        particle.at = Vec3{place.x, 0, place.y} * radius;
        break;
    }
    case Shape::Ring: {
        const float angle = Chance().Float(0, 2 * std::numbers::pi_v<float>);
        way = {std::cos(angle), 0, std::sin(angle)};
        particle.at = way * radius;
        break;
    }
    case Shape::Cone: {
        const float angle = Chance().Float(0, 2 * std::numbers::pi_v<float>);
        // The root keeps them from crowding around the axis: with a spread of 25, a draw of 0.25
        // tilts by 12.5 degrees, not 6.25.
        const float tilt = spread * std::sqrt(Chance().Unit()) * DegreesToRadians;
        way = {std::cos(angle) * std::sin(tilt), std::cos(tilt), std::sin(angle) * std::sin(tilt)};
        particle.at = Vec3{way.x, 0, way.z} * radius;
        break;
    }
    }
    particle.velocity = way * Between(speed);
    // Never zero, because ForEachShown divides the age by it.
    particle.life = std::max(0.01f, Between(life));
    particle.size = Between(size) * sizeFactor;
    particle.turn = spin != 0 ? Chance().Float(0, 360) : 0;
    particle.spin = spin * (Chance().Unit() < 0.5f ? -1.f : 1.f);
    const Affine& pose = GetNode().World();
    const bool inWorld = this->inWorld && !GetNode().GetRect();              // on a screen they stay with their node
    if (source) {
        const Vec3 point = source->SurfacePoint(uint32_t(Chance().Int(0, 1 << 24)));
        // SurfacePoint answers in the world, so a system that keeps local places has to bring it
        // back to its node.
        particle.at = inWorld ? point : pose.Inverse().Point(point);
    } else if (inWorld) particle.at = pose.Point(particle.at);
    if (inWorld) particle.velocity = pose.Direction(particle.velocity);
    particles.push_back(particle);
}

void ParticleSystem::OnFrameEnd() {
    const float step = (realTime ? Time::RealDelta() : Time::Delta()) * simulationSpeed;
    if (step <= 0) return;
    const Vec3 fall{0, -gravity * step, 0};
    const bool isTurning = !(orbit == Vec3{});
    const Quat turn = isTurning ? Quat::FromDegrees(orbit * step) : Quat{};
    const Vec3 centre = inWorld && !GetNode().GetRect() ? GetNode().Position() : Vec3{};
    for (Particle& each : particles) {
        // Place and velocity turn together, or particles would drift off their circle. Local
        // places turn about zero, which is the node itself.
        if (isTurning) each.at = centre + turn * (each.at - centre), each.velocity = turn * each.velocity;
        each.age += step;
        each.velocity += fall;
        each.at += each.velocity * step;
        each.turn += each.spin * step;
    }
    // Goes before the emitting, so that what is left has an age below its life and the colour
    // blend stays below 1.
    std::erase_if(particles, [](const Particle& each) { return each.age >= each.life; });
    if (!isPlaying) return;

    time += step;
    // Fractions carry over to later frames: at a rate of 10 and steps of 0.016 s, 0.16 is added a
    // frame, the seventh reaches 1.12, one is emitted and 0.12 stays.
    owed += rate * step;
    for (; owed >= 1; owed--) Emit();
    if (time < duration) return;
    isPlaying = loop;
    time = 0;
    if (loop) for (int i = 0; i < burst; i++) Emit();
}

Box3 ParticleSystem::LocalBounds() const { return Placed(Bounds(), GetNode().World().Inverse()); }

Box3 ParticleSystem::Bounds() const {
    const Vec3 centre = GetNode().Position();
    // Starts at the node, so a cloud without particles still has a place.
    Box3 box{centre, centre};
    for (const Particle& each : particles) Grow(box, inWorld ? each.at : GetNode().World().Point(each.at));
    const Vec3 room = Vec3::One() * size.y;
    return {box.low - room, box.high + room};
}
