#include "app/common/gameMessageManager.h"
#include "app/play/Samples.h"
#include "engine/text/Label.h"
#include "server/Commands.h"
#include "support/Game.h"

using namespace game;

namespace {

struct EveryScreenTest : test::Game {
	struct Open {
		std::string name;
		UIMgr::ViewPtr view;
		std::string said = {};
	};
	static std::string says(const Node &on)
	{
		std::string all;
		for (const auto &child : on.getChildren())
			if (child->isVisible()) {
				if (auto label = dynamic_cast<const engine::Label *>(child.get()))
					all += child->getName() + " " + label->getString() + "\n";
				all += says(*child);
			}
		return all;
	}

	// A login tells one thing after the other. Who hears in the middle of it that something has changed, as stamina that has come
	// back meanwhile, and fills himself from what is there by then, has to do so again in onRestore().
	void comeBackAfterMinutes(std::vector<Open> &screens)
	{
		client->sleep(301);
		wait(1);
		server().dropAfter(0);
		wait(4);
		for (Open &one : screens)
			one.said = one.view ? says(one.view->node) : "";
		send("MESSAGE_RESOURCE_CHANGE_SYNC");
		for (const Open &one : screens)
			EXPECT_EQ(one.said, one.view ? says(one.view->node) : one.said) << one.name << " doesn't know all after a lost link";
	}
};

} // namespace

// A screen that a feature adds is tried here from its first day, with its samples in res/samples/screens.
TEST_F(EveryScreenTest, OpensWithAllItsPartsAndStaysRightOverALostLink)
{
	constexpr size_t atOnce = 30; // a login takes as long as opening a few of them
	logIn();
	size_t heard = lines().size();
	std::vector<Open> open;
	auto samples = Sample::all();
	for (auto &sample : samples) {
		if (sample.screen.starts_with("Probe")) // of the tests themselves
			continue;
		for (const Value &line : sample.arguments["server"].items()) // what it needs of the world
			server::obey(server(), line.toText());
		if (sample.arguments["server"])
			wait(0.5);
		open.push_back({sample.name, sample.open()});
		EXPECT_TRUE(open.back().view) << sample.name;
		wait(0.3);
		for (; heard < lines().size(); heard++)
			EXPECT_EQ(lines()[heard].find("has no child"), std::string::npos) << sample.name << ": " << lines()[heard];
		if (open.size() < atOnce && &sample != &samples.back())
			continue;
		comeBackAfterMinutes(open);
		for (; !open.empty(); open.pop_back())
			if (open.back().view)
				gUIMgr->close(open.back().view, true);
		wait(0.1);
	}
}
