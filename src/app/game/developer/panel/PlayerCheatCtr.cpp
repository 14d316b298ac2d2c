#include "app/game/developer/panel/PlayerCheatCtr.h"

#include "app/common/ConfigManager.h"
#include "app/common/developer.h"
#include "app/common/gameMessageManager.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/GlobalVal.h"
#include "app/game/developer/panel/entrance.h"
#include "app/game/developer/workshop/BattleTestData.h"
#include "app/game/gameFlow/sdk/NotifyMgr.h"
#include "engine/files/Json.h"

namespace game {

const Controller<PlayerCheatCtr> playerCheatCtrEntry{"PlayerCheatCtr", Stage::EARLY, true};

namespace {

constexpr const char *labels = "showCheatLabel";

void cheat(const std::string &cmd, const Value &args)
{
	if (hasCtrl<PlayerCheatCtr>())
		ctrl<PlayerCheatCtr>().reqCmd(cmd, args);
}
const developer::Tools tools{cheat, developer::enter, developer::BattleTestData::prepare};

} // namespace

void PlayerCheatCtr::reqCmd(const std::string &cmd, const Value &args, std::function<void(const Value &content)> done,
							std::function<void(int code)> refused)
{
	std::string text = Json::encode(args ? args : Value::table());
	request("cheat", Value::table({{"cmd", cmd}, {"args", text}}), std::move(done), std::move(refused));
}

void PlayerCheatCtr::requestOptionResource(int resourceType, int64_t resourceID, int64_t count)
{
	requestOptionResources(Value::list({Value::table({{"type", resourceType}, {"id", resourceID}, {"count", count}})}));
}

void PlayerCheatCtr::reqAddHero(const HeroWish &wish, std::function<void()> done)
{
	Value hero = Value::table({{"heroID", wish.heroID}});
	for (auto [name, level] : {std::pair("quality", wish.quality),
							   {"level", wish.level},
							   {"skillLevel", wish.skillLevel},
							   {"breakLv", wish.breakLv},
							   {"talentLv", wish.talentLv}})
		if (level)
			hero.set(name, *level);
	reqCmd("addhero", Value::list({hero}), [done = std::move(done)](const Value &) {
		if (done)
			done();
	});
}

void PlayerCheatCtr::reqSetPveChapterSchedule(int chapterID, int sectionID, int worldType)
{
	reqCmd("setPveChapterSchedule", Value::table({{"chapterID", chapterID}, {"sectionID", sectionID}, {"worldType", worldType}}));
}

void PlayerCheatCtr::battlePveChapter(int chapterID, int sectionID)
{
	reqCmd("battlePveChapter", Value::table({{"chapterID", chapterID}, {"sectionID", sectionID}}));
}

void PlayerCheatCtr::onMessageRegister()
{
	push("remoteNotice", [](const Value &content) {
		ZadaDShowMsgTip(content["text"]);
		if (hasCtrl<NotifyMgr>())
			ZadaDAddNotice(1, "pushTest", content["text"].toText());
	});
	listen("MESSAGE_BATTLE_WAIT_INPUT", [](const Value &) { developer::BattleTestData::turnBegins(); });
}

void PlayerCheatCtr::reqBattleAIActionCheat()
{
	send("MESSAGE_TEST_BATTLE_AI_ACTIONLIST", {{"actionList", trials_.actionLists()}});
}

void PlayerCheatCtr::setShowCheatLabel()
{
	gGlobalVal->gCheatFlag.set(labels, true);
}
bool PlayerCheatCtr::showCheatLabel()
{
	return gGlobalVal->gCheatFlag[labels].toBool();
}

std::string PlayerCheatRead::getArgs(const std::string &cmd)
{
	return gConfig->getClientTable("cheat_args")[cmd].toText();
}

} // namespace game
