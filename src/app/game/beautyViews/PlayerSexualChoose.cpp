/*
 * Offers a partner's two looks on the shared chooser and passes the chosen sex to BeautyCtrl.
 * onInit hands over both looks, then the present choice with the callback, and finally draws.
 */
#include "app/common/localized/i18n.h"
#include "app/common/read/peopleRead.h"
#include "app/game/commonView/figures/KingAppearChoose.h"
#include "app/game/gameFlow/ctrl/ctrlModule/beauty/BeautyCtrl.h"
#include "server/PlayerEnum.h"

namespace game {

// A partner as man and as woman, side by side: the player takes one of them.
class PlayerSexualChoose : public KingAppearChoose {
public:
	struct Args {
		int64_t partnerID = 0;
		static Args from(const Value &data) { return {data["partnerID"].toWhole()}; }
	};
	using KingAppearChoose::KingAppearChoose;
	void onInit(const Args &args)
	{
		auto &partners = ctrl<BeautyCtrl>();
		// Slots count from 0 and sexes from 1, so a sex of 1 fills slot 0.
		for (int sex : {SexEnum::MALE, SexEnum::FEMALE})
			showLook(size_t(sex - 1), partners.getBeautyAvatarCfg(args.partnerID, sex)["avatarID"].toInt(),
					 i18nt(beautyRead::getBeautyName(args.partnerID, sex)));
		// The id is copied into the callback, as args doesn't outlive onInit's caller.
		askFor(partners.getPartnerSex(args.partnerID),
			   {*this, [id = args.partnerID](int sex) { ctrl<BeautyCtrl>().reqPartnerSex(id, sex); }});
		draw(false);
	}
};

const Screen<PlayerSexualChoose> playerSexualChooseScreen{"PlayerSexualChoose"};

} // namespace game
