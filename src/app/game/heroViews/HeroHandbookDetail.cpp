#include "app/game/heroViews/HeroHandbookDetail.h"

#include "app/common/ConfigManager.h"
#include "app/common/button/HintButton.h"
#include "app/common/helpers/animations.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/ResourceHelper.h"
#include "app/common/read/characterPlotRead.h"
#include "app/common/read/gemRead.h"
#include "app/common/read/heroGrowthRead.h"
#include "app/common/read/heroRead.h"
#include "app/common/read/skillRead.h"
#include "app/common/ui/TapGuard.h"
#include "app/common/ui/UIMgr.h"
#include "app/constdef/FunctionDef.h"
#include "app/constdef/HintDef.h"
#include "app/constdef/heroDef.h"
#include "app/constdef/introduceDef.h"
#include "app/game/commonView/boxes/DescriptionView.h"
#include "app/game/commonView/controls/commonScore.h"
#include "app/game/commonView/controls/priceButton.h"
#include "app/game/commonView/figures/gameUnitViews.h"
#include "app/game/commonView/items/heroQualityItem.h"
#include "app/game/commonView/items/purchase.h"
#include "app/game/commonView/reward/gameUtil.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/heroCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/heroQualityUpCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/FunctionUnlockCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/HintCtrl.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "battle/BattleUnitUtils.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Container.h"
#include "engine/layout/Layouts.h"
#include "engine/node/Director.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"

#include <algorithm>

namespace game {

const Screen<HeroHandbookDetail> heroHandbookDetailScreen{"HeroHandbookDetail"};

constexpr int manyLevels = 10;
constexpr double unread = 1.5; // seconds: by then nobody has seen another price and agreed to it

// What he grows in beside his levels: its button, with a row for the price, and by how much a step makes him stronger.
static const struct Way {
	int kind;
	const char *button, *price, *text;
	int hint = 0, share = 0;
} ways[] = {
	{HeroGrowthEnum::QUALITY, "btnQuality", "rowNeedQuality", "hero_raise_quality", gHintType::HERO_QUALITY_UP},
	{HeroGrowthEnum::SKILL, "btnSkill", "rowNeedSkill", "hero_raise_skill", gHintType::HERO_SKILL_UP,
	 battle::BattleUnitUtils::skillShare(2) - battle::BattleUnitUtils::skillShare(1)},
	{HeroGrowthEnum::BREAK, "btnBreak", "rowNeedBreak", "hero_raise_break", gHintType::HERO_BREAK,
	 battle::BattleUnitUtils::breakShare(1)},
	{HeroGrowthEnum::TALENT, "btnTalent", "rowNeedTalent", "hero_raise_talent", 0, battle::BattleUnitUtils::talentShare(1)}};

HeroHandbookDetail::Args HeroHandbookDetail::Args::from(const Value &data)
{
	if (Value hero = data["hero"])
		return {std::make_shared<const Hero>(fromRecord<Hero>(hero))};
	int heroID = data["heroID"].toInt();
	HeroPtr own = ctrl<heroCtrl>().getHeroInfoByID(heroID);
	return {own ? own : std::make_shared<const Hero>(Hero::of(heroID))};
}

HeroHandbookDetail::HeroHandbookDetail(Node &layout) : touchPanel(layout)
{
	child<Button>("btnLevelUp")->setClickCallback([this] { raise(1); });
	child<Button>("btnLevelUpMany")->setClickCallback([this] { raise(many_); }, 0.5); // the next ones cost more
	for (const Way &way : ways)
		child<Button>(way.button)->setClickCallback([this, &way] { grow(way.kind); });
	for (const char *paying : {"btnLevelUp", "btnLevelUpMany", "btnQuality", "btnSkill", "btnBreak", "btnTalent"})
		child(paying)->as<Pays>();
	child<Button>("btnHelp")->setClickCallback([] { // a box as well, or it would open below this one
		auto rules = DescriptionManager::getDescription(introduceDef::SystemIntroduceType::HEROADVANCE);
		gUIMgr->showBox<DescriptionView>(rules.data);
	});
	child<Button>("btnStory")->setClickCallback([this] {
		gUIMgr->showBox("StoryListView", Value::table({{"roleID", hero_->heroID}}));
	});
}

void HeroHandbookDetail::onInit(const Args &args)
{
	hero_ = args.hero;
	raised_ = 0;
	tapsOn_ = false;
	Ref<Node> figure = child("nodeFigure");
	figure->removeAllChildren();
	auto view = gameUnitViewsUtils::createAvatarPalaceView(hero_->getAvatarID());
	view->setExtraScale(0.42);
	figure->addChild(view->getNode());
	figure_ = view;
	HintButton::extend(child<Button>("btnStory"), gHintType::HERO_STORY).setHintConditionParam(hero_->heroID);
	for (const Way &way : ways)
		HintButton::extend(child<Button>(way.button), way.hint).setHintConditionParam(hero_->heroID);
	update();
}

void HeroHandbookDetail::onMessageListener()
{
	for (const char *changed : {"MESSAGE_HERO_INFO_SYNC", "MESSAGE_RESOURCE_CHANGE_SYNC"})
		listen(changed, [this] { follow(); });
	for (const char *message : heroGrown)
		listen(message, [this] { showGrown(); });
}

// Shows him as he is now, and celebrates another quality, of which he may also hear when a broken link is mended.
void HeroHandbookDetail::follow()
{
	int quality = hero_->quality;
	update();
	if (hero_->quality <= quality)
		return;
	gUIMgr->showBox("AdvancedSuccessView",
					Value::table({{"heroID", hero_->heroID}, {"oldQuality", quality}, {"newQuality", hero_->quality}}));
	tapsOn_ = false; // he closes that first
}

void HeroHandbookDetail::showGrown()
{
	raisedAt_ = director().scheduler().now();
	follow();
	soundAux->playName("sound_common_gain_exp");
	figure_->playAnimSkill();
	ZadaDPlayCreatorAnim(*this, {.layout = "effect_ui_common_reward_01", .addToObj = child("nodeLight"), .isAutoRemove = true});
}

void HeroHandbookDetail::update()
{
	HeroPtr own = hero_->id ? ctrl<heroCtrl>().getHeroInfoByID(hero_->heroID) : nullptr;
	isOwn_ = own && own->id == hero_->id;
	if (isOwn_) // as it is now
		hero_ = own;
	int heroID = hero_->getHeroID(), element = hero_->getElement();
	setLocalString(child<Label>("txtTitle"), i18nt(heroRead::getHeroName(heroID)));
	setLocalString(child<Label>("labLevel"), isOwn_
												 ? i18nt("skill_level", {{"num1", hero_->getLevel()}, {"num2", highestLevel()}})
												 : i18nt(332003, {{"lv", hero_->getLevel()}}));
	child<Sprite>("iconElement")->setSpriteFrame(gemRead::get_iconCamp(element), false);
	child("nodeStar")->as<heroQualityItem>()->init({.rarity = hero_->getRarity(), .forceDoLayout = true});
	auto show = [this](const char *label, double number) { // it counts up from the one before
		constexpr double counts = 0.4;
		auto score = ZadaDCreateScoreLabel(child<Label>(label), true);
		score->runScoreAnimation(double(score->getNumber().value_or(int64_t(number))), number, counts);
	};
	show("labPower", double(heroCtrl::getHeroPower(*hero_)));

	battle::BattleUnitUtils units(Value::table({{"hero_template", gConfig->getServerTable("hero_template")}}));
	Value strength = units.createCombatUnit(toRecord(*hero_))["hero"];
	for (auto [label, attribute] : {std::pair("labAttack", "attack"), {"labDefense", "defense"}, {"labHealth", "healthMax"}})
		show(label, strength[attribute].toReal());
	showSkills(strength["attack"].toWhole());
	showGrowth();
	fitBox();
}

// As high as the skills need, and what stands below them.
void HeroHandbookDetail::fitBox()
{
	constexpr double above = 376, foot = 44;
	Ref<Node> box = child("nodeMain"), skills = child("layoutSkill"), growth = child("nodeGrowth");
	forceDoLayout(*skills);
	forceDoLayout(*growth);
	box->setContentSize(box->getContentSize().width,
						above + skills->getContentSize().height + foot + growth->getContentSize().height);
}

// What it casts, then what it always has.
void HeroHandbookDetail::showSkills(int64_t attack)
{
	Ref<Node> column = child("layoutSkill");
	column->removeAllChildren();
	auto add = [&](const std::string &icon, const Value &name, const Value &desc, int level = 1) {
		if (!name)
			return;
		Ref<Node> row = loadLayout("heroSkillRow");
		row->find<Sprite>("iconSkill")->setSpriteFrame(icon, false);
		setLocalString(row->find<Label>("labName"),
					   level > 1 ? i18nt("hero_skill_level", {{"name", i18nt(name)}, {"num", level}}) : i18nt(name));
		setLocalString(row->find<Label>("labDesc"), desc ? desc : Value(""));
		column->addChild(row);
	};
	Value cfg = heroRead::getTemplateCfg(hero_->getHeroID());
	for (auto [id, skill] : gConfig->getServerTable("skill_active").entries())
		if (skill["activeID"] == cfg["skillActive"] && skill["level"].toInt(1) <= 1)
			add(skillRead::getSKillActiveIcon(id.toInt()), skillRead::getSkillActiveName(id.toInt()),
				skillRead::getSkillActiveShowDesc(id.toInt(), skillRead::getCastAttack(attack, hero_->skillLv)), hero_->skillLv);
	for (const Value &passive : cfg["skillPassive"].items())
		for (const Value &buff : skillRead::getSkillPassiveBuffs(passive.toInt()).items())
			add(skillRead::getSkillBuffIconRes(buff.toInt()), skillRead::getSkillBuffName(buff.toInt()),
				skillRead::getSkillBuffShowDesc(buff.toInt(), attack));
}

// What the next level, several, and the steps beside them cost, what is lacking in red; only for the player's own.
void HeroHandbookDetail::showGrowth()
{
	child("btnStory")->setVisible(isOwn_ && !characterPlotRead::getPlots(hero_->heroID).empty());
	bool canRise = isOwn_ && needOf(1);
	child("btnLevelUp")->setVisible(canRise);
	showPrice("rowNeed", needOf(1));
	// as many as can be paid, else the next two and what they lack
	many_ = manyLevels;
	while (many_ > 2 && (!needOf(many_) || std::ranges::any_of(*needOf(many_), isMissing)))
		many_--;
	bool hasMany = needOf(many_) && ctrl<FunctionUnlockCtrl>().isShowFunction(FunctionDef::FunctionID::HeroLevelUpSkip);
	child("btnLevelUpMany")->setVisible(canRise && hasMany);
	showPrice("rowNeedMany", needOf(many_));
	child<Button>("btnLevelUpMany")->setLocalTitleText(i18nt(140903, {{"num", many_}}));

	for (const Way &way : ways) {
		auto step = ctrl<heroQualityUpCtrl>().stepOf(*hero_, way.kind);
		bool mayTake = step.state == gQualityUpHeroState::READY || step.state == gQualityUpHeroState::CANNOT;
		child(way.button)->setVisible(isOwn_ && mayTake);
		child<Button>(way.button)->setLocalTitleText(i18nt(way.text, {{"num", step.level}, {"share", way.share / 100}}));
		showPrice(way.price, step.price);
	}
	auto isShown = [this](const char *button) { return child(button)->isVisible(); };
	child("nodeSteps")->setVisible(isShown("btnSkill") || isShown("btnBreak"));
	child("nodeRise")->setVisible(canRise || isShown("btnQuality") || isShown("btnTalent"));
	child("labHighest")->setVisible(isOwn_ && !child("nodeSteps")->isVisible() && !child("nodeRise")->isVisible());
}

int HeroHandbookDetail::highestLevel() const
{
	return heroRead::getHeroMaxLevel(hero_->getRarity(), hero_->quality);
}

// What so many levels cost together; none: the hero can't rise as far, or only with a better quality.
std::optional<std::vector<ItemInfo>> HeroHandbookDetail::needOf(int levels) const
{
	Value all = Value::list();
	for (int i = 0; i < levels; i++) {
		std::vector<ItemInfo> need = heroRead::getLevelUpNeed(hero_->getLevel() + i);
		if (need.empty() || hero_->getLevel() + i >= highestLevel())
			return {};
		for (const ItemInfo &one : need)
			all.push(one.toValue());
	}
	return gameUtil::IntegrationItems(all);
}

void HeroHandbookDetail::showPrice(const char *name, const std::optional<std::vector<ItemInfo>> &need)
{
	Ref<Node> row = child(name);
	row->removeAllChildren();
	for (const ItemInfo &one : need.value_or(std::vector<ItemInfo>())) {
		Ref<Node> price = loadLayout("heroNeed");
		price->find<Sprite>("icon")->setSpriteFrame(ResourceHelper::GetResourceImg(one), false);
		auto count = price->find<Label>("labNum");
		count->setString(ZadaDConvertNumberWithIndentation(static_cast<double>(one.count)));
		if (isMissing(one))
			count->setTextColor(unaffordable);
		row->addChild(price);
	}
	forceDoLayout(*row);
}

// The next level has a kind of price that the last one hadn't.
bool HeroHandbookDetail::wantsMore() const
{
	auto former = heroRead::getLevelUpNeed(hero_->getLevel() - 1);
	return std::ranges::any_of(heroRead::getLevelUpNeed(hero_->getLevel()), [&](const ItemInfo &one) {
		return std::ranges::none_of(former, [&](const ItemInfo &other) { return other.id == one.id; });
	});
}

Ref<Node> HeroHandbookDetail::gameGuide_getTarget(const std::string &item)
{
	if (item != "grow")
		return touchPanel::gameGuide_getTarget(item);
	if (ctrl<heroCtrl>().isNextToGrow(*hero_))
		return child(child("btnQuality")->isVisible() ? "btnQuality" : "btnLevelUp");
	bool isWaiting = ctrl<HintCtrl>().hasHint(gHintType::HERO, hero_->heroID);
	for (const Way &way : ways) // a level and a quality are another's turn
		if (isWaiting && way.kind != HeroGrowthEnum::QUALITY && ctrl<heroQualityUpCtrl>().canGrow(*hero_, way.kind))
			return child(way.button);
	return {};
}

// He has taken a step and taps on ever since, without the pause in which one reads what the next one costs.
bool HeroHandbookDetail::isTappingOn(double pause)
{
	tapsOn_ = tapsOn_ && TapGuard::pauseBeforeTap() < pause;
	return tapsOn_;
}

void HeroHandbookDetail::raise(int levels)
{
	using FunctionDef::FunctionID;
	if (!ctrl<FunctionUnlockCtrl>().isUnlockFunctionAndShowTip(levels == 1 ? FunctionID::HeroLevelUp
																		   : FunctionID::HeroLevelUpSkip))
		return;
	// The button may have come under a finger that taps on at another one. The next level may have another kind of price, and the
	// next ten cost far more: nobody has read that so soon.
	bool isUnread = director().scheduler().now() - raisedAt_ < unread, tapsOn = isTappingOn(0.75);
	if ((isUnread && (!raised_ || (levels == 1 && wantsMore()))) || (tapsOn && levels > 1 && raised_ > 1))
		return;
	if (!canPay(needOf(levels).value_or(std::vector<ItemInfo>())))
		return;
	raised_ = levels;
	tapsOn_ = true;
	raisedAt_ = director().scheduler().now();
	ctrl<heroCtrl>().reqHeroLevelUp(hero_->heroID, levels);
}

// Who taps on, be it slowly, has been raising levels, or hasn't seen that the next step of the same kind costs far more.
void HeroHandbookDetail::grow(int kind)
{
	if (isTappingOn(1.25) || director().scheduler().now() - raisedAt_ < unread ||
		!canPay(ctrl<heroQualityUpCtrl>().stepOf(*hero_, kind).price))
		return;
	raised_ = 0;
	tapsOn_ = true;
	raisedAt_ = director().scheduler().now();
	ctrl<heroQualityUpCtrl>().reqGrow(*hero_, kind);
}

// Else the ways to more are open.
bool HeroHandbookDetail::canPay(const std::vector<ItemInfo> &price)
{
	auto missing = std::ranges::find_if(price, isMissing);
	if (missing != price.end())
		ZadaDShowInsufficientTips(missing->id, missing->count);
	return missing == price.end();
}

} // namespace game
