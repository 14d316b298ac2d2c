/*
 * Draws one hero card and starts what a player can do from it: open the promotion screen or spend
 * books of knowledge. updateUI stores the hero and derives the look of the card from the state
 * that CouncilCtrl reports. The click handlers read the stored hero when they run, so one card can
 * serve different heroes in turn. The static checkUp and onKnowledgeAdd need no card, which lets
 * CouncilPromotedView share them.
 */
#include "app/game/council/CouncilHeroItem.h"

#include "app/common/button/HintButton.h"
#include "app/common/developer.h"
#include "app/common/helpers/animations.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/councilRead.h"
#include "app/common/read/heroRead.h"
#include "app/common/read/resourceRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/HintDef.h"
#include "app/game/commonView/heads/knowledge.h"
#include "app/game/commonView/items/CommonItemUseView.h"
#include "app/game/commonView/items/purchase.h"
#include "app/game/council/CouncilPromotedView.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/heroCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/InsufficientTipsCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/PlayerBagCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/AcademyCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/CouncilCtrl.h"
#include "engine/draw/Sprite.h"
#include "engine/node/Actions.h"
#include "engine/text/Label.h"

namespace game {

using CouncilConfig::HeroOptType;

CouncilHeroItem::CouncilHeroItem(Node &cell) : baseView(cell)
{
	auto button = child<Button>("btnTouch");
	button->setSwallowTouches(false);
	button->setClickCallback([this] { open(); });
	HintButton::extend(button, gHintType::COUNCIL_MINISTER);
	child<Button>("btnAdd")->setClickCallback([this] { onKnowledgeAdd(heroID_); });
	Ref<Node> frame = child("bgUpgrade"); // of who can rise
	// Made once and hung on bgUpgrade, so it shows and hides with that frame and updateUI needn't
	// start it again.
	Ref<Node> light =
		ZadaDPlayCreatorAnim(*this, {.layout = "effect_ui_council_appoint_back", .addToObj = frame, .loop = true}).node;
	light->setPosition(frame->getContentSize().width / 2, frame->getContentSize().height / 2);
	light->setLocalZOrder(-1);
}

void CouncilHeroItem::setScroll(const Ref<ScrollView> &list)
{
	child<Button>("btnTouch")->setCheckScroll(list);
	child<Button>("btnTouch")->setMovableClickDisabled(true);
}

void CouncilHeroItem::updateUI(int heroID)
{
	heroID_ = heroID;
	// The empty look is settled before the return below, since hero 0 has no state, name or
	// portrait to look up.
	child("nodeEmpty")->setVisible(!heroID);
	child("nodeHero")->setVisible(heroID);
	child("btnTouch")->setVisible(heroID); // with its red dot
	child("btnAdd")->setVisible(false);
	if (!heroID)
		return;
	auto &council = ctrl<CouncilCtrl>();
	int state = council.getMinisterOptType(heroID);
	// Leans on the order of HeroOptType: a hero who isn't owned must rank below UPGRADE. open()
	// makes the same comparison.
	bool isOwned = state >= HeroOptType::UPGRADE;
	child<Sprite>("imgHero")->setSpriteFrame(resourceRead::getAvatarMinisterAvatar(ctrl<heroCtrl>().getHeroAvatarID(heroID)));
	child("imgHero")->setGray(!isOwned);
	setLocalString(child<Label>("labelHeroName"), i18nt(heroRead::getHeroName(heroID)));
	child("nameLocked")->setVisible(!isOwned);
	child("bgNormal")->setVisible(state != HeroOptType::UPGRADE);
	child("bgUpgrade")->setVisible(state == HeroOptType::UPGRADE);
	child("nodeKnowledge")->setVisible(isOwned);
	child("btnAdd")->setVisible(isOwned && state != HeroOptType::UPGRADE && !council.isReachingMax(heroID));
	academy::showPost(*this, heroID);
	academy::showPostPlate(*this, heroID);
	developer::showLabel(node, std::to_string(heroID), {60, node.getContentSize().height - 20});
	academy::showKnowledge(*this, heroID);

	Ref<Node> light = child("nodeLight");
	// The card may have shown another hero or post before. Without this the old effect would stay
	// and a new one would pile on top.
	light->removeAllChildren();
	if (state == HeroOptType::UPGRADE && council.getMinisterPositionLv(heroID) > 0) // it turns about the post's badge
		ZadaDPlayCreatorAnim(
			*this, {.layout = CouncilConfig::effectOf(council.getMinisterPositionLv(heroID)), .addToObj = light, .loop = true});
	HintButton &hint = *child("btnTouch")->as<HintButton>();
	hint.setHintConditionParam(heroID);
}

void CouncilHeroItem::updateHeroUpLevel()
{
	constexpr double comes = 0.3;
	// The opacity has to reach the children, or the hero's parts would stay visible during the
	// fade. He waits for 0.3 and fades in over 0.3, so he is fully there at 0.6.
	child("nodeHero")->setCascadeOpacityEnabledEx(true);
	child("nodeHero")->setOpacity(0); // it steps out of the light
	child("nodeHero")->run(sequence({delay(comes), fadeIn(comes)}));
	ZadaDPlayCreatorAnim(*this,
						 {.layout = "effect_ui_academy_offcer_up", .addToObj = child("nodeLevelUp"), .isAutoRemove = true});
	ZadaDPlayCreatorAnim(*this, {.layout = "lv15006", .addToObj = child("nodeRise"), .isAutoRemove = true});
}

void CouncilHeroItem::open()
{
	if (ctrl<CouncilCtrl>().getMinisterOptType(heroID_) < HeroOptType::UPGRADE)
		ZadaDShowMsgTip(i18nt(570015));
	else
		gUIMgr->showBox<CouncilPromotedView>({heroID_});
}

bool CouncilHeroItem::checkUp(int heroID)
{
	// A hero in state MAX gets false without a message; CouncilPromotedView hides its promote
	// button in that state.
	int state = ctrl<CouncilCtrl>().getMinisterOptType(heroID);
	if (state == HeroOptType::NOT_OWNED)
		ZadaDShowMsgTip(i18nt(570015));
	else if (state == HeroOptType::EXP_ING)
		ZadaDShowMsgTip(i18nt(570025));
	return state == HeroOptType::UPGRADE || state == HeroOptType::APPOINT;
}

// As many as the next post wants, up to what the highest one does.
void CouncilHeroItem::onKnowledgeAdd(int heroID)
{
	constexpr int64_t book = 226080001, knowledgeOfBook = 100, mostAtOnce = 50;
	auto &tips = ctrl<InsufficientTipsCtrl>();
	if (!tips.checkCount(InsufficientTipsCtrl::TIPS_ID::KNOWLEDGRE_ITEM, 1))
		return ZadaDShowInsufficientTips(book);
	auto minister = ctrl<CouncilCtrl>().getHeroDataForId(heroID);
	if (!minister)
		return;
	// Rounds up to whole books, with one as the least. With knowledge 250 and a goal of 600 it
	// gives (350 + 99) / 100 = 4. Once the goal is reached the division yields zero or less, and
	// the result is still 1.
	auto books = [&](int64_t upTo) {
		return std::max<int64_t>(1, (upTo - minister->heroLv + knowledgeOfBook - 1) / knowledgeOfBook);
	};
	// Caps both numbers below at the books in the bag and at 50: with three books owned and four
	// wanted, the selection starts at three.
	int64_t owned = std::min(ctrl<PlayerBagCtrl>().getItemNum(book), mostAtOnce);
	// The callback can run after this function has returned, so it copies heroID and fetches the
	// controller again instead of referring to locals.
	showItemUse(ctrl<AcademyCtrl>(),
				{.itemCfgID = book,
				 .btnUseCallback = [heroID](int64_t count) { ctrl<AcademyCtrl>().requestAcademyUseKnowledgeItem(heroID, count); },
				 .initSelectMaxNum = std::min(owned, books(councilRead::getMaxLevelKnowledgeNeed())),
				 .initSelectNum = std::min(owned, books(minister->knowledgeNeed))});
}

} // namespace game
