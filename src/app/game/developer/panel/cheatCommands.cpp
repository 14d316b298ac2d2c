#include "app/game/developer/panel/cheatCommands.h"

#include "app/common/ConfigManager.h"
#include "app/game/developer/panel/PlayerCheatCtr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"

namespace game::developer {

const std::vector<QuickCommand> &quickCommands()
{
	static const std::vector<QuickCommand> all = {{"批量操作资源", "addResource"},
												  {"清空背包", "clearBag"},
												  {"操作装扮", "addDress"},
												  {"操作关卡", "completeSection"},
												  {"通过篇章关卡s1", "setPveChapterSchedule1"},
												  {"通过篇章关卡s2", "setPveChapterSchedule2"},
												  {"挑战篇章关卡", "battlePveChapter"},
												  {"活动副本关卡", "activityPveChapter"},
												  {"挑战副本关卡", "activityChallengePveChapter"},
												  {"批量加英雄", "addhero"},
												  {"加子嗣", "bornChild"},
												  {"子嗣升级", "trainWithoutVitality"},
												  {"修改服务器时间", "upServerTime"},
												  {"一键完成任务", "finishAllCycleQuest"},
												  {"批量完成任务", "finishCycleQuestList"},
												  {"完成全部成就", "finishAllAchievement"},
												  {"完成单个成就", "finishAchievement"},
												  {"显示当前时间", ""},
												  {"奖杯数变动", "upPlayerCompetition"},
												  {"竞技场自身状态修改", "QAUpCompetSeriesFailOrSucess"},
												  {"竞技场指定挑战目标", "QAAppointCompetOpponet"},
												  {"新手训练活动", "finishNewbieTask"},
												  {"所有新手训练活动", "finishAllNewbieTask"},
												  {"掉落工具", "testDrop"},
												  {"寻访资源", "visitAddResources"},
												  {"寻访建筑经验", "visitAddBuildingExp"},
												  {"英雄学识", "addLearningExp"},
												  {"英雄官职等级", "heroCouncilLv"},
												  {"增加伴侣经验值", "addHaremIntimateExp"},
												  {"增加所有伴侣等级", "addAllHaremLv"},
												  {"批量增加部队", "addTroopsList"},
												  {"完成章节任务", "finishChapterMission"},
												  {"完成当前章节", "finishCurrentChapter"},
												  {"跳到指定章节", "skipChapter"},
												  {"完全全部章节", "finishAllChapterMission"},
												  {"悬赏宝箱进度", "addBountyChestProgress"},
												  {"悬赏宝箱元素进度", "addBountyChestElementNum"},
												  {"活动开启", "gmOpenActivity"},
												  {"活动关闭", "gmCloseActivity"},
												  {"增加订阅时间", "addSubscribeTime"},
												  {"盛世之路一键完成", "finishAllPathProsper"},
												  {"招募卡池开启", "openRecruitPool"},
												  {"增加联盟对决伤害", "cheatDuel"},
												  {"PVP联赛分数", "addTournamentScore"},
												  {"PVP联赛防守等级", "setTournamentDefLv"},
												  {"神话泰坦伤害", "setMythBossDamage"},
												  {"转换为老号", "resetCreateTime"},
												  {"联盟礼物", "addPresent"}};
	return all;
}

void sendCommand(const std::string &cmd, Value args)
{
	if (!hasCtrl<PlayerCheatCtr>())
		return;
	auto &cheats = ctrl<PlayerCheatCtr>();
	if (cmd == "setPveChapterSchedule1" || cmd == "setPveChapterSchedule2") {
		cheats.reqSetPveChapterSchedule(args["chapterID"].toInt(), args["sectionID"].toInt(), cmd.back() - '0');
	} else if (cmd == "addLearningExp" && args["heroID"].toInt() <= 0) { // every hero
		for (auto [heroID, hero] : gConfig->getServerTable("hero_template").entries())
			cheats.requestAddLearningExp(Value::table({{"heroID", heroID}, {"addExp", args["addExp"]}}));
	} else if (cmd == "gmOpenActivity") {
		constexpr int soon = 10; // seconds
		args = args.clone();
		if (!args["beginTimestamp"].toWhole())
			args.set("beginTimestamp", ctrl<TimeCtrl>().getServerTime() + soon);
		cheats.reqCmd(cmd, args);
	} else {
		cheats.reqCmd(cmd, args);
	}
}

} // namespace game::developer
