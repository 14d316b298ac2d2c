/*
 * Breaks the yield of each kind of income into the parts that make it up. On opening, onInit finds
 * the furthest stage passed, shows it, and decides whether further battles can still raise the
 * yield. It then calls fill once per kind with the stage's name. Since the total comes as one
 * finished number, fill takes the percentage shares out again to find what the kingdom itself
 * contributes.
 */
#include "app/common/ConfigManager.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/helpers/richText.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/mainChapterRead.h"
#include "app/common/read/mainSectionRead.h"
#include "app/common/ui/touchPanel.h"
#include "app/constdef/CollectConfig.h"
#include "app/constdef/JumpDef.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/ChapterBattleCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/AttributeCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/CollectCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "engine/draw/Sprite.h"
#include "engine/widget/Button.h"

namespace game {

// Where the yield of one collection comes from: the kingdom, the furthest stage of the campaign, and the heroes who look after
// it. What the first two bring, and the heroes' share of that, make up the whole.
class CollectDetailView : public touchPanel {
public:
	struct Args {
		static Args from(const Value &) { return {}; }
	};
	explicit CollectDetailView(Node &layout) : touchPanel(layout)
	{
		child<Button>("btnGo")->setClickCallback([] { ctrl<SystemJumpCtrl>().JumpTo(JumpDef::JumpID::BATTLE); });
		child<Button>("btnGo")->setLocalTitleText(i18nt(200069));
		setLocalString(child<Label>("txtTitle"), i18nt(200073));
		setLocalString(child<Label>("txtTips"), i18nt(200068));
		setLocalString(child<Label>("txtQuit"), i18nt(440008));
	}
	void onInit(const Args &)
	{
		int section = ctrl<ChapterBattleCtrl>().getFirstPassSection();
		Value row = mainSectionRead::getCfg(section);
		// Without a row for the section the chapter is 0, which makes fill receive an empty stage
		// and leave its stage line blank.
		int chapter = row ? mainChapterRead::getCfg(row["chapterID"].toInt())["num"].toInt() : 0,
			number = row["sectionNum"].toInt();
		std::string stage = std::to_string(chapter) + "-" + std::to_string(number);
		child("txtStage")->setVisible(bool(row));
		Value name = i18nt(mainChapterRead::getChapterName(row["chapterID"].toInt())); // each world has a first chapter
		setLocalString(child<Label>("txtStage"), i18nt(200074, {{"Num", stage}, {"chapter", name}}));
		bool canGrow = false; // by further victories
		// One later section with a taxGetAdd is enough. When none is left, the hint and the button
		// to the battle both disappear.
		for (auto [id, other] : gConfig->getServerTable("main_section").entries())
			canGrow |= id.toInt() > section && other["taxGetAdd"];
		child("txtTips")->setVisible(canGrow);
		child("btnGo")->setVisible(canGrow);
		for (int kind : CollectConfig::UiType)
			fill(*child("bgDetailItem" + std::to_string(kind)), kind, chapter && number ? stage : "");
	}

private:
	static void fill(const Node &row, int kind, const std::string &stage)
	{
		constexpr int bonusLines[] = {200070, 200071, 200072};
		auto &collect = ctrl<CollectCtrl>();
		// The icons are numbered three ahead of the kinds: kind 1 uses icon_collection_04.png.
		childOf<Sprite>(row, "iconType")->setSpriteFrame("icon_collection_0" + std::to_string(kind + 3) + ".png", false);
		auto total = double(collect.getItemBaseAddByType(kind).totalNum);
		setLocalString(childOf<Label>(row, "txtState"), i18nt(260025, {{"num", ZadaDConvertNumberWithIndentation(total)}}));
		auto show = [&](const char *label, const Value &text) {
			// The label is switched to rich text before its string is set, because the texts
			// passed here are mostly rich ones.
			ZadaDChangeTextToHtml(childOf<Label>(row, label));
			setLocalString(childOf<Label>(row, label), text);
		};
		show("txtChapter", stage.empty()
							   ? Value("")
							   : i18nt_rich_html(200067, Value::table({{"Num", stage}, {"Add", collect.getStageAdd(kind)}})));
		constexpr int64_t whole = 10000;
		// Shares are in ten-thousandths, as whole is 10000. The heroes' share is rounded up to
		// full percents for display: 1250 gives (1250 + 99) / 100 = 13. The exact 1250 still goes
		// into share, so the calculation below does not suffer from the rounding.
		int64_t heroes = collect.queryDispatchAttr(kind), percent = (heroes + 99) / 100,
				bonus = ctrl<AttributeCtrl>().getValue(CollectConfig::CollectAttributeType(kind)), // of the stars and others
			share = heroes + bonus;
		// A bonus of 0 blanks the line instead of showing a zero.
		show("txtBonus",
			 bonus ? i18nt_rich_html("collect_bonus", Value::table({{"Add", percentText(double(bonus))}})) : Value(""));
		// Undoes the percentages, rounding up to the smallest base that reaches the total again.
		// With a total of 1150 and a share of 1500 this is 11511499 / 11500 = 1000. Despite the
		// name, the result leaves out the attribute bonus as well as the heroes.
		int64_t withoutHeroes = (int64_t(total) * whole + whole + share - 1) / (whole + share);
		// What the stage adds is part of that base and has its own line, so it is taken off: a
		// base of 1000 with 200 from the stage leaves 800.
		show("txtKingdom",
			 i18nt_rich_html("collect_kingdom", Value::table({{"Add", withoutHeroes - collect.getStageAdd(kind)}})));
		// Multiplying by 100 turns the full percents back into ten-thousandths, the unit that
		// percentText also gets for the bonus.
		show("txtAdd", i18nt_rich_html(bonusLines[kind - 1], Value::table({{"Add", percentText(double(100 * percent))}})));
	}
};

const Screen<CollectDetailView> collectDetailViewScreen{"CollectDetailView"};

} // namespace game
