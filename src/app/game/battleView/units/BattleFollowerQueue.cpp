/*
 * Keeps a unit's followers as records, each paired with a small icon node, and lays the nodes out
 * as a centred row. New followers join at the back, while removal and health updates act on the
 * front one. The record is what counts: a node is filled from it by init, again after each health
 * change, and getFollowerList hands the records out. Whatever alters the number of followers must
 * end in updateFollowerViews.
 */
#include "app/game/battleView/units/BattleFollowerQueue.h"

#include "app/common/helpers/numberTexts.h"
#include "app/common/read/skillRead.h"
#include "app/game/battleView/boxes/CommonBarQuestNew.h"
#include "app/game/commonView/effects/colorFlash.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Layouts.h"
#include "engine/node/Actions.h"
#include "engine/node/Director.h"
#include "engine/text/Label.h"
#include "engine/widget/ProgressBar.h"

namespace game {

constexpr double followerScale = 0.5, followerWidth = 25;
constexpr int tag_idle = 100001, tag_attack = 100002;

void BattleFollowerNode::init(const Value &follower, bool showsHealth)
{
	int64_t hp = follower["hp"].toWhole(), most = follower["hpMax"].toWhole();
	child<Sprite>("imgFollowerIcon")
		->setSpriteFrame(skillRead::getSkillFollowerShowIconRes(follower["followerID"].toInt()), false);
	// A record without a maximum gives an empty bar instead of a division by zero.
	child("progressFollowerHP")
		->as<CommonBarQuestNew>()
		->setBarPercent(most > 0 ? static_cast<double>(hp) / static_cast<double>(most) : 0);
	child("labFollowerHP")->setVisible(showsHealth);
	child<Label>("labFollowerHP")->setString(groupThousands(hp) + "/" + groupThousands(most));
}

void BattleFollowerNode::playFollowerShow()
{
	constexpr double hold = 1 / 60.0, fade = 0.25;
	for (const char *part : {"imgFollowerIcon", "progressFollowerHP"})
		playColorFlash(*child(part), {}, hold, fade);
	auto avatar = child("nodeAvatar");
	avatar->stopActionByTag(tag_idle);
	// The hop waits until the flash has faded, a little over a quarter of a second, and then goes
	// on until its tag is stopped.
	avatar->run(sequence({delay(hold + fade), call([avatar = avatar.get()] {
							  avatar->run(forever(sequence({moveTo(0.3, {0, 4}), moveTo(0.3, {0, 0})})), tag_idle);
						  })}));
}

void BattleFollowerNode::playAttackAnim()
{
	// The blow goes towards the middle of the screen: at y 700 on a screen 1000 high it dips by
	// 30, at y 300 it rises by 30.
	double up = node.toWorld({}).y > director().screen().size.height / 2 ? -30 : 30;
	auto content = child("nodeContent");
	content->stopActionByTag(tag_attack);
	content->setPosition(0, 0);
	content->setScale(1);
	content->run(
		together({sequence({moveTo(0.1, {0, up}), moveTo(0.1, {0, 0})}), sequence({scaleTo(0.1, 1.3), scaleTo(0.1, 1)})}),
		tag_attack);
}

void BattleFollowerQueue::enqueueFollowers(const Value &newFollowers)
{
	for (const Value &given : newFollowers.items()) {
		// The copy keeps hpMax out of the caller's record. Whatever health a follower joins with
		// counts as full.
		Value follower = given.clone();
		follower.set("hpMax", follower["hp"]);
		Ref<Node> made = loadLayout("BattleFollowerNode");
		made->setScale(followerScale);
		node.addChild(made, 0, "nodeFollower");
		followers_.push_back({follower, made->as<BattleFollowerNode>()});
		followers_.back().node->init(follower);
		followers_.back().node->playFollowerShow();
	}
	updateFollowerViews();
}

void BattleFollowerQueue::dequeueFollowers(int removeNum)
{
	for (; removeNum > 0 && !followers_.empty(); removeNum--) {
		followers_.front().node->node.removeFromParent();
		followers_.pop_front();
	}
	updateFollowerViews();
}

void BattleFollowerQueue::followerTopHPSync(int64_t hp)
{
	if (followers_.empty())
		return;
	// hpMax stays as it was on joining, so 120 left of 300 fills the bar to 0.4.
	followers_.front().data.set("hp", hp);
	followers_.front().node->init(followers_.front().data);
}

void BattleFollowerQueue::followerAttack(int index)
{
	if (index >= 1 && index <= static_cast<int>(followers_.size()))
		followers_[static_cast<size_t>(index) - 1].node->playAttackAnim();
}

Value BattleFollowerQueue::getFollowerList() const
{
	Value list = Value::list();
	for (auto &follower : followers_)
		list.push(follower.data);
	return list;
}

void BattleFollowerQueue::updateFollowerViews()
{
	// Three followers start at -37.5 and stand at -25, 0 and 25.
	double x = -followerWidth * static_cast<double>(followers_.size()) / 2;
	for (auto &follower : followers_) {
		follower.node->node.setPosition(x + followerWidth / 2, 0);
		x += followerWidth;
	}
}

} // namespace game
