#pragma once

#include "app/common/util/serialize.h"
#include "app/game/TinyGame/TinySaveDogStage.h"
#include "engine/base/Random.h"
#include "engine/files/FileUtils.h"
#include "engine/node/Director.h"

namespace test {

// Plays a stage of the line game without its screen: draws a line along a way, lets the wasps come, and tells how long the
// characters stay unhurt.
class StagePlayer {
public:
	explicit StagePlayer(int mapID) : map_(read("tinySaveDogMaps/tinySaveDog_" + std::to_string(mapID))) {}

	struct Result {
		double seconds = 0; // until somebody was hurt
		double length = 0;  // of the line
		size_t points = 0;
		std::string by; // what hurt him
	};
	Result play(const std::vector<engine::Point> &way, uint32_t seed, double longest = 10.5)
	{
		using namespace engine;
		seedRandom(seed);
		PhysicsLoan physics;
		physics->setGravity({});
		Ref<Node> root = make<Node>();
		root->setPosition(320, 568);
		director_.scene().addChild(root);
		auto &stage = *root->as<game::TinySaveDogStage>();
		stage.initStage(map_, configs_);
		Result result;
		bool isHurt = false;
		stage.onDanger = [&](const Ref<Node> &, PhysicsBody &danger, const PhysicsContact &) {
			if (!isHurt)
				result.by = danger.tag == 2 ? "wasp" : danger.tag == 3 ? "water" : "nest";
			isHurt = true;
		};
		bool isWhole = stage.beginLine(root->toWorld(way[0]));
		for (size_t piece = 1; piece < way.size() && isWhole; piece++) {
			Point from = way[piece - 1], step = way[piece] - from;
			int steps = std::max(1, int(step.length() / 14));
			for (int i = 1; i <= steps && isWhole; i++)
				isWhole = stage.extendLine(root->toWorld(from + step * (double(i) / steps)));
		}
		result.length = stage.lineLength();
		result.points = stage.touchPoints().size();
		if (isWhole) {
			stage.commitLine();
			stage.startGameplay();
		} else {
			result.by = "something stands in the line's way";
			isHurt = true;
		}
		double frame = seed % 2 ? 1.0 / 60 : 1.0 / 30; // as quick and slow devices have them
		for (; !isHurt && result.seconds < longest; result.seconds += frame)
			director_.frame(frame);
		root->removeFromParent();
		director_.frame(0);
		return result;
	}

private:
	static engine::Value read(const std::string &name)
	{
		return game::util::readTableText(engine::files().read("stages/" + name + ".txt"));
	}
	engine::Director director_;
	engine::Value map_, configs_ = read("tinySaveDogPhysicsConfigs");
};

} // namespace test
