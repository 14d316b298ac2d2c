/*
 * Shows the minister of one house and keeps him up to date. init() sets the house and fills the
 * piece; after that both dispatch messages lead to the same refresh(), which works out hero,
 * figure and effect text anew. say() is independent of this and hands its lines to the figure,
 * which times them itself.
 */
#include "app/game/commonView/figures/HouseMinister.h"

#include "app/common/helpers/animations.h"
#include "app/common/helpers/direction.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/dispatchRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/heroCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/DispatchCtrl.h"
#include "engine/widget/Button.h"

namespace game {

HouseMinister::HouseMinister(Node &piece) : View(piece)
{
	figure_->setIsFadeInShowAvatar(true, 0.4);
	figure_->enabledClickAnim(true, [this] { figure_->playAnimFullHappy(); });
	figure_->setBtnSwallowTouches(true);
	child("imgMinisterHero")->addChild(figure_->getNode());
	child<Button>("btnDispatch")->setClickCallback([this] {
		// The house is read at the tap, so the callback can be set before init() has named one.
		gUIMgr->showBox("CouncilAttributeBonusView", Value::table({{"systemID", systemID_}}));
	});
	for (const char *changed : {"MESSAGE_HERO_OCCUPATION_DISPATCHHERO", "MESSAGE_HERO_OCCUPATION_UNDISPATCH"})
		listen(*this, changed, [this](const Value &) { refresh(); });
}

void HouseMinister::init(int systemID)
{
	systemID_ = systemID;
	refresh();
}

void HouseMinister::refresh()
{
	auto &dispatch = ctrl<DispatchCtrl>();
	int place = dispatch.getRepresentDispatchType(systemID_);
	// Place 0 means that no place represents the house; its first one is asked instead. If no hero
	// is there either, heroID_ is 0 and the configured minister appears.
	heroID_ = dispatch.getDispatchHero(place ? place : dispatchDefaultConfigRead::getFirstDispatchPos(systemID_));
	int avatar = heroID_ ? ctrl<heroCtrl>().getHeroAvatarID(heroID_)
						 : dispatchDefaultConfigRead::getCfg(systemID_)["defaultMinister"].toInt(101000021);
	// A message that leaves the same person in place doesn't touch the figure.
	if (avatar != figure_->getAvatarID())
		gameUnitViewsUtils::updateAvatarPalaceView(*figure_, avatar);
	Value effect = dispatch.getHouseEffectTxt(systemID_);
	child("btnDispatch")->setVisible(bool(effect));
	if (effect)
		setLocalString(child<Label>("labDispatch"), effect);
	if (heroID_)
		ZadaDPlayCreatorAnim(
			*this, {.layout = "dispatchEffect", .addToObj = child("nodeDispatchEffect"), .addCheck = true, .isAutoRemove = true});
}

void HouseMinister::say(const Value &texts)
{
	// The same list again must not start the talk and its timer anew.
	if (texts.empty() || texts == texts_)
		return;
	texts_ = texts;
	std::vector<Value> lines;
	for (const Value &text : texts.items())
		lines.push_back(i18nt(text));
	// A piece 400 wide leaves 320 for the text.
	double room = node.getContentSize().width - 80; // what is beside a narrow piece stays free
	figure_->enabledClickTalk({.txtList = lines,
							   .pos = {VellDFIsRA() ? -60.0 : 60.0, 362}, // beside his mouth
							   .least = 5,
							   .most = 8,
							   .autoPlay = true,
							   .cdTime = 12,
							   .bubble = {.maxW = room, .arrowHDirection = CommonTalk::Horizontal::Left}});
	// If no bubble is up, the first line comes at once instead of after the 12 seconds;
	// insertTalk() replaces the waiting timer.
	figure_->showTalk();
}

} // namespace game
