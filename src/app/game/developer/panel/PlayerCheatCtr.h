#pragma once

#include "app/game/developer/workshop/BattleTrials.h"
#include "app/game/gameFlow/ctrl/GameCtrl.h"

namespace game {

// Asks the server for what the rules don't allow, by the request "cheat": a command's name and a table of arguments. What
// it does comes to the client as in play, by pushes; refusals have been shown. The commands stand in src/server, beside the
// rules that they pass by; "./dev server help" lists them.
//
// Screens outside this folder ask through app/common/developer.h.
class PlayerCheatCtr : public CtrlBase {
public:
	void reqCmd(const std::string &cmd, const Value &args = {}, std::function<void(const Value &content)> done = {},
				std::function<void(int code)> refused = {});

	// Things, by ResourceTypeEnum; below 0 takes them away.
	void requestOptionResource(int resourceType, int64_t resourceID, int64_t count);
	void requestOptionResources(const Value &list) { reqCmd("addResource", list); } // of {type, id, count}
	void requestClearBag(const Value &items = {}) { reqCmd("clearBag", items); }
	void requestDress(int dressType, int64_t id) { reqCmd("addDress", Value::table({{"dressType", dressType}, {"id", id}})); }
	void requestAddPresent(int64_t cfgID, int count) { reqCmd("addPresent", Value::table({{"cfgID", cfgID}, {"count", count}})); }
	void requestDrop(const Value &args) { reqCmd("testDrop", args); }

	struct HeroWish {
		int heroID = 0;
		std::optional<int> quality = {}, level = {}, skillLevel = {}, breakLv = {}, talentLv = {}; // without one: as he comes
	};
	void reqAddHero(const HeroWish &wish, std::function<void()> done = {});
	void reqAddHeros(const Value &list) { reqCmd("addhero", list); }
	void requestAddCouncilLv(int heroID, int councilLv)
	{
		reqCmd("heroCouncilLv", Value::table({{"heroID", heroID}, {"councilLv", councilLv}}));
	}
	void requestAddLearningExp(const Value &args) { reqCmd("addLearningExp", args); } // {heroID, addExp}
	void requestClearHero() { reqCmd("clearHero"); }

	void requestAddTroop(int troopsID, int level)
	{
		requestAddTroops(Value::list({Value::table({{"troopsID", troopsID}, {"level", level}})}));
	}
	void requestAddTroops(const Value &list) { reqCmd("addTroopsList", list); } // of {troopsID, level}
	void requestClearPrison() { reqCmd("clearPrison"); }
	void reqBornChild(const Value &args) { reqCmd("bornChild", args); }
	void requestAddHaremIntimateExp(const Value &args) { reqCmd("addHaremIntimateExp", args); }
	void requestAddAllHaremLv(const Value &args) { reqCmd("addAllHaremLv", args); }
	void requestVisitAdd(const Value &args) { reqCmd("visitAddResources", args); }
	void requestVisitBuildAddExp(const Value &args) { reqCmd("visitAddBuildingExp", args); }

	void reqUpServerTime(int64_t offsets) { reqCmd("upServerTime", Value::table({{"offsets", offsets}})); } // seconds
	void reqSetRegTime(int64_t regTime) { reqCmd("setRegTime", Value::table({{"regTime", regTime}})); }

	// Stages that are won without a battle, and how far a chapter has come.
	void reqCompleteSection(int sectionID) { section("completeSection", sectionID); }
	void reqSetPveChapterSchedule(int chapterID, int sectionID, int worldType);
	void battlePveChapter(int chapterID, int sectionID);
	void activityPveChapter(int sectionID) { section("activityPveChapter", sectionID); }
	void activityChallengePveChapter(int sectionID) { section("activityChallengePveChapter", sectionID); }
	void reqChallengeCompleteSection(int sectionID) { section("activityChallengePveChapter", sectionID); }
	void reqAdventurePassSection(int sectionID) { section("adventurePassSection", sectionID); }

	void requestCompetition(const Value &args) { reqCmd("upPlayerCompetition", args); }
	void requestCompetSeries(const Value &args) { reqCmd("QAUpCompetSeriesFailOrSucess", args); }
	void requestAppointCompet(const Value &args) { reqCmd("QAAppointCompetOpponet", args); }

	// Battles that nobody watches: BattleTrials.h tells what a request holds. What they have told comes as
	// MESSAGE_TEST_BATTLE_AI_ACTIONLIST {actionList}: a list of texts for each battle.
	void reqBattleAITest(const Value &request) { trials_.order(request); }
	void reqBattleAIActionCheat();
	BattleTrials::Progress battleAITestProgress() const { return trials_.progress(); }
	void updateTimeCallBack(double) override { trials_.update(); }
	void resetData(bool) override { trials_.clear(); }

	// Screens that are built from now on show the ids of what they show, until the client starts anew.
	void setShowCheatLabel();
	static bool showCheatLabel();

	void onMessageRegister() override;

private:
	BattleTrials trials_;
	void section(const char *cmd, int sectionID) { reqCmd(cmd, Value::table({{"sectionID", sectionID}})); }
};

// What a command mostly is given, as people type it: rows of res/tables/client/cheat_args. "" without a row.
namespace PlayerCheatRead {
std::string getArgs(const std::string &cmd);
}

} // namespace game
