/*
 * Connects the settings box to the places where its values live; it keeps no copies of its own
 * here. The constructor attaches the handlers, onInit fills in the current state, and the show
 * methods each redraw one part by reading its source again. Buttons change the source first and
 * then call the matching show method, and messages call the same methods when something changes
 * from outside.
 */
#include "app/game/settings/SettingMainView.h"

#include "app/common/ConfigManager.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/gemRead.h"
#include "app/common/ui/SkinMgr.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/movement.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/SoundDef.h"
#include "app/game/commonView/boxes/CommonMsgTip.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/ExchangeCodeCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "app/game/gameFlow/gameFlow.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "engine/draw/Sprite.h"
#include "engine/widget/Slider.h"

namespace game {

const Screen<SettingMainView> settingMainViewScreen{"SettingMainView"};

// Shared by the constructor and onInit, so a slider is read and written under the same kind. Each
// row named here needs a child called slider.
constexpr std::pair<const char *, int> volumes[] = {
	{"rowMusic", SoundDef::MusicType::BGM}, {"rowSound", SoundDef::MusicType::SOUND}, {"rowVoice", SoundDef::MusicType::VOICE}};

SettingMainView::SettingMainView(Node &layout) : touchPanel(layout)
{
	for (auto &[row, kind] : volumes)
		child(row)->find<Slider>("slider")->addSliderEventListener(
			[kind = kind](Slider &slider, SliderEvent) { soundAux->setVolumePercentMusicType(kind, slider.getPercent()); });
	child<Button>("btnLanguage")->setClickCallback([] { gUIMgr->showBox("LanguageSwitchView"); });
	child<Button>("btnSkin")->setClickCallback([this] { nextSkin(); });
	child<Button>("btnGemSkin")->setClickCallback([this] { nextGemSkin(); });
	child<Button>("btnMovement")->setClickCallback([this] {
		setMovementCalm(!isMovementCalm());
		showMovement();
	});
	child<Button>("btnCode")->setClickCallback([] { gUIMgr->showBox("ExchangeCodeView"); });
	child<Button>("btnLogOut")->setClickCallback([this] { logOut(); });
}

void SettingMainView::onInit()
{
	for (auto &[row, kind] : volumes)
		child(row)->find<Slider>("slider")->setPercent(SoundAux::getVolumeConfig(kind));
	setLocalString(child<Label>("labWho"), i18nt("setting_who", {{"name", ctrl<PlayerBaseCtr>().getPlayerName()},
																 {"id", ctrl<PlayerBaseCtr>().getUserID()}}));
	showLanguage();
	showSkin();
	showGemSkin();
	showMovement();
	showCode();
}

void SettingMainView::onMessageListener()
{
	// Both can change while the box is open: the language through the box opened from here, the
	// code button when the controller's state does.
	listen("MESSAGE_EXCHANGE_CODE_OPEN", [this] { showCode(); });
	listen("MESSAGE_LOCALIZATION_CHANGED", [this] { showLanguage(); });
}

void SettingMainView::showSkin()
{
	// The text key is put together from the sub type, so each sub type needs a setting_ text of
	// its own.
	child<Button>("btnSkin")->setLocalTitleText(i18nt("setting_" + SkinMgr::getSkinSubType()));
}

void SettingMainView::nextSkin()
{
	// The skin moves on first, as showSkin() reads the current one for the button.
	SkinMgr::nextSkinSubType();
	showSkin();
	for (const char *bar :
		 {"MainTopView", "MainBottomView", "MainMenuView"}) // the screen below makes them anew when it is seen again
		gUIMgr->closeByName(bar, true);
}

void SettingMainView::showGemSkin()
{
	child<Button>("btnGemSkin")->setLocalTitleText(i18nt(gemRead::getGemSkinName(gemRead::getGemSkin())));
	// The icon serves as a sample and is fetched anew, since it belongs to the skin now in use.
	child<Sprite>("imgGemSkin")->setSpriteFrame(gemRead::getGemIcon(1, 0, 0), false);
}

void SettingMainView::nextGemSkin()
{
	using gemRead::Skin;
	Skin now = gemRead::getGemSkin();
	// Steps down through the enum and starts again from stones after glass. If stones were 2 and
	// glass 0, taps would give 2, 1, 0, 2. The values between them must have no gaps, and a skin
	// outside that range would not come round again.
	gemRead::setGemSkin(now == Skin::glass ? Skin::stones : Skin(int(now) - 1));
	showGemSkin();
	send("MESSAGE_PLAYERSETTINGS_CHANGEGEMSKIN", {{"success", true}}); // a battle that runs shows it
}

void SettingMainView::showMovement()
{
	child<Button>("btnMovement")
		->setLocalTitleText(i18nt(isMovementCalm() ? "setting_movement_calm" : "setting_movement_lively"));
}

void SettingMainView::showLanguage()
{
	std::string language = gConfig->getLanguageToUpper();
	Value row = gConfig->getClientConfigByKey("setting_language", "language", language, true);
	// Without a name in the table the button shows the language code.
	child<Button>("btnLanguage")->setTitleText(row["name"].toText(language));
	child("nodeLanguage")->setVisible(gConfig->getClientTable("setting_language").size() > 1); // else there is nothing to choose
}

void SettingMainView::showCode()
{
	child("btnCode")->setVisible(ctrl<ExchangeCodeCtrl>().isOpen());
}

void SettingMainView::logOut()
{
	// Only asks. The reconnect sits in the callback and uses nothing of this box, so it does not
	// depend on the box still being there.
	showCommonMsgTip(*this, {.msg = i18nt("setting_log_out_ask"), .callBack = [] { gGameFlowContext->doReConnect(true); }});
}

} // namespace game
