#include "app/common/ui/UIMgr.h"
#include "engine/widget/Widget.h"
#include "support/Game.h"

#include <random>

namespace {

using namespace engine;

// Taps whatever can be tapped, drags, goes back and loses the link, without knowing what any of it is for.
//
// CURIOUS=seeds,steps plays longer: CURIOUS=50,400 ./dev test 'CuriousPlayer*'
struct Chance {
	std::mt19937 numbers;
	int below(int count) { return static_cast<int>(numbers() % static_cast<unsigned>(count)); }
	Point place() { return {static_cast<double>(below(640)), static_cast<double>(below(1136))}; }
};

struct CuriousPlayerTest : test::Game {
	void collect(const Node &node, std::vector<Node *> &found)
	{
		for (auto &child : node.getChildren()) {
			if (!child->isVisible())
				continue;
			auto widget = dynamic_cast<Widget *>(child.get());
			if (widget && widget->isTouchEnabled() && widget->isEnabled())
				found.push_back(widget);
			collect(*child, found);
		}
	}
	void step(Chance &chance)
	{
		int what = chance.below(20);
		if (what == 0)
			actor().drag(chance.place(), chance.place());
		else if (what == 1)
			actor().tap(chance.place());
		else if (what == 2)
			game::gUIMgr->navigateBack();
		else if (what == 3 && chance.below(5) == 0)
			server().dropAfter(chance.below(3));
		else {
			std::vector<Node *> widgets;
			collect(director().scene(), widgets);
			if (widgets.empty())
				return;
			Node &widget = *widgets[static_cast<size_t>(chance.below(static_cast<int>(widgets.size())))];
			Size size = widget.getContentSize();
			actor().tap(widget.toWorld({size.width / 2, size.height / 2}));
		}
		wait(chance.below(3) ? 0.3 : 2);
	}
	std::vector<std::string> errors() const
	{
		std::vector<std::string> found;
		for (auto &line : lines())
			if (line.find("uncaught exception") != std::string::npos || line.find(" has no child ") != std::string::npos)
				found.push_back(line);
		return found;
	}
};

} // namespace

TEST_F(CuriousPlayerTest, FindsNothingThatBreaks)
{
	int seeds = 1, steps = 60;
	if (const char *longer = std::getenv("CURIOUS"))
		std::sscanf(longer, "%d,%d", &seeds, &steps);
	for (int seed = 1; seed <= seeds; seed++) {
		SCOPED_TRACE(seed);
		Chance chance{std::mt19937(static_cast<unsigned>(seed))};
		logIn();
		for (int i = 0; i < steps; i++)
			step(chance);
		EXPECT_EQ(errors(), std::vector<std::string>());
		end();
		if (HasFailure())
			break;
		start();
	}
}
