#include "app/common/ConfigManager.h"
#include "app/common/read/resourceRead.h"
#include "app/game/developer/FigureScreen.h"
#include "engine/draw/Sprite.h"

// Heroes and their faces beside one another, to see whether one can tell them apart: ./dev shot testFigureSheet --size 1500x1800
// With {"movement": "skill", "at": 0.7} in the midst of a movement; with {"hero": "lord_fire_3", "movement": "skill"} a
// film of one in ten pictures.
namespace game::developer {

namespace {

class testFigureSheet : public FigureScreen {
public:
	using FigureScreen::FigureScreen;

	struct Args {
		std::string movement, hero; // hero: "lord_fire_3"
		double at = 0;
		static Args from(const Value &data)
		{
			return {data["movement"].toText("idle"), data["hero"].toText(), data["at"].toReal()};
		}
	};

	void onInit(const Args &args)
	{
		if (!args.hero.empty()) {
			std::string file = "action_hero_" + args.hero;
			double length = make<Skeleton>("spine/" + file + ".skel")->getAnimationLength(args.movement);
			constexpr int pictures = 10;
			for (int i = 0; i < pictures; i++)
				show(file, args.movement, length * i / pictures, i, pictures);
			return;
		}
		std::vector<std::pair<int, int>> heroes; // by element, their avatars
		for (const Value::Entry &row : gConfig->getServerTable("hero_template").entries())
			heroes.emplace_back(row.value["faction"].toInt(), row.value["avatar"].toInt());
		std::stable_sort(heroes.begin(), heroes.end(), [](auto &a, auto &b) { return a.first < b.first; });
		for (int i = 0; i < int(heroes.size()); i++) {
			int avatar = heroes[size_t(i)].second;
			Point feet = show(resourceRead::getAvatarConfig(avatar)["palaceSpine"].toText(), args.movement, args.at, i,
							  int(heroes.size()));
			auto head = make<Sprite>();
			head->setSpriteFrame(resourceRead::getAvatarHeadL(avatar), false);
			head->setContentSize(60, 60);
			head->setPosition(feet.x - screenSize().width / columns * 0.5 + 32, feet.y + 24);
			node.addChild(head, 101);
		}
	}

private:
	static constexpr int columns = 5;

	Point show(const std::string &file, const std::string &movement, double at, int which, int count)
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
