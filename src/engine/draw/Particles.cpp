/*
 * Moves and draws swarms of small pictures. Settings come from a particle file or, failing that,
 * from the first rule in emitters.json whose pattern fits the name. Each update() ages and moves
 * what flies, drops what is too old and emits what is owed by then; draw() makes one quad of each
 * particle, with size and color mixed by its age. The built-in shapes are computed once and then
 * kept as frames.
 */
#include "engine/draw/Particles.h"

#include "engine/base/Log.h"
#include "engine/draw/Pictures.h"
#include "engine/files/FileUtils.h"
#include "engine/files/Json.h"
#include "engine/files/PropertyList.h"
#include "engine/node/Director.h"

namespace engine {

namespace {

// Later code indexes pairs and colors unchecked, so short ones are filled up here: a missing
// spread becomes 0, a missing color channel 255.
Emitter readEmitter(const Value &from)
{
	auto e = fromRecord<Emitter>(from);
	for (Emitter::Pair *pair : {&e.life, &e.speed, &e.angle, &e.size, &e.endSize, &e.spin, &e.from})
		pair->resize(2);
	for (auto *color : {&e.color, &e.endColor})
		color->resize(4, 255);
	e.count = std::clamp(e.count, 0.0, 2000.0);
	return e;
}

// A star stands for any run of characters, even none. "fire_big" fits "fire*": the rest is tried
// from 4 on, until at 8 an empty name meets an empty pattern.
bool fits(std::string_view name, std::string_view pattern)
{
	size_t star = pattern.find('*');
	if (star == std::string_view::npos)
		return name == pattern;
	if (name.substr(0, star) != pattern.substr(0, star))
		return false;
	for (size_t rest = star; rest <= name.size(); rest++)
		if (fits(name.substr(rest), pattern.substr(star + 1)))
			return true;
	return false;
}

std::optional<Emitter> emitterNamed(std::string_view file)
{
	std::string path(file), name = path.substr(path.find_last_of('/') + 1);
	name = name.substr(0, name.rfind(".plist"));
	if (!hasFiles())
		return {};
	if (files().isFileExist(path)) {
		if (auto read = readPropertyList(files().read(path)))
			return readEmitter(read.value);
		// No return here: a broken file's name is still looked up among the kinds.
		reportOnce("particles " + path, "broken particle file: " + path);
	}
	auto kinds = Json::decode(files().read("particles/emitters.json"));
	if (!kinds) {
		reportOnce("emitters", "particles/emitters.json: " + kinds.error);
		return {};
	}
	for (const Value &rule : kinds.value["names"].items()) {
		if (!fits(name, rule.at(1).text()))
			continue;
		// of several kinds the name chooses one, always the same
		uint32_t hash = 2166136261u;
		for (char c : name)
			hash = (hash ^ uint8_t(c)) * 16777619u;
		// Items count from 1: a rule of 4 has its pattern at 1 and kinds at 2 to 4, so the
		// remainder by 3 chooses among those.
		const Value &kind = rule.at(2 + int64_t(hash / 7 % (rule.size() - 1)));
		return readEmitter(kinds.value["kinds"][kind]);
	}
	reportOnce("particles " + name, "missing particles: " + name);
	return {};
}

} // namespace

Ref<SpriteFrame> particleShape(const std::string &name)
{
	Pictures &pictures = director().pictures();
	// The prefix keeps a computed shape apart from an ordinary picture that is called "star" or
	// "dot".
	std::string key = "particle " + name;
	if (auto known = pictures.loadedFrame(key))
		return known;
	double (*alpha)(double x, double y, double r) = nullptr;
	if (name == "dot")
		alpha = [](double, double, double r) { return std::pow(std::max(0.0, 1 - r), 1.5); };
	else if (name == "ring")
		alpha = [](double, double, double r) { return std::max(0.0, 1 - std::abs(r - 0.75) * 6); };
	else if (name == "puff")
		alpha = [](double x, double y, double r) {
			return std::max(0.0, 1 - r) * (0.75 + 0.25 * std::sin(x * 7 + std::cos(y * 9)));
		};
	else if (name == "star")
		alpha = [](double x, double y, double r) {
			return std::min(1.0, std::max(0.0, 1 - r) * (0.4 * std::max(0.0, 1 - 2 * r) + 0.06 / (0.02 + std::abs(x * y) * 8)));
		};
	else
		return frameNamed(name);
	constexpr int size = 48;
	Pixels pixels(size, size);
	for (int y = 0; y < size; y++)
		for (int x = 0; x < size; x++) {
			// The middle of the pixel, in a square from -1 to 1: x 0 gives -0.979 and x 47 gives
			// 0.979, so both halves are alike.
			double px = (x + 0.5) / size * 2 - 1, py = (y + 0.5) / size * 2 - 1;
			auto a = uint32_t(std::lround(255 * std::clamp(alpha(px, py, std::hypot(px, py)), 0.0, 1.0)));
			// The same value in all four bytes is white already multiplied by its alpha.
			pixels.at(x, y) = a | a << 8 | a << 16 | a << 24;
		}
	auto frame = pictures.atlas().add(key, pixels);
	pictures.addFrame(key, frame);
	return frame;
}

Ref<ParticleSystem> ParticleSystem::named(std::string_view file)
{
	auto emitter = emitterNamed(file);
	return emitter ? make<ParticleSystem>(*emitter) : nullptr;
}

bool ParticleSystem::setEmitterNamed(std::string_view file)
{
	auto emitter = emitterNamed(file);
	if (emitter)
		setEmitter(*emitter);
	return emitter.has_value();
}

// The seed is made odd because chance() could never leave 0.
ParticleSystem::ParticleSystem(Emitter emitter) : seed_(uint32_t(identity()) * 2654435761u | 1)
{
	setEmitter(std::move(emitter));
	schedule([this](double seconds) { update(seconds); });
}

void ParticleSystem::setEmitter(Emitter emitter)
{
	emitter_ = std::move(emitter);
	frame_ = particleShape(emitter_.picture);
	setBlendFunc(emitter_.additive ? Blend::additive() : Blend());
}

double ParticleSystem::chance()
{
	seed_ ^= seed_ << 13;
	seed_ ^= seed_ >> 17;
	seed_ ^= seed_ << 5;
	return seed_ / 2147483648.0 - 1;
}

double ParticleSystem::off(const Emitter::Pair &pair)
{
	return pair[0] + pair[1] * chance();
}

Point ParticleSystem::place() const
{
	switch (positionType_) {
	case PositionType::free: return worldTransform()({0, 0});
	case PositionType::relative: return transform()({0, 0});
	default: return {};
	}
}

void ParticleSystem::emit()
{
	Particle p;
	// Never 0, since draw() divides the age by it.
	p.life = std::max(0.05, off(emitter_.life));
	p.at = {emitter_.from[0] * chance(), emitter_.from[1] * chance()};
	double angle = off(emitter_.angle) * M_PI / 180, speed = off(emitter_.speed);
	p.speed = {std::cos(angle) * speed, std::sin(angle) * speed};
	p.size = std::max(0.0, off(emitter_.size));
	p.endSize = std::max(0.0, off(emitter_.endSize));
	p.spin = off(emitter_.spin);
	p.turn = p.spin != 0 ? chance() * 180 : 0;
	p.origin = place();
	particles_.push_back(p);
}

void ParticleSystem::update(double seconds)
{
	for (Particle &p : particles_) {
		p.age += seconds;
		// Length 1 at most, and shorter within a point of the middle, where a true unit vector
		// would divide by 0.
		Point away = p.at * (1 / std::max(1.0, p.at.length()));
		p.speed = p.speed + (Point{emitter_.gravityX, emitter_.gravityY} + away * emitter_.radial) * seconds;
		p.at = p.at + p.speed * seconds;
		p.turn += p.spin * seconds;
	}
	std::erase_if(particles_, [](const Particle &p) { return p.age >= p.life; });
	if (active_) {
		passed_ += seconds;
		// A count of 40 with a life of 1 owes 0.667 particles in a sixtieth of a second; the
		// fraction is carried on, so three such frames give two.
		owed_ += seconds * emitter_.count / std::max(0.05, emitter_.life[0]);
		// The debt is paid off even when the swarm is full, so no burst follows once there is
		// room.
		for (; owed_ >= 1; owed_--)
			if (double(particles_.size()) < emitter_.count)
				emit();
		if (emitter_.duration >= 0 && passed_ >= emitter_.duration)
			active_ = false;
	}
	// A start that is still awaited keeps the system in the tree. This stays last, as leaving the
	// parent may end the object.
	if (!active_ && particles_.empty() && autoRemove_ && later_ == 0)
		removeFromParent();
}

void ParticleSystem::resetSystem()
{
	// A start still waiting is cancelled, or it would clear the new particles later.
	unschedule(std::exchange(later_, 0));
	particles_.clear();
	passed_ = owed_ = 0;
	active_ = true;
}

void ParticleSystem::stopSystem()
{
	active_ = false;
}

void ParticleSystem::startAfter(double seconds)
{
	unschedule(later_);
	particles_.clear();
	active_ = false;
	later_ = after(seconds, [this] { resetSystem(); });
}

void ParticleSystem::draw(Painter &painter, const DrawState &state, bool)
{
	if (particles_.empty() || !frame_ || !frame_->texture)
		return;
	const Affine &m = state.world;
	const Node *parent = getParent();
	Affine around = parent ? parent->worldTransform() : Affine();
	Point here = m({0, 0});
	if (cull_ && !painter.sees({here.x - 1000, here.y - 1000, 2000, 2000}))
		return;
	Point texture[] = {frame_->textureAt(0, 0), frame_->textureAt(1, 0), frame_->textureAt(0, 1), frame_->textureAt(1, 1)};
	// No Kept is passed, as particles move: their corners are written anew each time.
	Vertex *to = painter.quads(state.material(frame_->texture.get()), particles_.size());
	if (!to)
		return;
	for (const Particle &p : particles_) {
		double share = p.age / p.life, half = (p.size + (p.endSize - p.size) * share) / 2;
		auto mix = [&](size_t i) {
			return uint8_t(std::clamp(emitter_.color[i] + (emitter_.endColor[i] - emitter_.color[i]) * share, 0.0, 255.0));
		};
		Tint tint = state.tintOf({mix(0), mix(1), mix(2), mix(3)});
		Point origin = positionType_ == PositionType::free       ? p.origin
					   : positionType_ == PositionType::relative ? around(p.origin)
																 : here;
		// The half side, turned. At 0 degrees and half 8, x is 8 and y 0, which gives {-8,-8},
		// {8,-8}, {-8,8}, {8,8}, the order that quads() expects.
		double angle = p.turn * M_PI / 180, x = std::cos(angle) * half, y = std::sin(angle) * half;
		Point corners[] = {{-x + y, -x - y}, {x + y, -x + y}, {-x - y, x - y}, {x - y, x + y}};
		for (int i = 0; i < 4; i++, to++) {
			// Only the turning and scaling of m apply to the offset; origin already holds the
			// place.
			Point at = p.at + corners[i];
			*to = {float(origin.x + m.a * at.x + m.c * at.y), float(origin.y + m.b * at.x + m.d * at.y), float(texture[i].x),
				   float(texture[i].y), tint};
		}
	}
}

void ParticleSystem::copyTo(Node &copy) const
{
	// The emitter came with makeClone(); flying particles, passed time and a waiting start are not
	// taken over.
	auto &other = static_cast<ParticleSystem &>(copy);
	other.positionType_ = positionType_;
	other.autoRemove_ = autoRemove_;
	other.cull_ = cull_;
	Node::copyTo(copy);
}

} // namespace engine
