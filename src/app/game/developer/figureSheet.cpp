#include "app/common/ConfigManager.h"
#include "app/common/read/resourceRead.h"
#include "app/game/developer/FigureScreen.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"

// Heroes and their faces beside one another, to see whether one can tell them apart: ./dev shot testFigureSheet --size 1500x1800
// With {"movement": "skill", "at": 0.7} in the midst of a movement. With {"figure": "hero_lord_fire_3", "movement": "skill"}
// a film of one in ten pictures; without the movement all that it can do, a row each. A play script's "figures" films all.
namespace game::developer {

namespace {

class testFigureSheet : public FigureScreen {
public:
	using FigureScreen::FigureScreen;

	struct Args {
		std::string movement, figure; // figure: "hero_lord_fire_3"
		double at = 0;
		static Args from(const Value &data) { return {data["movement"].toText(), data["figure"].toText(), data["at"].toReal()}; }
	};

	void onInit(const Args &args)
	{
		if (!args.figure.empty())
			return film("action_" + args.figure, args.movement);
		std::vector<std::pair<int, int>> heroes; // by element, their avatars
		for (const Value::Entry &row : gConfig->getServerTable("hero_template").entries())
			heroes.emplace_back(row.value["faction"].toInt(), row.value["avatar"].toInt());
		std::stable_sort(heroes.begin(), heroes.end(), [](auto &a, auto &b) { return a.first < b.first; });
		for (int i = 0; i < int(heroes.size()); i++) {
			int avatar = heroes[size_t(i)].second;
			Point feet = show(resourceRead::getAvatarConfig(avatar)["palaceSpine"].toText(),
							  args.movement.empty() ? "idle" : args.movement, args.at, i, heroColumns, int(heroes.size()));
			auto head = make<Sprite>();
			head->setSpriteFrame(resourceRead::getAvatarHeadL(avatar), false);
			head->setContentSize(60, 60);
			head->setPosition(feet.x - screenSize().width / heroColumns * 0.5 + 32, feet.y + 24);
			node.addChild(head, 101);
		}
	}

private:
	static constexpr int heroColumns = 5, moments = 10;

	void film(const std::string &file, const std::string &movement)
	{
		auto figure = make<Skeleton>("spine/" + file + ".skel");
		std::vector<std::string> movements{movement};
		if (movement.empty())
			movements = figure->getAnimationNames();
		int columns = movement.empty() ? moments : heroColumns, count = int(movements.size()) * moments;
		for (int i = 0; i < count; i++) {
			const std::string &shown = movements[size_t(i / moments)];
			Point feet = show(file, shown, figure->getAnimationLength(shown) * (i % moments) / moments, i, columns, count);
			if (i % moments > 0)
				continue;
			auto name = make<Label>();
			name->setString(shown);
			name->setFontSize(15);
			name->setAnchorPoint({0, 0});
			name->setPosition(4, feet.y);
			node.addChild(name, 101);
		}
	}

	Point show(const std::string &file, const std::string &movement, double at, int which, int columns, int count)
	{
		Size screen = screenSize();
		double wide = screen.width / columns, tall = screen.height / ((count + columns - 1) / columns);
		auto figure = make<Skeleton>("spine/" + file + ".skel");
		figure->setAsyncLoad(false);
		figure->setScale(std::min(wide / 560, tall / 800));
		figure->setPosition((which % columns + 0.5) * wide, screen.height - (which / columns + 0.92) * tall);
		figure->setAnimation(0, movement, false);
		figure->setTimeScale(0);
		figure->advance(at);
		node.addChild(figure, 100);
		return figure->getPosition();
	}
};
const Screen<testFigureSheet> sheet{"testFigureSheet"};

} // namespace

} // namespace game::developer
