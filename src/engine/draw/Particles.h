#pragma once

#include "engine/base/Fields.h"
#include "engine/draw/Painter.h"
#include "engine/node/Node.h"

#include <string_view>

namespace engine {

// What a particle system gives off. Lengths are points, times seconds, angles degrees counter-clockwise from the
// right; a second value of a pair is how far it may lie off either way.
struct Emitter {
	using Pair = std::vector<double>;
	std::string picture = "dot"; // dot, star, puff, ring, or a picture's name
	double count = 40;           // particles at a time
	double duration = -1;        // of giving off; below 0: for ever
	Pair life{1, 0.2}, speed{60, 10}, angle{90, 20}, size{16, 4}, endSize{4, 0}, spin{0, 0}, from{0, 0};
	double gravityX = 0, gravityY = 0;
	double radial = 0; // away from the middle
	std::vector<double> color{255, 255, 255, 255}, endColor{255, 255, 255, 0};
	bool additive = true;
	FIELDS(picture, count, duration, life, speed, angle, size, endSize, spin, from, gravityX, gravityY, radial, color, endColor,
		   additive)
};

// A small white picture by its name (dot, star, puff, ring), or any other.
Ref<SpriteFrame> particleShape(const std::string &name);

// Many small pictures that fly for a while. Emitters are found by the name of their file, "particle/et_fire.plist":
// the file itself, or the nearest kind of res/particles/emitters.json.
class ParticleSystem : public Node {
public:
	static Ref<ParticleSystem> named(std::string_view file); // empty when nothing is known of it
	explicit ParticleSystem(Emitter emitter = {});
	bool setEmitterNamed(std::string_view file); // false when nothing is known of it
	const char *kind() const override { return "ParticleSystem"; }

	enum class PositionType : uint8_t {
		free,
		relative,
		grouped
	}; // given-off particles stay in the world, in the parent, or with the system
	void setPositionType(PositionType type) { positionType_ = type; }
	void setTotalParticles(int count) { emitter_.count = count; }
	int getTotalParticles() const { return int(emitter_.count); }
	void resetSystem(); // begins again from nothing
	void stopSystem();  // gives off no more; what flies flies on
	void startAfter(double seconds);
	bool isActive() const { return active_; }
	int getParticleCount() const { return int(particles_.size()); }
	void setAutoRemoveOnFinish(bool remove) { autoRemove_ = remove; }
	void setAutoCull(bool cull) { cull_ = cull; }
	const Emitter &getEmitter() const { return emitter_; }

	void update(double seconds); // by itself each frame while it is in the scene

protected:
	void draw(Painter &painter, const DrawState &state, bool changed) override;
	Ref<Node> makeClone() const override { return make<ParticleSystem>(emitter_); }
	void copyTo(Node &copy) const override;

private:
	struct Particle {
		Point at, speed, origin; // the last one: where the system stood, in the world or its parent
		double age = 0, life = 1, size = 1, endSize = 1, turn = 0, spin = 0;
	};
	double off(const Emitter::Pair &pair);
	double chance(); // -1 to 1
	void emit();
	void setEmitter(Emitter emitter);
	Point place() const;

	Emitter emitter_;
	Ref<SpriteFrame> frame_;
	std::vector<Particle> particles_;
	double passed_ = 0, owed_ = 0;
	uint32_t seed_ = 1;
	PositionType positionType_ = PositionType::free;
	bool active_ = true, autoRemove_ = false, cull_ = true;
	Scheduler::Handle later_ = 0;
};

} // namespace engine
