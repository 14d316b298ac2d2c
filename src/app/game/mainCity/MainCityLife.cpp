#include "app/common/ConfigManager.h"
#include "app/game/mainCity/CityBuild.h"
#include "app/game/mainCity/MainCity.h"
#include "engine/base/Random.h"
#include "engine/draw/Particles.h"
#include "engine/draw/Scenery.h"
#include "engine/node/Actions.h"

// What moves in the city.
namespace game {

namespace {

std::vector<Point> pointsOf(const Value &list)
{
	std::vector<Point> points;
	for (int64_t i = 1; i < int64_t(list.size()); i += 2)
		points.push_back({list.at(i).toReal(), list.at(i + 1).toReal()});
	return points;
}

const Value &lifeOf(const char *what)
{
	return gConfig->getClientTable("city_life")[what];
}

Ref<ScenerySprite> scenery(const std::string &picture, Point at)
{
	auto made = make<ScenerySprite>();
	made->setPicture(picture);
	made->setPosition(at);
	return made;
}

double between(double from, double to)
{
	return from + (to - from) * randomReal();
}

Emitter white(double count, Emitter::Pair life, Emitter::Pair speed, Emitter::Pair angle, Emitter::Pair from, Emitter::Pair size,
			  Emitter::Pair endSize, double opacity, double gravity = 0)
{
	return {.picture = "puff",
			.count = count,
			.life = life,
			.speed = speed,
			.angle = angle,
			.size = size,
			.endSize = endSize,
			.from = from,
			.gravityY = gravity,
			.color = {255, 255, 255, opacity},
			.endColor = {255, 255, 255, 0},
			.additive = false};
}

void removeNamed(Node &parent, std::string_view part)
{
	for (const Ref<Node> &child : NodeList(parent.getChildren()))
		if (child->getName().find(part) != std::string::npos)
			child->removeFromParent();
}

// Goes to and fro on a line of points: a person on a road, a boat on the river.
class Traveller : public View {
public:
	using View::View;
	void travel(std::vector<Point> way, double speed, std::function<void(double seconds, bool right)> onStep)
	{
		way_ = std::move(way);
		speed_ = speed;
		onStep_ = std::move(onStep);
		for (size_t i = 0; i + 1 < way_.size(); i++)
			length_ += (way_[i + 1] - way_[i]).length();
		passed_ = between(0, length_ * 2);
		node.schedule([this](double seconds) { go(seconds); });
		go(0);
	}

private:
	void go(double seconds)
	{
		passed_ = std::fmod(passed_ + seconds * speed_, length_ * 2);
		double left = passed_ < length_ ? passed_ : 2 * length_ - passed_;
		size_t i = 0;
		for (double part; i + 2 < way_.size() && left > (part = (way_[i + 1] - way_[i]).length()); i++)
			left -= part;
		Point along = way_[i + 1] - way_[i];
		node.setPosition(way_[i] + along * (left / std::max(1.0, along.length())));
		onStep_(seconds, (along.x > 0) == (passed_ < length_));
	}
	std::vector<Point> way_;
	double speed_ = 0, length_ = 0, passed_ = 0;
	std::function<void(double, bool)> onStep_;
};

} // namespace

void MainCity::initWaterfallVideo()
{
	removeNamed(*nodeEffect, "waterfall");
	for (auto [name, at] :
		 {std::pair("vfx_mainCity_waterfall01", Point{1565, 656}), {"vfx_mainCity_waterfall02", Point{100, 560}}}) {
		auto fall = make<Node>();
		fall->setPosition(at);
		auto water = make<ParticleSystem>(white(70, {0.75, 0.1}, {88, 12}, {-90, 2}, {15, 2}, {14, 6}, {18, 6}, 255));
		water->setPositionType(ParticleSystem::PositionType::grouped);
		water->setPosition(0, 32);
		fall->addChild(water);
		nodeEffect->addChild(fall, 0, name);
	}
}

void MainCity::initWaterfallShader()
{
	for (Point at : {Point{1565, 622}, Point{100, 526}}) {
		auto mist = make<ParticleSystem>(white(16, {1.8, 0.4}, {14, 5}, {90, 50}, {20, 3}, {24, 6}, {56, 10}, 150));
		mist->setPositionType(ParticleSystem::PositionType::grouped);
		mist->setPosition(at);
		nodeEffect->addChild(mist, 1);
	}
}

// Glints on the rivers.
void MainCity::initWater()
{
	for (Point at : pointsOf(lifeOf("glints"))) {
		auto glint = scenery("city_glint", at);
		glint->setOpacity(0);
		glint->run(forever(sequence({delay(between(0.4, 3)), fadeTo(0.5, 220), fadeTo(0.7, 0)})));
		glint->run(forever(sequence({moveBy(between(4, 6), {-10, -5}), moveBy(0, {10, 5})})));
		nodeEffect->addChild(glint);
	}
}

void MainCity::initCloud()
{
	Ref<Node> sky = child("nodeSky");
	sky->removeAllChildren();
	double width = node.getContentSize().width;
	int number = 0;
	for (Point at : pointsOf(lifeOf("clouds"))) {
		auto cloud = scenery("city_cloud_" + std::to_string(1 + number++ % 4), at);
		cloud->setScale(between(0.8, 1.15));
		cloud->setOpacity(215);
		double speed = between(5, 9), rim = cloud->getContentSize().width;
		cloud->run(sequence({moveTo((width + rim - at.x) / speed, {width + rim, at.y}),
							 forever(sequence({place({-rim, at.y}), moveTo((width + 2 * rim) / speed, {width + rim, at.y})}))}));
		sky->addChild(cloud);
	}
}

void MainCity::initBoats()
{
	removeNamed(*nodeEffect, "nodeSpine");
	int number = 0;
	for (const Value &way : lifeOf("boats").items()) {
		auto boat = scenery("city_boat_" + std::to_string(++number), {});
		nodeEffect->addChild(boat, 2, "nodeSpine_boat" + std::to_string(number));
		Node *sails = boat.get();
		boat->as<Traveller>()->travel(pointsOf(way), 9, [sails](double, bool right) { sails->setScaleX(right ? -1 : 1); });
	}
}

void MainCity::initBirds()
{
	Ref<Node> air = child("layer02");
	if (animator)
		animator->removeFromParent();
	removeNamed(*air, "flying");
	animator = make<Node>(); // sends them off, a flock at a time
	air->addChild(animator);
	auto fly = [this, air = air.get()] {
		double width = node.getContentSize().width, high = between(930, 1060);
		int count = randomWhole(3, 5);
		for (int i = 0; i < count; i++) {
			auto bird = scenery("city_bird", {-60.0 - 26 * std::abs(i - 1), high - 16 * i});
			bird->setScale(between(0.6, 0.8));
			bird->run(forever(sequence({scaleTo(between(0.2, 0.3), 0.7, 0.25), scaleTo(0.22, 0.7, 0.75)})));
			bird->run(sequence({moveBy(between(38, 42), {width + 200, between(-60, 40)}), removeSelf()}));
			air->addChild(bird, 0, "flying" + std::to_string(i + 1));
		}
	};
	animator->run(forever(sequence({delay(between(2, 5)), call(fly), delay(24)})));
}

void MainCity::initSmoke()
{
	for (const Value &chimney : lifeOf("smoke").items()) {
		auto build = childOf<Node>(*nodeBuild, chimney.at(1).toText());
		auto smoke = make<ParticleSystem>(white(12, {3.4, 0.6}, {16, 3}, {74, 9}, {2, 1}, {12, 3}, {42, 8}, 170));
		smoke->setPositionType(ParticleSystem::PositionType::grouped);
		smoke->setPosition(build->getPosition() + Point{chimney.at(2).toReal(), chimney.at(3).toReal()});
		nodeBuild->addChild(smoke, 1); // above all roofs
		build->as<CityBuild>()->smoke = smoke;
	}
}

void MainCity::initMills()
{
	for (const char *name : {"mill1", "mill2"}) {
		Ref<Node> mill = child(name);
		auto wheel = make<Node>(); // seen at an angle
		wheel->setPosition(49, 80);
		wheel->setScale(0.62, 0.72);
		auto sails = scenery("city_sail", {});
		sails->run(forever(rotateBy(14, 360)));
		wheel->addChild(sails);
		mill->addChild(wheel);
	}
}

void MainCity::initFlags()
{
	for (Point at : pointsOf(lifeOf("flags"))) {
		auto flag = scenery("city_pennant", at);
		flag->setAnchorPoint({0, 0.5}); // at its pole
		double beat = between(0.5, 0.7);
		flag->run(forever(
			sequence({eased(scaleTo(beat, 0.78, 1.08), "EaseSineInOut"), eased(scaleTo(beat, 1, 0.94), "EaseSineInOut")})));
		flag->run(forever(
			sequence({eased(rotateTo(beat * 1.3, 5), "EaseSineInOut"), eased(rotateTo(beat * 1.3, -4), "EaseSineInOut")})));
		nodeBuild->addChild(flag, 1);
	}
	auto fountain = make<ParticleSystem>(white(26, {0.8, 0.1}, {34, 8}, {90, 24}, {1, 1}, {6, 2}, {4, 1}, 230, -80));
	fountain->setPositionType(ParticleSystem::PositionType::grouped);
	fountain->setPosition(972, 418);
	nodeBuild->addChild(fountain, -381);
}

void MainCity::initWalkers()
{
	constexpr int perWay = 3, people = 6;
	int number = 0;
	for (const Value &way : lifeOf("walks").items())
		for (int i = 0; i < perWay; i++, number++) {
			int who = number % people * 2;
			auto walker = scenery("city_walker_" + std::to_string(who + 1), {});
			nodeBuild->addChild(walker, 0, "walker");
			Node *figure = walker.get();
			auto step = [figure, who, passed = 0.0](double seconds, bool right) mutable {
				double before = passed;
				passed += seconds * 4;
				if (int(before) != int(passed))
					static_cast<ScenerySprite *>(figure)->setPicture("city_walker_" + std::to_string(who + 1 + int(passed) % 2));
				figure->setScaleX(right ? 1 : -1);
				constexpr int row = 4; // in front of what stands farther away
				if (int depth = -int(figure->getPositionY()) / row * row; depth != figure->getLocalZOrder())
					figure->setLocalZOrder(depth);
			};
			walker->as<Traveller>()->travel(pointsOf(way), between(11, 17), step);
		}
}

} // namespace game
