#include "app/game/duel/DuelBattleView.h"

#include "app/common/helpers/animations.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/DuelRead.h"
#include "app/common/read/ResourceHelper.h"
#include "app/common/read/heroRead.h"
#include "app/common/read/resourceRead.h"
#include "app/common/tabMachine/g_t.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/widgets/AnimShaker.h"
#include "app/game/commonView/BattleWorld.h"
#include "app/game/commonView/items/thingsPanel.h"
#include "app/game/commonView/nodeTips.h"
#include "app/game/commonView/reward/gameUtil.h"
#include "app/game/duel/DuelBattle.h"
#include "app/game/duel/RivalBar.h"
#include "app/game/gameFlow/ctrl/ctrlModule/ActivityAllianceDuelCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/beauty/BeautyCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/heroCtrl.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "engine/draw/Sprite.h"
#include "engine/node/Actions.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "server/ServerEnum.h"

namespace game {

const Screen<DuelBattleView> screen{"DuelBattleView"};

namespace {

constexpr double comeSeconds = 50.0 / 60;
constexpr int partnerPlaces = 4;

const char *elementOf(int faction)
{
	constexpr const char *names[] = {"fire", "ice", "nature", "dark", "holy"};
	return names[size_t(std::clamp(faction, 1, 5) - 1)];
}

std::string percentText(int64_t tenThousandths)
{
	std::string text = std::to_string(tenThousandths / 100);
	if (int64_t rest = tenThousandths % 100)
		text += "." + std::string(rest < 10 ? "0" : "") + std::to_string(rest % 10 ? rest : rest / 10);
	return "+" + text + "%";
}

// Comes in from its side, a little too far, and stands still.
Tab comeIn(const gameUnitBaseView &who, double from)
{
	Ref<Node> figure = who.getNode();
	figure->stopAllActions();
	figure->setOpacity(0);
	Point home{0, figure->getPosition().y};
	figure->setPosition(home.x + from, home.y);
	figure->run(together({fadeIn(0.27), sequence({moveTo(0.27, {home.x - from * 0.15, home.y}), moveTo(0.2, home)})}));
	soundAux->playName("sound_battle_gemshoot");
	return g_t::delay(comeSeconds);
}

} // namespace

DuelBattleView::DuelBattleView(Node &layout) : basePanel(layout)
{
	setCantNavigateBack();
	auto duel = [](auto what) {
		return [what] {
			if (auto running = DuelBattle::current())
				what(*running);
		};
	};
	child<Button>("btnBack")->setClickCallback(duel([](DuelBattle &running) { running.leaveBattle(); }));
	child<Button>("btnFight")->setClickCallback(duel([](DuelBattle &running) {
		if (!running.isAutoFight())
			running.heroID() ? running.fight() : running.showHeroChoice();
	}));
	child<Button>("btnChooseHero")->setClickCallback(duel([](DuelBattle &running) {
		if (!running.isAutoFight())
			running.showHeroChoice();
	}));
	child<Button>("btnAutoFight")->setClickCallback(duel([](DuelBattle &running) {
		running.heroID() ? running.switchAutoFight() : running.showHeroChoice();
	}));
	child<Button>("btnBattleSkip")->setClickCallback(duel([](DuelBattle &running) { running.skipBattle(); }));
	child<Button>("btnPartners")->setClickCallback(duel([this](DuelBattle &running) {
		if (!running.isAutoFight())
			showPartnerDetail(!child("nodePartnerDetail")->isVisible());
	}));
	child<Button>("btnBGMask")->setClickCallback([this] { showPartnerDetail(false); });
	child<Button>("btnBGMask")->setSwallowTouches(false);
	child<Button>("btnChest")->setClickCallback([this] { showChests(); });
	hero_ = gameUnitViewsUtils::createAvatarBattleView();
	rival_ = gameUnitViewsUtils::createAvatarBattleView();
	child("nodePlayer")->addChild(hero_->getNode());
	child("nodeRival")->addChild(rival_->getNode());
	for (const char *side : {"nodePlayer", "nodeRival"})
		child(side)->setCascadeOpacityEnabledEx(true);
}

void DuelBattleView::onInit(const Args &args)
{
	duelID_ = args.duelID;
	auto power = ctrl<DuelCtrl>().getPower(duelID_);
	showScene(DuelRead::rival_get_duelScene(duelID_));
	child("barRival")->as<RivalBar>()->setRival(duelID_);
	showRival(power.powerIdx);
	showRivalPower(power);
	showPartnerDetail(false);
	showAllianceBonus();
	enableFight(false);
	updateAutoFight();
}

// What inspired members of the alliance add, against the rival whom they fight together.
void DuelBattleView::showAllianceBonus()
{
	Ref<Node> bonus = child("AllianceDuelAdditionNode");
	bonus->setVisible(DuelRead::rival_get_duelType(duelID_) == DuelEnum::ALLIANCE);
	int64_t percent = (ctrl<ActivityAllianceDuelCtrl>().getInfo().inspireValue + 99) / 100;
	childOf<Label>(*bonus, "labNum")->setString(std::to_string(percent) + "%");
}

// The one place that knows what a duel stands on.
void DuelBattleView::showScene(int64_t sceneID)
{
	child("nodeWorld")->as<BattleWorld>()->showScene(sceneID, child("bgBattleScene"));
	if (std::string music = resourceRead::scene_getBGMRes(sceneID); !music.empty())
		send("MESSAGE_MAIN_UPDATE_BGM", {{"bgm", music}}); // until the screen below is seen again
}

void DuelBattleView::showRival(int64_t powerIdx)
{
	gameUnitViewsUtils::updateAvatarBattleView(*rival_, DuelRead::rival_get_duelAvatar(duelID_, powerIdx));
	showRivalName(*this, duelID_, powerIdx);
}

void DuelBattleView::showRivalPower(const battle::DuelPower &power)
{
	child("barRival")->as<RivalBar>()->show(power);
	showChest(power.powerIdx);
}

void DuelBattleView::showChest(int64_t powerIdx)
{
	Value reward = DuelRead::rival_get_duelReward(duelID_, powerIdx);
	child("nodeChest")->setVisible(bool(reward));
	if (reward)
		child<Sprite>("iconChest")->setSpriteFrame(ResourceHelper::GetResourceImg(ItemInfo::from(reward)), false);
}

// What all his segments hold.
void DuelBattleView::showChests() const
{
	std::vector<ItemInfo> rewards;
	for (size_t i = 1; i <= DuelRead::rival_get_duelPower(duelID_).size(); i++)
		if (Value reward = DuelRead::rival_get_duelReward(duelID_, int64_t(i)))
			rewards.push_back(ItemInfo::from(reward));
	gUIMgr->showBox<CommonRewardPreview>({.rewards = rewards, .describe = i18nt(141036)});
}

// --- controls

void DuelBattleView::enableFight(bool isEnabled)
{
	child<Button>("btnFight")->setEnabled(isEnabled);
	child<Button>("btnChooseHero")->setEnabled(isEnabled);
}

void DuelBattleView::updateAutoFight()
{
	constexpr double untilSkip = 3;
	auto duel = DuelBattle::current();
	bool isAuto = duel && duel->isAutoFight();
	child("imgAutoFightCheckMark")->setVisible(isAuto);
	Ref<Node> skip = child("btnBattleSkip");
	skip->stopAllActions();
	if (isAuto)
		skip->run(sequence({delay(untilSkip), show()}));
	else
		skip->setVisible(false);
}

// --- shows

Tab DuelBattleView::tabEnter()
{
	return tabChangeRival(ctrl<DuelCtrl>().getPower(duelID_).powerIdx);
}

Tab DuelBattleView::tabChangeRival(int64_t powerIdx)
{
	showRival(powerIdx);
	return comeIn(*rival_, 270);
}

Tab DuelBattleView::tabChangeHero(int heroID)
{
	child("nodePlayer")->setVisible(heroID != 0);
	child("nodeHeroInfo")->setVisible(heroID != 0);
	child("nodePartners")->setVisible(heroID != 0);
	HeroPtr hero = ctrl<heroCtrl>().getHeroInfoByID(heroID);
	if (!hero) {
		showPartnerDetail(false);
		return {};
	}
	for (const auto &one : ctrl<DuelCtrl>().getHeroFightInfoList(duelID_))
		if (one.heroID == heroID)
			child<Label>("labPowerNum")->setString(ZadaDConvertNumberWithIndentation(double(one.power)));
	setLocalString(child<Label>("labName"), i18nt(heroRead::getHeroName(heroID)));
	gameUnitViewsUtils::updateAvatarBattleView(*hero_, hero->getAvatarID());
	showPartners(hero->getElement());
	return comeIn(*hero_, -270);
}

void DuelBattleView::playEffect(const char *layout, Node &at)
{
	ZadaDPlayCreatorAnim(*this, {.layout = layout, .addToObj = Ref<Node>(&at), .isAutoRemove = true});
}

Tab DuelBattleView::tabAttack(bool isKill)
{
	return flow(this, &DuelBattleView::attack, isKill);
}

// The hero dashes to the rival, strikes three times and once more.
Flow<> DuelBattleView::attack(Context &, bool isKill)
{
	Ref<Node> hero = child("nodePlayer"), rival = child("nodeRival");
	std::string strike = std::string("effect_skill_strike_") + elementOf(faction_);
	hero_->playAnimation("skill");
	co_await g_t::delay(0.3);
	Point home = hero->getPosition(), goal = rival->getPosition();
	hero->run(
		sequence({eased(moveTo(8.0 / 60, {goal.x - 120, goal.y - 60}), "EaseSineIn"), delay(0.75), moveTo(8.0 / 60, home)}));
	co_await g_t::delay(8.0 / 60);
	for (int blow = 0; blow < 4; blow++) {
		bool isLast = blow == 3;
		playEffect(strike.c_str(), *child("nodeHit"));
		soundAux->playName(isLast ? "sound_battle_ballistic_swingHit" : "sound_battle_gemattack_enhance");
		int strength = isLast ? 15 : 5;
		child("bgBattleScene")->as<AnimShaker>()->run(0.167, {.diff_max = strength});
		child("nodeWorld")->as<BattleWorld>()->shake(0.167, strength);
		if (isLast && isKill) {
			child("flash")->setOpacity(0);
			child("flash")->run(sequence({fadeTo(16.0 / 60, 128), fadeOut(68.0 / 60)}));
		}
		co_await g_t::delay(0.24);
	}
}

Tab DuelBattleView::tabTakeEffect(int64_t damage, const battle::DuelPower &power, const Value &rewards)
{
	return flow(this, &DuelBattleView::takeEffect, damage, power, Value(rewards));
}

Flow<> DuelBattleView::takeEffect(Context &c, int64_t damage, battle::DuelPower power, Value rewards)
{
	auto number = child<Label>("labDamage");
	number->stopAllActions();
	number->setString("-" + std::to_string(damage));
	number->setOpacity(255);
	number->setScale(0.5);
	number->run(sequence({scaleTo(10.0 / 60, 1.25), scaleTo(7.0 / 60, 1), delay(0.5), fadeOut(0.2)}));
	auto emptied = [this](int64_t powerIdx) {
		Ref<Node> chest = child("iconChest");
		chest->run(sequence(
			{scaleTo(0.15, 1.3), scaleTo(0.15, 0), call([this, powerIdx] { showChest(powerIdx + 1); }), scaleTo(0.2, 1)}));
	};
	Tab run = child("barRival")->as<RivalBar>()->tabRunTo(power, emptied);
	co_await c.call("bar", run);
	if (!rewards.empty())
		gameUtil::commonShowReward({.rewards = rewards});
	co_await g_t::delay(0.3);
}

// --- partners

void DuelBattleView::showPartners(int faction)
{
	faction_ = faction;
	showPartnerRows("partner", "headL");
	showPartnerDetail(child("nodePartnerDetail")->isVisible());
}

// Those of the element, each with what she adds to its heroes; who isn't the player's yet stands in grey, with what she would add.
void DuelBattleView::showPartnerRows(const std::string &places, const char *picture)
{
	auto partners = ctrl<DuelCtrl>().getAllBeautyList(faction_);
	for (int i = 1; i <= partnerPlaces; i++) {
		Ref<Node> row = child(places + std::to_string(i));
		row->setVisible(size_t(i) <= partners.size());
		if (size_t(i) > partners.size())
			continue;
		const auto &partner = partners[size_t(i) - 1];
		Value avatar = ctrl<BeautyCtrl>().getBeautyAvatarCfg(partner.partnerID);
		childOf<Sprite>(*row, "imgPartner")->setSpriteFrame(avatar[picture].toText(), false);
		childOf<Label>(*row, "labNum")->setString(percentText(partner.powerValue));
		if (Ref<Label> name = row->find<Label>("labName"))
			setLocalString(name, i18nt(ctrl<BeautyCtrl>().getPartnerLookCfgData(partner.partnerID, "name")));
		UIUtil::SetHSL(*row, partner.isUnlock ? UIUtil::Hsl{} : UIUtil::Hsl{0, -75, -40}, true);
	}
}

void DuelBattleView::showPartnerDetail(bool shows)
{
	child("nodePartnerDetail")->setVisible(shows);
	child("btnBGMask")->setVisible(shows);
	if (!shows)
		return;
	showPartnerRows("detail", "halfBody");
	int64_t sum = 0;
	for (const auto &partner : ctrl<DuelCtrl>().getAllBeautyList(faction_))
		sum += partner.powerValue; // also of those who are still to be won
	setLocalString(child<Label>("labTotalAddtion"), i18nt(141031, {{"num", percentText(sum)}}));
}

} // namespace game
