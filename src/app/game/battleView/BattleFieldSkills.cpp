#include "app/game/battleView/BattleFieldSkills.h"

#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/resourceRead.h"
#include "app/common/read/skillRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/touchPanel.h"
#include "app/game/battleView/BattleLimits.h"
#include "app/game/battleView/BattleView.h"
#include "app/game/gameFlow/ctrl/ctrlModule/competition/competitionGroupCtrl.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Layouts.h"
#include "engine/node/Actions.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "server/BattleEnum.h"

namespace game {

namespace {

enum Template { BesideLimits = 1, Panel, Feature };

int templateOf(const Value &show)
{
	return std::max(int(BesideLimits), show["showTemplateType"].toInt());
}

// Tells what a skill of the battlefield does.
class BattleFieldSkillFeatureIntroView : public touchPanel {
public:
	struct Args {
		int skillFieldID = 0;
		static Args from(const Value &data) { return {data["skillFieldID"].toInt()}; }
	};
	explicit BattleFieldSkillFeatureIntroView(Node &layout) : touchPanel(layout)
	{
		setIsHidePrePanel(false);
		setBlurBGEnable(false);
	}
	void onInit(const Args &args)
	{
		Value cfg = skillRead::getSkillFieldCfg(args.skillFieldID), show = skillRead::getCfg_FieldSkillShow(args.skillFieldID, 1);
		child<Sprite>("iconFeature")->setSpriteFrame(resourceRead::getIcon(cfg["showIcon"].toWhole()), false);
		setLocalString(child<Label>("labName"), i18nt(cfg["name"]));
		setLocalString(child<Label>("labDesc"), i18nt(cfg["showText"]));
		setLocalString(child<Label>("labCommonDesc"), i18nt(show["showTemplateParam"].at(3)));
	}
};
const Screen<BattleFieldSkillFeatureIntroView> battleFieldSkillFeatureIntroViewScreen{"BattleFieldSkillFeatureIntroView"};

} // namespace

// --- the bar

BattleFieldSkillFeatureNode::BattleFieldSkillFeatureNode(Node &own) : View(own)
{
	nodeTextName->setVisible(false);
	child<Button>("btnIntro")->setClickCallback([this] {
		if (fieldID_)
			gUIMgr->showBox("BattleFieldSkillFeatureIntroView", Value::table({{"skillFieldID", fieldID_}}));
	});
}

void BattleFieldSkillFeatureNode::updateInfo(int fieldID, int loopRound, int leftRound)
{
	bool isFirst = !std::exchange(fieldID_, fieldID);
	int parts = std::max(1, loopRound - 1);
	double percent = 100.0 * (loopRound - leftRound) / parts;
	Value cfg = skillRead::getSkillFieldCfg(fieldID);
	child<Sprite>("iconFeature")->setSpriteFrame(resourceRead::getIcon(cfg["showIcon"].toWhole()), false);
	for (const char *label : {"labName", "textName"})
		setLocalString(child<Label>(label), i18nt(cfg["name"]));
	showSplitLines(parts - 1);
	progressBar->stopAllActions();
	if (isFirst)
		progressBar->setPercent(percent);
	else
		progressBar->run(change(percent == 0 ? 0.3 : 0.4, [percent](Node &on) -> Progress {
			auto &bar = static_cast<ProgressBar &>(on);
			return [&bar, from = bar.getPercent(), percent](double part) { bar.setPercent(lerp(from, percent, part)); };
		}));
	showFull(percent >= 100);
}

// Between the rounds.
void BattleFieldSkillFeatureNode::showSplitLines(int count)
{
	auto lines = child("splitLines");
	lines->removeAllChildren();
	Size bar = lines->getContentSize();
	for (int i = 1; i <= count; i++) {
		auto line = make<Sprite>("bg_split_1");
		line->setContentSize(3, bar.height);
		line->setPosition(bar.width * i / (count + 1), bar.height / 2);
		lines->addChild(line);
	}
}

void BattleFieldSkillFeatureNode::showFull(bool isFull)
{
	auto glow = child("fullGlow");
	glow->stopAllActions();
	if (isFull) {
		glow->setVisible(true);
		glow->setOpacity(0);
		glow->run(sequence({delay(0.34), fadeIn(0.17)}));
		glow->run(forever(sequence({scaleTo(0.5, 1.15), scaleTo(0.5, 1)})));
	} else {
		glow->run(sequence({delay(0.4), fadeOut(0.1), hide()})); // with the bar
	}
}

void BattleFieldSkillFeatureNode::showTrigger()
{
	nodeTextName->stopAllActions();
	nodeTextName->setCascadeOpacityEnabledEx(true);
	nodeTextName->setVisible(true);
	nodeTextName->setOpacity(0);
	nodeTextName->setScale(0);
	nodeTextName->setPosition(bannerAt_ + Point{0, 100});
	nodeTextName->run(together({sequence({fadeIn(0.17), delay(1.5), fadeOut(0.5), hide()}),
								sequence({scaleTo(0.17, 1.05), scaleTo(0.14, 1)}), moveTo(0.17, bannerAt_)}));
}

// --- all of them

BattleFieldSkills::BattleFieldSkills(BattleView &view) : view_(view)
{
	view.child("fieldSkills")->setVisible(false);
	view.child("nodeBuffInfoViolent")->setVisible(false);
}

void BattleFieldSkills::init(int battleType)
{
	Value own = battleType == BattleTypeEnum::GROUP_PK ? ctrl<competitionGroupCtrl>().getSkillFieldCfg() : Value();
	if (!own)
		return;
	view_.child("fieldSkills")->setVisible(true);
	view_.child<Sprite>("iconFieldSkill")->setSpriteFrame(resourceRead::getIcon(own["showIcon"].toWhole()), false);
	view_.child<Button>("nodeFieldSkill")->setClickCallback([] { gUIMgr->showBox("CompetitionFieldSkillView"); });
}

void BattleFieldSkills::onListSync(const Value &skillIDList)
{
	for (const Value &id : skillIDList.items()) {
		Value show = skillRead::getCfg_FieldSkillShow(id.toInt(), 1);
		if (show && templateOf(show) == BesideLimits)
			showBesideLimits(id.toInt());
	}
}

void BattleFieldSkills::onRoundSync(const Value &actParam)
{
	int fieldID = actParam["skillFieldID"].toInt();
	Value show = skillRead::getCfg_FieldSkillShow(fieldID, 1);
	if (!show)
		return;
	if (templateOf(show) == BesideLimits)
		showBesideLimits(fieldID, ": " + actParam["leftRound"].toText());
	if (templateOf(show) != Feature)
		return;
	makeFeature(show["showTemplateParam"]);
	feature_->updateInfo(fieldID, actParam["loopRound"].toInt(), actParam["leftRound"].toInt());
}

void BattleFieldSkills::onTriggered(const Value &actParam)
{
	Value show = skillRead::getCfg_FieldSkillShow(actParam["skillFieldID"].toInt(), actParam["triggerTimes"].toInt());
	if (show && templateOf(show) == Panel)
		showPanel(show["showTemplateParam"]);
	if (show && templateOf(show) == Feature) {
		makeFeature(show["showTemplateParam"]);
		feature_->showTrigger();
	}
}

void BattleFieldSkills::showBesideLimits(int fieldID, const std::string &after) const
{
	Value cfg = skillRead::getSkillFieldCfg(fieldID);
	if (cfg["showText"])
		view_.limits->showFieldBuff(cfg["showIcon"].toWhole(), cfg["showText"].toWhole(), i18n(cfg["name"]) + after);
}

// [title, text of the round, text of the harm, percent]
void BattleFieldSkills::showPanel(const Value &param)
{
	int percent = param.at(4).toInt();
	view_.child("nodeBuffInfoViolent")->setVisible(true);
	setLocalString(view_.child<Label>("labViolent"), i18nt(param.at(1)));
	setLocalString(view_.child<Label>("labRound"), i18nt(param.at(2), {{"round", view_.roundNumber}}));
	setLocalString(view_.child<Label>("labDamage"),
				   i18nt(param.at(3), {{"percent", (percent > 0 ? "+" : "") + percentText(100.0 * percent)}}));
}

// [its layout, {x, y}, what all skills of the kind do]
void BattleFieldSkills::makeFeature(const Value &param)
{
	if (feature_)
		return;
	Ref<Node> widget = loadLayout(param.at(1).toText());
	if (!widget)
		widget = make<Node>();
	view_.child("centerTop")->addChild(widget);
	widget->setPosition(param.at(2)["x"].toReal(), param.at(2)["y"].toReal());
	feature_ = widget->as<BattleFieldSkillFeatureNode>();
}

} // namespace game
