/*
 * Draws a duel and hands the player's orders to the DuelBattle that is running. onInit puts up
 * scene, rival and bar with the controls still hidden, and tabEnter brings them in. tabChangeHero
 * has to come before a blow, because it sets faction_, whose element colours the light that dash
 * sends both ways. tabAttack leaves the hero hidden and tabTakeEffect shows him again, so the
 * second must follow the first. While the rival's bar runs down it reports emptied segments to
 * openChest, which gathers things in spoils_ for chestShow to present and clear.
 */
#include "app/game/duel/DuelBattleView.h"

#include "app/common/helpers/direction.h"
#include "app/common/helpers/geometry.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/DuelRead.h"
#include "app/common/read/ResourceHelper.h"
#include "app/common/read/gemRead.h"
#include "app/common/read/heroRead.h"
#include "app/common/read/resourceRead.h"
#include "app/common/read/skinRead.h"
#include "app/common/tabMachine/g_t.h"
#include "app/common/ui/TapGuard.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/widgets/AnimShaker.h"
#include "app/game/commonView/figures/BattleWorld.h"
#include "app/game/commonView/items/thingsPanel.h"
#include "app/game/commonView/reward/GetItemViewNew.h"
#include "app/game/commonView/teams/RivalBar.h"
#include "app/game/duel/DuelBattle.h"
#include "app/game/gameFlow/ctrl/ctrlModule/alliance/ActivityAllianceDuelCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/heroCtrl.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "app/game/gameFlow/sdk/videoMgr.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Layouts.h"
#include "engine/node/Actions.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "server/BattleEnum.h"
#include "server/ResourceEnum.h"

namespace game {

const Screen<DuelBattleView> duelBattleViewScreen{"DuelBattleView"};

DuelBattleView::DuelBattleView(Node &layout) : basePanel(layout)
{
	setCantNavigateBack();
	partners_ = node.as<DuelPartners>();
	// The duel is looked up when the button is tapped and not kept from the constructor, so a tap
	// that comes when no duel runs does nothing instead of reaching one that is gone.
	auto duel = [](auto what) {
		return [what] {
			if (auto running = DuelBattle::current())
				what(*running);
		};
	};
	child<Button>("btnBack")->setClickCallback(duel([](DuelBattle &running) { running.leaveBattle(); }));
	child<Button>("btnFight")->setClickCallback(duel([](DuelBattle &running) {
		// While heroes fight by themselves the button is deaf. With heroID() at 0 there is nobody
		// to strike, so the choice of heroes opens instead of a wish to fight.
		if (!running.isAutoFight())
			running.heroID() ? running.fight() : running.showHeroChoice();
	}));
	child<Button>("btnChooseHero")->setClickCallback(duel([](DuelBattle &running) {
		if (!running.isAutoFight())
			running.showHeroChoice();
	}));
	child<Button>("btnAutoFight")->setClickCallback(duel([](DuelBattle &running) {
		running.heroID() ? running.switchAutoFight() : running.showHeroChoice();
		TapGuard::screenHasChanged(); // who has struck needs a day's rest
	}));
	child<Button>("btnBattleSkip")->setClickCallback(duel([](DuelBattle &running) { running.skipBattle(); }));
	auto showPartners = duel([this](DuelBattle &running) {
		if (running.isAutoFight())
			return;
		partners_->showDetail(!partners_->isDetailShown());
		TapGuard::screenHasChanged();
	});
	child<Button>("btnPartners")->setClickCallback(showPartners);
	for (const Ref<Node> &row : child("nodePartners")->getChildren())
		if (auto head = row->find<Button>("btnAddtionDetail"))
			head->setClickCallback(showPartners);
	child<Button>("btnChest")->setClickCallback([this] { showChests(); });
	hero_ = gameUnitViewsUtils::createAvatarBattleView();
	rival_ = gameUnitViewsUtils::createAvatarBattleView();
	childOf<Node>(*child("nodePlayer"), "nodeCharacter")->addChild(hero_->getNode());
	childOf<Node>(*child("nodeRival"), "nodeCharacter")->addChild(rival_->getNode());
	child("nodeWorld")->as<BattleWorld>()->showForeground();
}

void DuelBattleView::onInit(const Args &args)
{
	duelID_ = args.duelID;
	// The label has to be noted before showScene, which may ask for the scene's own music;
	// afterwards restoreMusic could bring back the duel's.
	music_ = soundAux->getPlayingSelectorInfo().labelName;
	auto power = ctrl<DuelCtrl>().getPower(duelID_);
	showScene(DuelRead::rival_get_duelScene(duelID_));
	// The bar must know its rival before showRivalPower, because it counts the segments left from
	// that rival's list.
	child("barRival")->as<RivalBar>()->setRival(duelID_);
	showRival(power.powerIdx);
	showRivalPower(power);
	partners_->show(0);
	showAllianceBonus();
	child("nodeHeroInfo")->setVisible(false);
	child("nodeTop")->setVisible(false); // until both have come
	child("btnFight")->setVisible(false);
	enableFight(false);
	updateAutoFight();
}

// What inspired members of the alliance add, against the rival whom they fight together.
void DuelBattleView::showAllianceBonus()
{
	Ref<Node> bonus = child("AllianceDuelAdditionNode");
	bonus->setVisible(DuelRead::rival_get_duelType(duelID_) == DuelEnum::ALLIANCE);
	// Whole numbers round up to the next hundred here: 250 gives (250 + 99) / 100 = 3 and so 300,
	// while 200 stays 200 and 0 stays 0.
	int64_t percent = (ctrl<ActivityAllianceDuelCtrl>().getInfo().inspireValue + 99) / 100;
	childOf<Label>(*bonus, "labNum")->setString(percentText(double(100 * percent)));
}

void DuelBattleView::restoreMusic() const
{
	if (!music_.empty())
		send("MESSAGE_MAIN_UPDATE_BGM", {{"bgm", music_}}); // a screen below that has its own plays it over this
}

// The one place that knows what a duel stands on.
void DuelBattleView::showScene(int64_t sceneID)
{
	child("nodeWorld")->as<BattleWorld>()->showScene(sceneID, child("bgBattleScene"));
	if (std::string music = resourceRead::scene_getBGMRes(sceneID); !music.empty())
		send("MESSAGE_MAIN_UPDATE_BGM", {{"bgm", music}});
}

void DuelBattleView::showRival(int64_t powerIdx)
{
	auto fix = DuelRead::rival_get_duelAvatarFix(duelID_, powerIdx);
	gameUnitViewsUtils::updateAvatarBattleView(*rival_, DuelRead::rival_get_duelAvatar(duelID_, powerIdx));
	rival_->setExtraScale(fix.scale);
	// The correction sits on the figure's own node, while comeIn moves the nodeCharacter around
	// it, so coming in doesn't wipe it out.
	rival_->getNode()->setPosition(fix.move);
	showRivalName(*this, duelID_, powerIdx);
}

bool DuelBattleView::showsRivalOf(int64_t powerIdx) const
{
	// Segments are told apart by their avatar alone: when the next one has the same avatar as the
	// figure on the stage, the same rival stays, and takeEffect plays no death unless he is
	// beaten.
	return DuelRead::rival_get_duelAvatar(duelID_, powerIdx) == rival_->getAvatarID();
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
	if (!reward)
		return;
	ItemInfo thing = ItemInfo::from(reward);
	int skin = skinRead::getSkinTypeForDecorateID(thing.id);
	child("frameChest")
		->setVisible(skin == SkinTypeEnum::PARTER_SCENCE || skin == SkinTypeEnum::KING_BACK_GROUND); // without an edge of its own
	child<Sprite>("iconChest")->setSpriteFrame(ResourceHelper::GetResourceImg(thing), false);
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
	// A show that still waits from an earlier call is dropped; otherwise the skip button could
	// appear up to three seconds after the player has switched the automatic fight off.
	skip->stopAllActions();
	if (isAuto)
		skip->run(sequence({delay(untilSkip), show()}));
	else
		skip->setVisible(false);
}

// --- shows

Tab DuelBattleView::tabEnter()
{
	child("nodeTop")->setCascadeOpacityEnabledEx(true);
	child("nodeTop")->setOpacity(0);
	child("nodeTop")->run(together({engine::show(), fadeIn(0.2)}));
	Ref<Node> fight = child("btnFight");
	fight->setCascadeOpacityEnabledEx(true);
	fight->setOpacity(0);
	fight->setScale(1.2);
	fight->run(sequence({engine::show(), delay(0.27), together({fadeIn(0.2), sequence({scaleTo(0.2, 0.9), scaleTo(0.1, 1)})})}));
	return tabChangeRival(ctrl<DuelCtrl>().getPower(duelID_).powerIdx);
}

Tab DuelBattleView::tabChangeRival(int64_t powerIdx)
{
	showRival(powerIdx);
	return comeIn("nodeRival", DuelRead::rival_get_duelFaction(duelID_, powerIdx), 270);
}

Tab DuelBattleView::tabChangeHero(int heroID)
{
	// With 0 the hero's figure and info are hidden. A hero who isn't found closes the partners'
	// column through show(0) and ends the method before his data is read.
	child("nodePlayer")->setVisible(heroID != 0);
	child("nodeHeroInfo")->setVisible(heroID != 0);
	HeroPtr hero = ctrl<heroCtrl>().getHeroInfoByID(heroID);
	partners_->show(hero ? hero->getElement() : 0);
	if (!hero)
		return {};
	for (const auto &one : ctrl<DuelCtrl>().getHeroFightInfoList(duelID_))
		if (one.heroID == heroID)
			child<Label>("labPowerNum")->setString(groupThousands(one.power));
	setLocalString(child<Label>("labName"), i18nt(heroRead::getHeroName(heroID)));
	child<Sprite>("iconFaction")->setSpriteFrame(gemRead::get_iconCamp(hero->getElement()), false);
	gameUnitViewsUtils::updateAvatarBattleView(*hero_, hero->getAvatarID());
	faction_ = hero->getElement();
	return comeIn("nodePlayer", faction_, -270);
}

// He comes in from his side, a little too far, and stands still, in the light of his element.
Tab DuelBattleView::comeIn(const char *side, int faction, double from)
{
	constexpr double seconds = 50.0 / 60, tooFar = 0.15;
	soundAux->playName("sound_battle_gemshoot");
	Ref<Node> figure = childOf<Node>(*child(side), "nodeCharacter");
	// The sign is the side: 270 starts at x = 270, runs past the middle to -40.5 and settles at 0,
	// and -270 does the same mirrored. VellDFIsRA turns both round.
	from *= VellDFIsRA() ? -1 : 1;
	figure->stopAllActions();
	figure->setCascadeOpacityEnabledEx(true);
	figure->setOpacity(0);
	figure->setPosition(from, 0);
	figure->run(together({fadeIn(0.27), sequence({moveTo(0.27, {-from * tooFar, 0}), moveTo(0.2, {})})}));
	playVideo("vfx_duel_showup_" + gemRead::getElementWord(faction), side, {0, 70}, 0.6, -1);
	return g_t::delay(seconds);
}

Ref<engine::VideoSprite> DuelBattleView::playVideo(const std::string &name, const char *parent, Point place, double scale, int z)
{
	auto video = videoMgr->newVideo(*this, {.name = {name}, .isAutoRemove = true});
	video->setPosition(place);
	video->setScale(scale);
	child(parent)->addChild(video, z);
	return video;
}

Tab DuelBattleView::tabAttack(bool isKill)
{
	return flow(this, &DuelBattleView::attack, isKill);
}

// Light that goes from one of them to the other: nobody is seen on the way.
void DuelBattleView::dash(const char *from, const char *to)
{
	constexpr Point breast{0, 110};
	constexpr double way = 8.0 / 60;
	Point start = child(from)->getPosition() + breast, goal = child(to)->getPosition() + breast;
	Ref<Node> streak = loadLayout("duelStreak_" + gemRead::getElementWord(faction_));
	streak->setPosition(start);
	streak->setRotation(-ZadaDGetAngleByPos(start, goal));
	streak->setCascadeOpacityEnabledEx(true);
	streak->run(sequence({eased(moveTo(way, goal), "EaseSineIn"), fadeOut(5.0 / 60), removeSelf()}));
	child("effectContainer")->addChild(streak);
}

void DuelBattleView::shake(int strength)
{
	constexpr double seconds = 0.167;
	child("bgBattleScene")->as<AnimShaker>()->run(seconds, {.diff_max = strength});
	child("nodeWorld")->as<BattleWorld>()->shake(seconds, strength);
}

// The hero swings, is at the rival's in a flash, and strikes three times and once more.
Flow<> DuelBattleView::attack(Context &c, bool isKill)
{
	constexpr double longestSwing = 3, frame = 1.0 / 60;
	Ref<Node> hero = child("nodePlayer"), rival = child("nodeRival");
	hero_->playAnimation("skill");
	// The first event of the swing's animation ends the wait early, whatever its name; if none
	// comes, the wait ends after longestSwing, so the duel can't hang here.
	hero_->getViewNode()->setHandler(Skeleton::EventKind::event, c, [&c](const Skeleton::Event &) { c.stop("swing"); });
	co_await c.call("swing", g_t::delay(longestSwing));
	hero->setVisible(false);
	dash("nodePlayer", "nodeRival");
	co_await g_t::delay(4 * frame);
	auto film = playVideo("vfx_duel_hit", "effectContainer", rival->getPosition() + Point{0, 145}, 1.2, 0);
	if (isKill) {
		constexpr double shown = 152 * frame;                                      // the settlement opens before that
		child("noTouches")->run(sequence({engine::show(), delay(shown), hide()})); // nobody leaves a duel that is won
		child("flash")->run(sequence({delay(52 * frame), engine::show(), fadeTo(16 * frame, 128), fadeOut(68 * frame), hide()}));
		hero->run(sequence({delay(52 * frame), call([film] { film->setSpeed(5, 10); })})); // the last blow, slowly
	}
	double at = 0;
	// These are moments counted from the film's start, not pauses, so each wait is the difference
	// to the one before: about 0.03, 0.22, 0.25 and 0.47 seconds. Only the last, 58/60 = 0.97, is
	// above 0.5 and gets the other sound and the stronger shake.
	for (double blow : {2 * frame, 0.25, 0.5, 58 * frame}) {
		bool isLast = blow > 0.5;
		co_await g_t::delay(blow - std::exchange(at, blow));
		soundAux->playName(isLast ? "sound_battle_ballistic_swingHit" : "sound_battle_gemattack_enhance");
		rival_->playAnimation("hit");
		shake(isLast ? 15 : 5);
	}
}

Tab DuelBattleView::tabTakeEffect(int64_t damage, const battle::DuelPower &power, const Value &rewards)
{
	// takeEffect has its arguments by value, because it goes on after this call has returned and
	// the caller's references may be gone by then.
	return flow(this, &DuelBattleView::takeEffect, damage, power, Value(rewards));
}

// He is back at his place before the rival's power runs down.
Flow<> DuelBattleView::takeEffect(Context &c, int64_t damage, battle::DuelPower power, Value rewards)
{
	dash("nodeRival", "nodePlayer");
	// He reappears just before the streak has arrived, at 7/60 against 8/60 seconds; without this
	// he would stay hidden since attack.
	child("nodePlayer")->run(sequence({delay(7.0 / 60), engine::show()}));
	co_await g_t::delay(0.3);
	showDamage(damage);
	if (power.isBeaten() || !showsRivalOf(power.powerIdx))
		rival_->playDeath(); // another one comes, or nobody
	Tab run = child("barRival")->as<RivalBar>()->tabRunTo(power, [this, rewards, isOver = power.isBeaten()](int64_t powerIdx) {
		if (!isOver) // else the settlement tells of all that he had
			openChest(powerIdx, rewards);
	});
	co_await c.call("shown", g_t::join(run, 50.0 / 60));
}

void DuelBattleView::showDamage(int64_t damage)
{
	Ref<Node> number = loadLayout("duelDamage");
	childOf<Label>(*number, "labDamage")->setString("-" + groupThousands(damage));
	number->setPosition(child("nodeRival")->getPosition() + Point{0, 250});
	number->setCascadeOpacityEnabledEx(true);
	number->setScale(0.5);
	// The number jumps to 1.25, settles at 1, then rises by 50 in 34/60 seconds. Its fade waits
	// 28/60 and takes 0.1, that is 6/60, and so ends with the rise.
	number->run(sequence({scaleTo(10.0 / 60, 1.25), scaleTo(7.0 / 60, 1),
						  together({moveBy(34.0 / 60, {0, 50}), sequence({delay(28.0 / 60), fadeOut(0.1)})}), removeSelf()}));
	child("textContainer")->addChild(number);
}

// --- chests

// A segment is empty: its chest opens, beside whatever goes on. The rewards of a blow end with those of its first segment. Heroes
// who fight by themselves don't wait for the player: what he hasn't seen by the next chest is shown with what that one holds.
void DuelBattleView::openChest(int64_t powerIdx, const Value &rewards)
{
	auto duel = DuelBattle::current();
	if (!duel || !DuelRead::rival_get_duelReward(duelID_, powerIdx))
		return;
	if (rewards.empty()) // nobody has told what it held
		return showChest(powerIdx + 1);
	auto last = int64_t(rewards.size());
	// The entry is taken from the end and then removed, so the next chest of the same blow reads
	// the one before it: with rewards {A, B} and segments 3 and 4 emptied, 3 gives B and 4 gives
	// A.
	spoils_.push_back(ItemInfo::from(rewards.at(last)));
	Value(rewards).remove(last);
	// playAside ends a show that still runs. spoils_ belongs to the view and not to that flow, so
	// things the player hasn't closed the box on are carried into the new one.
	duel->playAside(flow(this, &DuelBattleView::chestShow, powerIdx));
}

// What it held is shown, and flies into the bag; the next segment's chest takes its place.
Flow<> DuelBattleView::chestShow(Context &c, int64_t powerIdx)
{
	constexpr double fall = 0.8; // is seen before a box covers it
	co_await g_t::delay(fall);
	showChest(powerIdx + 1);
	auto box = gUIMgr->showBox<GetItemViewNew>({.itemList = spoils_, .hideBlurScreenBG = true});
	co_await c.call("box", box->closed());
	// The list is emptied only when the box has closed; a flow ended before that leaves it for the
	// next chest. openChest adds a thing before it starts this flow, so back() below has something
	// to return.
	std::vector<ItemInfo> things = std::exchange(spoils_, {});
	Ref<Node> bag = child("nodeBag"), chest = child("iconChest"), flying = loadLayout("duelSpoil");
	childOf<Sprite>(*flying, "icon")->setSpriteFrame(ResourceHelper::GetResourceImg(things.back()), false);
	child("nodeChest")->addChild(flying);
	flying->setPosition(chest->getPosition());
	flying->setCascadeOpacityEnabledEx(true);
	Ref<Action> rock = sequence({rotateTo(0.14, 12), rotateTo(0.14, 0), rotateTo(0.14, 12), rotateTo(0.14, 0)});
	// flying is a child of nodeChest, so the bag's middle is taken to world coordinates and back
	// into nodeChest's before moveTo can use it.
	Point goal = child("nodeChest")->toNode(bag->toWorld({bag->getContentSize().width / 2, bag->getContentSize().height / 2}));
	// The flight lasts from 0.4 to 1.4 seconds and the fade from 1.2 to 1.4, so the thing vanishes
	// as it reaches the bag.
	flying->run(together({rock, sequence({scaleTo(0.34, 1.3), scaleTo(0.2, 1)}), sequence({delay(0.4), moveTo(1, goal)}),
						  sequence({delay(1.2), fadeOut(0.2), removeSelf()})}));
	bag->stopAllActions();
	bag->setOpacity(0);
	bag->run(sequence({engine::show(), delay(0.6), fadeTo(0.3, 217), delay(0.6), fadeOut(0.24), hide()}));
	// The icon has shown the next segment's chest since before the box; it starts from nothing and
	// grows only after 0.6 seconds, when the flying thing is on its way.
	chest->setScale(0);
	chest->run(sequence({delay(0.6), scaleTo(0.4, 1)}));
	co_await g_t::delay(1.8);
}

} // namespace game
