#include "app/game/allianceView/AllianceTalk.h"

#include "app/common/helpers/animations.h"
#include "app/common/localized/LocalizedLabel.h"
#include "engine/widget/Button.h"
#include "engine/widget/ScrollView.h"

namespace game::alliance {

namespace {

constexpr double topMargin = 16, bottomMargin = 23, rowHeight = 27;
constexpr int mostRows = 3;

} // namespace

AllianceTalk::AllianceTalk(Node &layout) : View(layout)
{
	node.setVisible(false);
	auto edit = child<Button>("btnEdit"); // it lies over a text that scrolls
	edit->passDrags();
}

void AllianceTalk::updateView(const Value &title, const Value &text)
{
	auto labTitle = child<Label>("labTitle"), labTalk = child<Label>("labTalk");
	auto scroll = child<ScrollView>("scrollView");
	auto ground = child("bgTalk");
	setLocalString(labTitle, title);
	setLocalString(labTalk, text);

	double width = scroll->getContentSize().width, height = labTalk->getContentSize().height;
	double shown = std::min(height, rowHeight * mostRows),
		   whole = shown + topMargin + bottomMargin + labTitle->getContentSize().height;
	ground->setContentSize(ground->getContentSize().width, whole);
	child("btnEdit")->setContentSize(ground->getContentSize());
	scroll->setContentSize(width, shown);
	scroll->setInnerContainerSize({width, height});
	scroll->setTouchEnabled(height > shown);
	labTalk->setPositionY(height);
	labTitle->setPositionY(whole - topMargin);
	child("iconEdit")->setPositionY(whole - topMargin - labTitle->getContentSize().height / 2);
	scroll->jumpToTop();
	node.setVisible(true);
	showAni();
}

void AllianceTalk::updateBtnEditShow(bool mayEdit)
{
	child("btnEdit")->setVisible(mayEdit);
	child("iconEdit")->setVisible(mayEdit);
}

void AllianceTalk::showAni()
{
	ZadaDPlayCreatorAnim(*this, {.target = Ref<Node>(&node)});
}

} // namespace game::alliance
