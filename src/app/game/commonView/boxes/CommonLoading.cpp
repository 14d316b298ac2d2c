/*
 * Covers the game with a black veil and a turning spinner while something is awaited. onInit() can
 * run again on a view that is already up: it takes the new parameters but lets a fade that has
 * begun go on. close() and onDestroy() both go through rest(), which ends the animation and hands
 * the turning back to the download box. The view is kept in the cache, so its state has to be put
 * back there for the next showing.
 */
#include "app/game/commonView/boxes/CommonLoading.h"

#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/ui/UIMgr.h"
#include "app/constdef/LoadingDef.h"
#include "app/game/commonView/boxes/CommonDownloadView.h"
#include "engine/draw/ColorLayer.h"
#include "engine/node/Actions.h"
#include "engine/node/Director.h"

namespace game {

const Screen<CommonLoading> commonLoadingScreen{"CommonLoading"};

LoadingParam LoadingParam::from(const Value &data)
{
	LoadingParam param;
	param.tag = data["tag"].toText(param.tag);
	param.innerDelay = data["innerDelay"].toReal();
	param.startOpacity = data["startOpacity"].toReal();
	param.loadingMsg = data["loadingMsg"];
	param.showEmpty = data["showEmpty"].toBool();
	param.timeOut = data["timeOut"].toReal();
	param.exInfo = data["exInfo"].toText();
	return param;
}

CommonLoading::CommonLoading(Node &layout) : basePanel(layout)
{
	setCache(true, UIMgr::TIME_FOREVER);
	setIsHidePrePanel(false);
	nodeMain->setCascadeOpacityEnabledEx(true);
	nodeColorBG->setCascadeOpacityEnabled(true);
	setLocalString(lab_loading, i18nt(611041));

	// Of 255, so the veil is 70% black once nodeColorBG is fully opaque. The parent's opacity
	// cascades onto it: fading nodeColorBG fades the veil from nothing up to that 70%.
	constexpr double veil = 178.5;
	auto mask = make<ColorLayer>(Color{0, 0, 0}, Size());
	mask->setOpacity(veil);
	nodeColorBG->addChild(mask, 0, "colorMask");
}

// The window may have grown since this view was last shown.
void CommonLoading::coverScreen() const
{
	constexpr double beyondScreen = 200;
	// A screen of 1000 x 600 gives a mask of 1200 x 800 at (-600, -400): centred on its parent's
	// origin, with 100 to spare on each side.
	Size seen = director().screen().realSize, whole{seen.width + beyondScreen, seen.height + beyondScreen};
	auto mask = child("colorMask");
	mask->setContentSize(whole);
	mask->setPosition(-whole.width / 2, -whole.height / 2);
}

void CommonLoading::onInit(const Args &param)
{
	param_ = param;
	coverScreen();
	nodeMain->setVisible(!param.showEmpty);
	// Without a delay the parts are opaque at once, even in the middle of a fade. With one, only
	// the first call since rest() starts the fade; later ones leave it alone, or each new request
	// would put off the spinner again. A delay of 2 shows nothing but a veil at startOpacity for 2
	// seconds, and everything in full at 2.5.
	if (param.innerDelay <= 0 || !std::exchange(isFading_, true))
		for (auto &part : {nodeMain, nodeColorBG}) { // a quick answer leaves nothing to be seen, not even a flicker of the veil
			part->stopAllActions();
			part->setOpacity(param.innerDelay <= 0 ? 255 : part == nodeColorBG ? param.startOpacity : 0);
			if (param.innerDelay > 0)
				part->run(sequence({delay(param.innerDelay), fadeTo(0.5, 255)}));
		}
	showText();
	icon->setPositionY(40);
	icon->stopAllActions();
	icon->run(forever(rotateBy(1, 360)));
	showOtherSpinner(false);
}

void CommonLoading::showText()
{
	const Value &text = param_.loadingMsg;
	// These two tags have texts of their own, which win over loadingMsg. A number is looked up as
	// a text's id, anything else is shown as given, and without either the label is hidden.
	Value id = param_.tag == LoadingDef::Tag::Connect    ? Value(611041)
			   : param_.tag == LoadingDef::Tag::Matching ? Value(490114)
														 : text;
	lab_loading->setVisible(bool(id));
	if (id)
		setLocalString(lab_loading, id.isNumber() ? i18nt(id) : id);
}

// Only one spinner turns: that of the downloads waits meanwhile.
void CommonLoading::showOtherSpinner(bool shown) const
{
	if (!gUIMgr)
		return;
	if (auto download = gUIMgr->get<CommonDownloadView>())
		shown ? download->showIcon() : download->hideIcon();
}

void CommonLoading::rest()
{
	// Left true, it would keep the next onInit() with a delay from starting its fade, and the view
	// would come up with the opacity it had last.
	isFading_ = false;
	icon->stopAllActions();
	showOtherSpinner(true);
}

void CommonLoading::onDestroy(bool, bool)
{
	rest();
}

void CommonLoading::close()
{
	rest();
	node.removeFromParent();
}

} // namespace game
