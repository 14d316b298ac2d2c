/*
 * Fills the nodes that boxes about a player share: his head, name and power, then his wins and a
 * team of five heroes. showPlayer() remembers the uid, and showDeeds() asks isOwn() about it, so
 * showPlayer() has to run first.
 */
#include "app/game/commonView/heads/playerCard.h"

#include "app/common/Hero.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/ui/UIUtil.h"
#include "app/constdef/JumpDef.h"
#include "app/game/commonView/heads/heroHeadBox.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "engine/text/Label.h"

namespace game {

void playerCard::showPlayer(const Value &info)
{
	shown_ = info["uid"].toWhole();
	UIUtil::updateHeadNode(*child("nodeHead"), info);
	child<Label>("labName")->setString(info["nickname"].toText());
	setLocalString(child<Label>("labLevel"), i18nt(100693, {{"lv", info["playerLev"]}}));
	child<Label>("labAlliance")->setString(info["allianceName"].toText(i18n(771104)));
	child<Label>("labPower")->setString(ZadaDGetThousandsDivideStr(info["combat"].toReal()));
	child<Label>("labSign")->setString(info["sign"].toText());
}

void playerCard::showDeeds(const Value &info, const Value &lineup)
{
	constexpr int places = 5;
	child<Label>("labWins")->setString(ZadaDGetThousandsDivideStr(info["winNum"].toReal()));
	for (int place = 1; place <= places; place++) {
		// Places count from 1; an empty one passes null to init(), which hides the head even if
		// another hero stood there before.
		auto hero = engine::fromRecord<Hero>(lineup.at(place));
		if (!isOwn())
			hero.id = 0; // the player's own may have the same
		child("nodeHero" + std::to_string(place))
			->as<heroHeadBox>()
			->init(lineup.at(place) ? std::make_shared<const Hero>(hero) : nullptr);
	}
}

void playerCard::writeTo(int64_t uid)
{
	// uid is a copy, so passing shown_ works even though the panel closes first.
	closePanel();
	ctrl<SystemJumpCtrl>().JumpTo(JumpDef::JumpID::CHAT, Value::table({{"userid", std::to_string(uid)}}));
}

bool playerCard::isOwn() const
{
	return ctrl<PlayerBaseCtr>().isOwn(shown_);
}

} // namespace game
