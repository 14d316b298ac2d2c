/*
 * Shows one minister in two states: the present post beside the next one, or the post just reached
 * together with a remark. btnPromote merely sends a request; MESSAGE_COUNCIL_DATA_UPGRADE then
 * switches to the result, and btnReturn leads back to the posts for a further step. update()
 * chooses the state, and showKnowledge() afterwards sets the texts and buttons that depend on it.
 * postBefore_ carries the earlier post across the request, so that the result can mark what has
 * changed.
 */
#include "app/game/council/CouncilPromotedView.h"

#include "app/common/helpers/animations.h"
#include "app/common/helpers/attributes.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/heroRead.h"
#include "app/common/read/resourceRead.h"
#include "app/game/commonView/boxes/progressTips.h"
#include "app/game/commonView/figures/CommonTalk.h"
#include "app/game/commonView/heads/knowledge.h"
#include "app/game/council/CouncilHeroItem.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/heroCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/CouncilCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/KingdomPowerCtrl.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "server/PlayerEnum.h"

namespace game {

const Screen<CouncilPromotedView> councilPromotedViewScreen{"CouncilUpView", "CouncilPromotedView"};

using CouncilConfig::HeroOptType;

CouncilPromotedView::CouncilPromotedView(Node &layout) : touchPanel(layout)
{
	child<Button>("btnPromote")
		->setClickCallback(
			[this] {
				if (CouncilHeroItem::checkUp(heroID_))
					ctrl<CouncilCtrl>().requirePositionLvUp(heroID_);
			},
			"sound_council_appointment");
	child<Button>("btnConfirm")->setLocalTitleText(i18nt("common_close"));
	child<Button>("btnConfirm")->setClickCallback([this] { closePanel(); });
	child<Button>("btnAdd")->setClickCallback([this] { CouncilHeroItem::onKnowledgeAdd(heroID_); });
	child<Button>("btnReturn")->setClickCallback([this] { update(false); });
	// The figure is made once with the view; onInit then gives it the avatar of the hero at hand.
	figure_ = gameUnitViewsUtils::createAvatarPalaceView();
	figure_->setExtraScale(0.5);
	child("nodeFigure")->addChild(figure_->getNode());
}

void CouncilPromotedView::onInit(const Args &args)
{
	heroID_ = args.heroID;
	ctrl<KingdomPowerCtrl>().keepRecord(); // he may rise by several posts here
	// Has to be read before a request goes out, because after a promotion the controller reports
	// the new post.
	postBefore_ = ctrl<CouncilCtrl>().getMinisterPositionLv(heroID_);
	gameUnitViewsUtils::updateAvatarPalaceView(*figure_, ctrl<heroCtrl>().getHeroAvatarID(heroID_));
	setLocalString(child<Label>("txtTitle"), i18nt(heroRead::getHeroName(heroID_)));
	update(ctrl<CouncilCtrl>().getMinisterOptType(heroID_) == HeroOptType::MAX);
}

void CouncilPromotedView::onMessageListener()
{
	listen("MESSAGE_COUNCIL_DATA_UPGRADE", [this](const Value &message) {
		if (message["heroID"] != heroID_)
			return;
		// Drawn while postBefore_ still holds the old post; if that were renewed first, the
		// comparison would find no difference. It is renewed at the end, so a second promotion is
		// compared with this one.
		update(true);
		ZadaDPlayCreatorAnim(*this, {.layout = "lv15007", .addToObj = child("nodeEffect"), .isAutoRemove = true});
		speak();
		postBefore_ = ctrl<CouncilCtrl>().getMinisterPositionLv(heroID_);
	});
	listen("MESSAGE_COUNCIL_DATA_UPDATE_ONE", [this](const Value &message) {
		if (message["ministerID"] != heroID_)
			return;
		// update(false) would replace the result with the posts, so while a result is open the
		// knowledge alone is refreshed.
		if (child("nodeResult")->isVisible())
			showKnowledge();
		else
			update(false);
	});
}

void CouncilPromotedView::onExitPanel()
{
	ZadaDShowKingdomPowerTip({KingdomPowerEnum::COUNCIL, KingdomPowerEnum::HERO});
}

void CouncilPromotedView::update(bool isUp)
{
	bool isMax = ctrl<CouncilCtrl>().getMinisterOptType(heroID_) == HeroOptType::MAX;
	isUp |= isMax; // there is no next post to show
	// Must be set before showKnowledge(), which reads the visibility of nodeResult to choose the
	// subtitle.
	child("nodeResult")->setVisible(isUp);
	child("nodePosts")->setVisible(!isUp);
	child("btnReturn")->setVisible(isUp && !isMax);
	setLocalString(child<Label>("txtQuit"), i18nt(isUp && !isMax ? 813077 : 440008)); // a tap beside it turns to the next post
	isUp ? showResult() : showPosts();
	showKnowledge();
}

void CouncilPromotedView::showKnowledge()
{
	auto minister = ctrl<CouncilCtrl>().getHeroDataForId(heroID_);
	// Without data for the hero, the subtitle, buttons and knowledge keep the state they had.
	if (!minister)
		return;
	bool isMax = minister->optType == HeroOptType::MAX, canRise = minister->optType == HeroOptType::UPGRADE;
	academy::showKnowledge(*this, heroID_);
	bool isResult = child("nodeResult")->isVisible();
	setLocalString(child<Label>("labSubTitle"), i18nt(isMax ? 220027 : isResult ? 570073 : 570051));
	child("nodeKnowledge")->setVisible(!isMax);
	child("rowMost")->setVisible(isMax);
	child("btnAdd")->setVisible(!ctrl<CouncilCtrl>().isReachingMax(heroID_));
	// The two buttons exclude each other: promoting is offered in state UPGRADE, closing
	// otherwise.
	child("btnPromote")->setVisible(canRise);
	child("btnConfirm")->setVisible(!canRise);
	child<Button>("btnPromote")->setLocalTitleText(i18nt(minister->classLv == 0 ? 570034 : 570035));
}

// A post's badge, name, and what it adds to attack, defence and health; better than another one's in green.
static void showPost(Node &on, int post, int comparedTo)
{
	Value row = ctrl<CouncilCtrl>().getPositionCfgForId(post);
	on.find("imgPost")->setVisible(bool(row));
	if (row)
		on.find<Sprite>("imgPost")->setSpriteFrame(resourceRead::getIcon(row["positionIcon"].toWhole()), false);
	setLocalString(on.find<Label>("labPost"), i18nt(row ? row["positionName"] : Value(570004)));
	auto added = AttributeFormater::formatAttrByAttrList(row["attributeAdd"]);
	auto before = AttributeFormater::formatAttrByAttrList(ctrl<CouncilCtrl>().getPositionCfgForId(comparedTo)["attributeAdd"]);
	// Attributes are paired by position, so the configs of both posts must list them in the same
	// order. A missing one counts as "0", and a fourth would be ignored.
	for (size_t i = 0; i < 3; i++) {
		auto value = on.find<Label>("labValue" + std::to_string(i + 1));
		std::string shown = i < added.size() ? added[i].value : "0", former = i < before.size() ? before[i].value : "0";
		setLocalString(value, i18nt(132056, {{"attr", shown}}));
		// Green takes a higher post and a different text, such as "12" after "8". The texts aren't
		// compared as numbers, so this relies on a higher post giving no less.
		value->setTextColor(post > comparedTo && shown != former ? Color{31, 102, 30} : Color{92, 62, 40});
	}
}

void CouncilPromotedView::showPosts()
{
	int post = ctrl<CouncilCtrl>().getMinisterPositionLv(heroID_);
	// Compared with itself, so the present post stays in the plain colour.
	showPost(*child("postNow"), post, post);
	// The ladder ends where post + 1 has no config; the right-hand side is then hidden.
	bool hasNext = bool(ctrl<CouncilCtrl>().getPositionCfgForId(post + 1));
	child("postNext")->setVisible(hasNext);
	if (hasNext)
		showPost(*child("postNext"), post + 1, post);
}

void CouncilPromotedView::showResult()
{
	// When the view opens on a minister at the top, postBefore_ equals the present post and no
	// value turns green.
	showPost(*child("postReached"), ctrl<CouncilCtrl>().getMinisterPositionLv(heroID_), postBefore_);
}

void CouncilPromotedView::speak()
{
	constexpr int firstWords = 5;
	constexpr double besideHead = 190; // the widest text with room at the minister's side
	// The level is already the new one here, so reaching MILITARY1 brings the words for an
	// appointment and other posts those for a promotion.
	bool isFirst = ctrl<CouncilCtrl>().getMinisterPositionLv(heroID_) == CouncilConfig::CouncilType::MILITARY1;
	Ref<Node> place = child("nodeTalk");
	// Clears the previous remark, or a second promotion would put one speech bubble on top of
	// another.
	place->removeAllChildren();
	auto talk = CommonTalk::create();
	place->addChild(Ref<Node>(&talk->node));
	std::string line = isFirst ? "council_appointed_" : "council_promoted_";
	// The remainder runs from 0 to 4, so both kinds of line need texts numbered 1 to 5. Hero 1007
	// gets 1007 % 5 + 1 = 3, and the same number again at the next promotion.
	talk->updateView({.txt = i18nt(line + std::to_string(heroID_ % firstWords + 1)),
					  .maxW = besideHead,
					  .arrowHDirection = CommonTalk::Horizontal::Left});
}

} // namespace game
