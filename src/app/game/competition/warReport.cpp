#include "app/game/competition/warReport.h"

#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/ui/labelDecorations.h"
#include "app/constdef/CompetitionDef.h"
#include "app/game/commonView/teams/teamWidgets.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "engine/draw/Sprite.h"

namespace game {

const Screen<CompetionBattleReport> competionBattleReportScreen{"CompetionBattleReport"};

void CompetionBattleReport::onInit(const Args &args)
{
	const Value &report = args.report;
	bool isAttack = report["isAttack"].toBool(), isWin = report["isWin"].toBool();
	auto &player = ctrl<PlayerBaseCtr>();
	Value self = Value::table({{"nickname", player.getPlayerName()}, {"playerLev", player.getLevel()}});
	for (const Value &side : report["detail"].items()) {
		bool isOwn = player.isOwn(side["uid"].toWhole());
		showSide(isOwn == isAttack ? "nodePlayerLeft" : "nodePlayerRight", side, isOwn ? self : report["opponentInfo"]);
	}
	for (const char *column : {"nodePlayerLeft", "nodePlayerRight"}) {
		bool isOwn = (column == std::string_view("nodePlayerLeft")) == isAttack;
		childOf<Sprite>(*child(column), "imgResults")
			->setSpriteFrame(isOwn == isWin ? "icon_fight_won" : "icon_fight_lost", false);
	}
}

void CompetionBattleReport::showSide(const char *column, const Value &side, const Value &lord)
{
	Ref<Node> on = child(column);
	childOf<Label>(*on, "labPlayerName")->as<LabelOmission>();
	childOf<Label>(*on, "labPlayerName")->setString(lord["nickname"].toText());
	childOf<Label>(*on, "numPower")->setString(ZadaDConvertNumberWithIndentation(side["totalPower"].toReal()));
	setLocalString(childOf<Label>(*on, "numLevel"), i18nt(332003, {{"lv", lord["playerLev"].toInt()}}));
	bool isLeft = column == std::string_view("nodePlayerLeft");
	showLordFigure(*childOf<Node>(*on, "imgHero"), lord["suitID"] ? lord : Value(), isLeft);
	TeamData team = competitionCtrl::parseTeamData(CompetitionDef::TeamType::TeamOpponent, side);
	childOf<Node>(*on, "bgTeamInfo")->as<CompetitionTeamInfoView>()->refresh(team, true);
}

} // namespace game
