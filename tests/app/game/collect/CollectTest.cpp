#include "app/common/helpers/numberTexts.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/CollectCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerResourceCtr.h"
#include "server/ResourceEnum.h"
#include "server/attributes.h"
#include "support/Game.h"

using namespace game;

namespace {

struct CollectTest : test::Game {
	static constexpr int types[] = {1, 2, 3};
	static constexpr int64_t resources[] = {ResourceIDEnum::GOLD, ResourceIDEnum::FOOD, ResourceIDEnum::FEAT};

	void SetUp() override
	{
		logIn();
		gUIMgr->show("CollectView");
		wait(1);
	}
	server::Player &player() { return *server().player("player"); }
	static std::string banner(int type, const char *node) { return "imgPaper0" + std::to_string(type) + "/" + node; }

	// What is shown, what the client knows and what the server has.
	void expectAgreement()
	{
		auto kept = player().state("collectSync")["collects"];
		for (int type : types) {
			int64_t server = kept.at(type)["times"].toWhole(), gold = player().resources().at(resources[type - 1]);
			EXPECT_EQ(ctrl<CollectCtrl>().getHasTimes(type), server) << type;
			EXPECT_NE(text(banner(type, "labTimes")).find(">" + std::to_string(server) + "</font>/" + kept.at(type)["maxTimes"].toText()), std::string::npos) << type;
			EXPECT_EQ(ctrl<PlayerResourceCtr>().getResource(resources[type - 1]), gold) << type;
			const char *shown[] = {"resGOLD", "resFOOD", "resFEAT"};
			EXPECT_EQ(text(shown[type - 1]), ZadaDConvertNumberWithIndentation(double(gold))) << type;
		}
		EXPECT_TRUE(ctrl<CollectCtrl>().isSettled());
	}
};

} // namespace

TEST_F(CollectTest, TappingAsFastAsOneCanWhileAnswersAreLateRefusedAndLost)
{
	Value kept = player().state("collectSync");
	constexpr int64_t many = 500;
	for (int type : types) {
		Value one = kept["collects"].at(type);
		one.set("times", many);
	}
	server().push("collectSync", kept.clone());
	wait(0.2);
	int64_t before = player().resources().at(ResourceIDEnum::GOLD);
	server().add({.request = "collectContinual", .late = 2});
	server().add({.request = "collectContinual", .error = "NOT_ENOUGH"});
	server().add({.request = "collectContinual", .isLost = true});
	server().add({.request = "collectContinual", .late = 1, .error = "NOT_ENOUGH"});
	int taps = 0;
	for (double seconds = 0; seconds < 10; seconds += 0.05, taps++) {
		tap(banner(types[taps % 3], "btnPaper"));
		if (taps % 23 == 22) { // a breath, in which what was tapped is sent
			wait(0.35);
			seconds += 0.35;
		}
	}
	wait(15);
	expectAgreement();
	EXPECT_GT(player().resources().at(ResourceIDEnum::GOLD), before);
	EXPECT_LT(ctrl<CollectCtrl>().getHasTimes(1), many);
}
