/*
 * Fills nodes with a hero's post, knowledge and head, and animates the knowledge that a finished
 * book has brought. The show functions ask the controllers at each call and keep nothing, so
 * calling them again refreshes the nodes. RewardCell does hold state: init() works out the
 * percentages before and after the gain and draws the first, and runAnimation() moves the bar to
 * the second, so init() has to come first.
 */
#include "app/game/commonView/heads/knowledge.h"

#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/heroRead.h"
#include "app/common/read/resourceRead.h"
#include "app/game/commonView/heads/heroHeadBox.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/heroCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/CouncilCtrl.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"
#include "engine/widget/ProgressBar.h"

namespace game::academy {

static double percent(int64_t part, int64_t whole)
{
	// An empty span gives 0 instead of a division by zero; the result isn't clamped.
	return whole > 0 ? 100.0 * static_cast<double>(part) / static_cast<double>(whole) : 0;
}

Value whyNobodyLearns()
{
	std::vector<HeroPtr> heroes = ctrl<heroCtrl>().getHeroArray();
	if (heroes.empty())
		return i18nt(220024);
	// all_of is true for an empty list, so the case without heroes has to be settled above.
	bool knowsAll =
		std::ranges::all_of(heroes, [](const HeroPtr &hero) { return ctrl<CouncilCtrl>().isReachingMax(hero->getHeroID()); });
	return i18nt(knowsAll ? Value("all_know") : 770020);
}

void showPost(const View &on, int heroID)
{
	const CouncilCtrl &council = ctrl<CouncilCtrl>();
	Value post = council.getPositionCfgForId(council.getMinisterPositionLv(heroID));
	Ref<Sprite> badge = on.child<Sprite>("imgBase");
	badge->setVisible(bool(post));
	if (post)
		badge->setSpriteFrame(resourceRead::getIcon(post["positionIcon"].toWhole()), false);
}

void showPostPlate(const View &on, int heroID)
{
	const CouncilCtrl &council = ctrl<CouncilCtrl>();
	Value post = council.getPositionCfgForId(council.getMinisterPositionLv(heroID));
	on.child<Sprite>("bgName")->setSpriteFrame(post ? resourceRead::getIcon(post["positionFrame"].toWhole()) : "bg_tip_01",
											   false);
}

void showKnowledge(const View &on, int heroID)
{
	auto minister = ctrl<CouncilCtrl>().getHeroDataForId(heroID);
	if (!minister)
		return;
	using CouncilConfig::HeroOptType;
	bool isMax = minister->optType == HeroOptType::MAX;
	on.child("imgFull")->setVisible(isMax || minister->optType == HeroOptType::UPGRADE);
	Ref<Label> text = on.child<Label>("labKnowledge");
	if (isMax) {
		on.child<ProgressBar>("progressBar")->setPercent(100);
		setLocalString(text, i18nt(831009));
		return;
	}
	// Both are counted from curKnowledgeNeed on: with heroLv 1500, curKnowledgeNeed 1000 and
	// knowledgeNeed 3000 the hero has 500 of 2000, and the bar stands at 25.
	int64_t has = minister->heroLv - minister->curKnowledgeNeed, need = minister->knowledgeNeed - minister->curKnowledgeNeed;
	on.child<ProgressBar>("progressBar")->setPercent(percent(has, need));
	text->setString(groupThousands(has) + "/" + groupThousands(need));
	text->setScale(std::max(has, need) >= 1000 ? 0.8 : 1);
}

void showHead(const View &on, int heroID)
{
	int faction = heroRead::getTemplateCfg(heroID)["faction"].toInt();
	on.child<Sprite>("colorHero")->setSpriteFrame(heroRead::getHeroFrameSColor(faction), false);
	on.child<Sprite>("frameHero")->setSpriteFrame(heroRead::getHeroFrameS(faction), false);
	std::string head = resourceRead::getAvatarHeadL(ctrl<heroCtrl>().getHeroAvatarID(heroID));
	on.child<Sprite>("imgHero")->setSpriteFrame(head.empty() ? "bg_hero_07.png" : head, false);
	opensOwnHero(*on.child<Button>("btnHero"), heroID);
}

// --- a finished book

void RewardCell::init(const AcademyCtrl::Over &over, int)
{
	// A refilled cell may still be growing for its former record, and that schedule would
	// overwrite the new bar.
	node.unschedule(std::exchange(growing_, 0));
	showPost(*this, over.heroID);
	// Equal values make runAnimation() do nothing, which stays so for a hero who is gone or has no
	// further post.
	before_ = now_ = 100;
	if (!ctrl<heroCtrl>().isHeroHas(over.heroID))
		return;
	showHead(*this, over.heroID);
	setLocalString(child<Label>("labelHeroName"), i18nt(heroRead::getHeroName(over.heroID)));
	child<Label>("labknowledge")->setString("+" + groupThousands(over.knowledge));

	const CouncilCtrl &council = ctrl<CouncilCtrl>();
	int post = council.getMinisterPositionLv(over.heroID);
	Ref<ProgressBar> bar = child<ProgressBar>("barTime");
	if (Value next = council.getPositionCfgForId(post + 1)) {
		int64_t base = council.getPositionCfgForId(post)["knowledgeNeed"].toWhole(),
				span = next["knowledgeNeed"].toWhole() - base;
		// The council's level is taken to include the gain already. With a base of 1000, the next
		// post at 3000, a level of 1500 and a gain of 200, the bar goes from 15 to 25.
		int64_t now = council.getMinisterLevel(over.heroID) - base;
		before_ = percent(now - over.knowledge, span);
		now_ = percent(now, span);
	} else {
		bar->loadTexture("progressbar_line_public_02.png");
	}
	bar->setPercent(before_);
}

void RewardCell::runAnimation()
{
	static constexpr double seconds = 0.3;
	if (before_ == now_)
		return;
	node.unschedule(growing_);
	growing_ = node.schedule([this, passed = 0.0](double step) mutable {
		// The last step is cut to the full time, so the bar ends exactly at now_. From 15 to 25 it
		// stands at 20 after 0.15 seconds.
		passed = std::min(seconds, passed + step);
		child<ProgressBar>("barTime")->setPercent(before_ + (now_ - before_) * passed / seconds);
		if (passed >= seconds)
			node.unschedule(std::exchange(growing_, 0));
	});
}

} // namespace game::academy
