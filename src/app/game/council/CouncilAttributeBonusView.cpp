#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/dispatchRead.h"
#include "app/common/read/resourceRead.h"
#include "app/common/ui/touchPanel.h"
#include "app/game/commonView/heads/heroHeadBox.h"
#include "app/game/commonView/items/itemRows.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/heroCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/CouncilCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/DispatchCtrl.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Container.h"
#include "engine/text/Label.h"

namespace game {

// Who looks after one of the kingdom's houses, and what each of them adds to it.
class CouncilAttributeBonusView : public touchPanel {
public:
	struct Args {
		int systemID = 0;
		static Args from(const Value &data) { return {data["systemID"].toInt()}; }
	};
	using touchPanel::touchPanel;
	void onInit(const Args &args)
	{
		std::vector<Value> places;
		for (const Value &place : dispatchDefaultConfigRead::getCfg(args.systemID)["dispatchPos"].items())
			places.push_back(place);
		showRows<Place>(child("nodeDispatchHero01"), places);
		forceDoLayout(*child("nodeDispatchHero01")->getParent());
	}

private:
	class Place : public View {
	public:
		using View::View;
		void init(const Value &place)
		{
			int type = place.toInt(), heroID = ctrl<DispatchCtrl>().getDispatchHero(type);
			auto [isOpen, missing] = dispatchRead::getPosUnlock(type);
			child("nodeHero")->setVisible(heroID);
			child("nodeLock")->setVisible(!isOpen);
			child("labEmpty")->setVisible(isOpen && !heroID);
			if (!isOpen)
				setLocalString(child<Label>("labLock"), missing);
			if (!heroID)
				return;
			int post = ctrl<CouncilCtrl>().getMinisterPositionLv(heroID);
			Value row = ctrl<CouncilCtrl>().getPositionCfgForId(post);
			child<Sprite>("imgHero")->setSpriteFrame(resourceRead::getAvatarHeadL(ctrl<heroCtrl>().getHeroAvatarID(heroID)),
													 false);
			opensOwnHero(*child<Button>("btnHero"), heroID);
			setLocalString(child<Label>("labPost"), i18nt(row ? row["positionName"] : Value(570004)));
			setLocalString(child<Label>("labBonus"), DispatchCtrl::getDispatchEffectTxt(type, post));
		}
	};
};

const Screen<CouncilAttributeBonusView> councilAttributeBonusViewScreen{"CouncilAttributeBonusView"};

} // namespace game
