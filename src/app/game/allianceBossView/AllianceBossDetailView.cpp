/*
 * Three screens about the alliance's boss: a box with the essentials, a ranking of damage, and a
 * full screen with his figure, from which the battle is prepared. They share the state in
 * AllianceBossCtrl and keep almost nothing themselves. Each draws at once from what the controller
 * has, sends a request, and draws again when a message reports new data. The screens open one
 * another by the names registered here, so those names have to stay the same as in the calls.
 */
#include "app/common/helpers/TimeTools.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/allianceBossRead.h"
#include "app/common/read/monsterStateRead.h"
#include "app/common/read/skillRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/touchPanel.h"
#include "app/constdef/ChapterDef.h"
#include "app/constdef/introduceDef.h"
#include "app/game/commonView/alliance/bossWidgets.h"
#include "app/game/commonView/boxes/nodeTips.h"
#include "app/game/commonView/figures/BattleWorld.h"
#include "app/game/commonView/figures/gameUnitViews.h"
#include "app/game/commonView/items/CommonItemView.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "app/game/mainBars/topBarPanel.h"
#include "engine/draw/Sprite.h"
#include "engine/widget/Button.h"
#include "server/AllianceEnum.h"
#include "server/BattleEnum.h"
#include "server/ResourceEnum.h"

#include <algorithm>

// The raid boss: at a glance, and as he stands before his attackers.
namespace game {

namespace {

AllianceBossCtrl &data()
{
	return ctrl<AllianceBossCtrl>();
}

// From the hall: who is there, how long, and who has struck him most.
class AllianceBossInfoView : public touchPanel {
public:
	explicit AllianceBossInfoView(Node &layout) : touchPanel(layout)
	{
		child<Button>("btnChallenge")->setClickCallback([] { // the way back leads here again
			gUIMgr->setNextDelayHideTime(0);
			gUIMgr->show("AllianceBossDetailView");
		});
		child<Button>("btnDamageRank")->setClickCallback([] { gUIMgr->showBox("AllianceBossRankView"); });
	}

private:
	// The view is filled before the request goes out, so nobody looks at an empty box while the
	// answer is on its way. The answer arrives through the messages below.
	void onShow(bool) override
	{
		updateView();
		data().req_allianceBossInfoReq(true, false);
	}
	void onMessageListener() override
	{
		for (const char *message : {"MESSAGE_ALLIANCE_BOSS_UPDATE_BOSSINFO", "MESSAGE_ALLIANCE_BOSS_UPDATE_STATE"})
			listen(message, [this](const Value &) { updateView(); });
	}
	void updateView()
	{
		const auto &info = data().getBossInfo();
		bool isAttack = data().getBossCanChallenge();
		// Without a boss, or while the state is WAIT, the next one is announced. showBoss() then
		// gets 0 even if an ID is already known.
		bool isToCome = !info.bossID || data().getState() == int(AllianceBossStateEnum::WAIT);
		allianceBoss::showBoss(*this, isToCome ? 0 : info.bossID);
		allianceBoss::showHealth(*this, info.bossID, info.leftHp);
		allianceBoss::showOutcome(*this, info.bossStatus);
		allianceBoss::countDown(*this, "labLeftTime");
		child("nodeNextBossInfo")->setVisible(isToCome);
		child<Sprite>("imgNextBossSceneBG")->setSpriteFrame(allianceBossRead::default_get_NextBossSceneRes(), false);
		child<Sprite>("imgNextBossAvatar")->setSpriteFrame(allianceBossRead::default_get_NextBossAvatarRes(), false);
		// Null when the boss has no rare reward to show; the item view is then hidden and left
		// unfilled.
		Value rare = allianceBossRead::boss_get_rewardRareShow(info.bossID);
		child("nodeBonusChance")->setVisible(bool(rare));
		if (rare)
			child("nodeBonusChance")->find("CommonItemView")->as<CommonItemView>()->init(ItemInfo::from(rare));
		setLocalString(child<Label>("txtTime"), i18nt(isAttack ? 812020 : 812021));
		child("btnChallenge")->setVisible(!isToCome);
		// The button also stays when he can't be attacked, with another text, as the next screen
		// is worth a look even then. Only a boss still to come hides it.
		child<Button>("btnChallenge")->setLocalTitleText(i18nt(isAttack ? 132043 : 381060));
		child("btnDamageRank")->setVisible(!info.topInfo.empty());
		allianceBoss::showDamages(*this, info.topInfo);
	}
};
const Screen<AllianceBossInfoView> infoScreen{"AllianceBossInfoView"};

// All who have struck him.
class AllianceBossRankView : public touchPanel {
public:
	explicit AllianceBossRankView(Node &layout) : touchPanel(layout) {}
	// Shows the ranking known so far and asks for a new one, which the message below puts in its
	// place.
	void onInit(const Args &)
	{
		allianceBoss::showDamages(*this, data().getRankInfo());
		data().req_allianceBossRankReq();
	}

private:
	void onMessageListener() override
	{
		listen("MESSAGE_ALLIANCE_BOSS_RANK", [this](const Value &) { allianceBoss::showDamages(*this, data().getRankInfo()); });
	}
};
const Screen<AllianceBossRankView> rankScreen{"AllianceBossRankView"};

class AttackRow : public View {
public:
	using Record = AllianceBossCtrl::Attack;
	using View::View;
	void init(const Record &attack, int)
	{
		// An attack without a time counts as just now. So does one that seems to lie ahead of the
		// server's clock: at 1000, a time of 1030 gives -30, which is raised to 0.
		int64_t ago = attack.time > 0 ? ctrl<TimeCtrl>().getServerTime() - attack.time : 0;
		child<Label>("labAttackEventTime")->setString(TimeTools::GetRemainTimeAgoStr(double(std::max<int64_t>(0, ago))));
		child<Label>("labAttackEventPlayerName")->setString(attack.nickname);
		child<Label>("labAttackEventDamage")->setString(groupThousands(attack.damage));
	}
};

// The boss himself, with his skills, who has struck him, and the way into the battle.
class AllianceBossDetailView : public topBarPanel {
public:
	// The figure is made in the initializer list, so it exists when the body hangs it into the
	// layout. Later it is only updated for another boss, not made anew.
	explicit AllianceBossDetailView(Node &layout) : topBarPanel(layout), figure_(gameUnitViewsUtils::createAvatarBattleView())
	{
		setTopBarStyle(2, i18nt(810099));
		setTopBarDetail(introduceDef::SystemIntroduceType::ALLIANCEBOSS);
		setTopBarResType({ResourceIDEnum::BOSS_STA});
		child("avatarContainer")->addChild(figure_->getNode());
		child("nodeWorld")->as<BattleWorld>()->showForeground();
		child<Button>("btnChallenge")->setClickCallback([] {
			// The table is put together on the click, so bossID is that of the boss who is there
			// at that moment.
			Value chapter = Value::table({{"sectionID", 0},
										  {"chapterType", ChapterDef::ChapterType::MAIN},
										  {"battleType", BattleTypeEnum::ALLIANCE_BOSS},
										  {"bossID", data().getBossInfo_bossID()}});
			gUIMgr->show("AllianceBossSelectView", Value::table({{"chapterData", chapter}}));
		});
		child<Button>("btnReward")->setClickCallback([] { gUIMgr->showBox("AllianceBossCaptureView"); });
		child<Button>("btnDamageRank")->setClickCallback([] { gUIMgr->showBox("AllianceBossRankView"); });
		child<Button>("btnSkill")->setClickCallback([this] { showSkills(); });
	}

private:
	void onShow(bool) override
	{
		updateView();
		data().req_allianceBossInfoReq(true, true);
	}
	void onMessageListener() override
	{
		for (const char *message : {"MESSAGE_ALLIANCE_BOSS_UPDATE_BOSSINFO", "MESSAGE_ALLIANCE_BOSS_UPDATE_STATE"})
			listen(message, [this](const Value &) { updateView(); });
		// The boss belongs to the alliance, so whoever is put out of it can't stay on this screen.
		listen("MESSAGE_ALLIANCE_KICKEDOUT", [this](const Value &) { closePanel(); });
	}
	// Draws everything again from the controller and can be called as often as messages come. The
	// figure has a fixed order: avatar, upright pose, size, and only then the fall.
	void updateView()
	{
		const auto &info = data().getBossInfo();
		if (info.bossID) {
			child("nodeWorld")->as<BattleWorld>()->showScene(allianceBossRead::boss_get_sceneID(info.bossID), child("Image_bg"));
			gameUnitViewsUtils::updateAvatarBattleView(
				*figure_, monsterStateRead::getMonsterAvatarID(allianceBossRead::boss_get_monsterIDOfBoss(info.bossID)));
			// fitFigure() does nothing while fallen_ is set. If boss 7 lies there and boss 8
			// comes, he first has to stand up, or 8 would keep the size of 7. For the same fallen
			// boss this is skipped, so he isn't raised and felled again.
			if (fallen_ != info.bossID) // another one has come
				showFallen(0);
			fitFigure();
			showFallen(info.bossStatus == AllianceBossStatusEnum::DOWN ? info.bossID : 0);
		}
		allianceBoss::showBoss(*this, info.bossID);
		allianceBoss::showHealth(*this, info.bossID, info.leftHp);
		allianceBoss::showOutcome(*this, info.bossStatus);
		allianceBoss::showDamages(*this, info.topInfo);
		allianceBoss::countDown(*this, "labLeftTime");
		child("btnDamageRank")->setVisible(!info.topInfo.empty());
		child("btnChallenge")->setVisible(data().getBossCanChallenge());
		allianceBoss::countDown(*this, "labNextBossLeftTime");
		child("nodeTime")->setVisible(data().getBossCanChallenge());
		child("nodeNextBoss")->setVisible(data().getIsValidState() && !data().getBossCanChallenge());
		showPassives();
		// A copy, since the controller's list is constant here. The newest attacks come first, and
		// those with equal times keep their order.
		auto attacks = info.recordInfo;
		std::stable_sort(attacks.begin(), attacks.end(), [](auto &a, auto &b) { return a.time > b.time; });
		child("labNoDamageAttackEvent")->setVisible(attacks.empty() && !info.topInfo.empty()); // else the list above says it
		for (const char *title : {"Time", "PlayerName", "Damage"})
			child(std::string("labAttackEventHeader") + title)->setVisible(!attacks.empty());
		// One hidden template serves as the pattern for the rows, and AttackRow::init() fills each
		// from its record.
		child("scrollViewAttackEvent")
			->as<commonAutoScrollList>()
			->updateScrollView(cellsOf<AttackRow>(child("nodeAttackEventItemTemplate"), attacks));
	}
	void showFallen(int bossID) // who has been beaten lies there, turned to stone; 0: he stands
	{
		constexpr double whole = 10; // longer than any fall, which was before anybody came here
		// Stores the new value and compares the old one in a single step. Without a change nothing
		// happens, so a repeated update doesn't start the idle or the death animation over.
		if (std::exchange(fallen_, bossID) == bossID)
			return;
		figure_->getNode()->setPositionY(0);
		figure_->getNode()->setCascadeGrayEnabledEx(true);
		// The number serves as a yes or no: any boss ID turns him grey, and 0 gives him his
		// colours back.
		figure_->getNode()->setGray(bossID);
		if (!bossID)
			return figure_->playAnimIdle();
		figure_->playDeath();
		// Jumps to the end of the death animation, so he is seen lying and not falling.
		figure_->getViewNode()->advance(whole);
		// Lifts him by as much as his drawing reaches below the ground: a lower edge at -40 raises
		// him by 40, one at 5 leaves him at 0. It has to follow advance(), as the lying pose is
		// the one to measure.
		figure_->getNode()->setPositionY(-std::min(0.0, figure_->getViewNode()->getDrawnBox().y)); // lying, he reaches lower
	}
	void onResize() override
	{
		topBarPanel::onResize();
		fitFigure();
	}
	void fitFigure() // as large as the room between his name and the lists lets him be
	{
		constexpr double apart = 32, least = 0.5, most = 2;
		if (fallen_) // he was measured standing
			return;
		Ref<Node> place = child("avatarContainer");
		// Back to scale 1 before measuring, or the previous scale would enter into the new one.
		figure_->setExtraScale(1);
		Rect box = figure_->getViewBoundingBox();
		// The room upwards ends at the name, converted into the coordinates of the figure's
		// container, less a margin of 32. Across it is the screen's width less that margin on both
		// sides.
		double high = place->toNode(child("boss")->toWorld({})).y - apart, wide = node.getContentSize().width - 2 * apart;
		// The tighter direction decides. With 600 by 600 of room and a box 300 wide and 400 high,
		// the choices are 2 and 1.5, so 1.5 is taken. The result stays between 0.5 and 2, and an
		// empty box leaves the scale at 1.
		if (box.width > 0 && box.top() > 0)
			figure_->setExtraScale(std::max(least, std::min({wide / box.width, high / box.top(), most})));
	}
	static Value monster()
	{
		return monsterStateRead::getCfg(allianceBossRead::boss_get_monsterIDOfBoss(data().getBossInfo_bossID()));
	}
	// A passive skill can carry several buffs, so the signs are collected first and the row is
	// then brought to their number. The children are cast to Sprite unchecked, so the row's
	// pattern has to be one.
	void showPassives() // what always lies on him, a sign each
	{
		std::vector<std::string> signs;
		for (const Value &passive : monster()["skillPassive"].items())
			for (const Value &buff : skillRead::getSkillPassiveBuffs(passive.toInt()).items())
				signs.push_back(skillRead::getSkillBuffIconRes(buff.toInt()));
		Ref<Node> row = child("layoutBuff");
		UIUtil::showLimitedNumberNode(*row, int(signs.size()));
		for (size_t i = 0; i < signs.size(); i++)
			static_cast<Sprite &>(*row->getChildren()[i]).setSpriteFrame(signs[i], false);
	}
	void showSkills() // what he can do, in numbers
	{
		// The local value hides the method of the same name, so the table is read once for all
		// skills below.
		Value monster = this->monster();
		std::vector<Value> lines;
		// An active skill gives two lines, its name and its text; a passive one gives just a text
		// for each buff. Those without a text are left out, name included. The attack value goes
		// along for the numbers in the texts.
		for (const Value &skill : monster["skillActive"].items())
			if (Value text = skillRead::getSkillActiveShowDesc(skill.toInt(), monster["attack"].toWhole())) {
				lines.push_back(i18nt(skillRead::getSkillActiveName(skill.toInt())));
				lines.push_back(text);
			}
		for (const Value &passive : monster["skillPassive"].items())
			for (const Value &buff : skillRead::getSkillPassiveBuffs(passive.toInt()).items())
				if (Value text = skillRead::getSkillBuffShowDesc(buff.toInt(), monster["attack"].toWhole()))
					lines.push_back(text);
		// With nothing to tell, no empty tip is opened.
		if (!lines.empty())
			UIUtil::showDesListTip(lines, *child("btnSkill"));
	}
	ViewRef<gameUnitBaseView> figure_;
	// The boss whose fall is shown, or 0 while the figure stands. Just showFallen() changes it,
	// and fitFigure() relies on it.
	int fallen_ = 0;
};
// Registered under the name that the button in AllianceBossInfoView passes to show().
const Screen<AllianceBossDetailView> detailScreen{"AllianceBossDetailView"};

} // namespace

} // namespace game
