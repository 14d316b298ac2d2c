#include "app/common/localized/i18n.h"
#include "app/common/read/peopleRead.h"
#include "app/game/GrowthFundViews/KingAppearChoose.h"
#include "engine/text/Label.h"
#include "server/PlayerEnum.h"

namespace game::developer {

// A partner as man and as woman, side by side, as the game shows two dresses. Nothing is chosen here.
class PlayerSexualChoose : public KingAppearChoose {
public:
	struct Args {
		int64_t partnerID = 0;
		static Args from(const Value &data) { return {data["partnerID"].toWhole()}; }
	};
	explicit PlayerSexualChoose(Node &layout) : KingAppearChoose(layout)
	{
		child<Label>("txtTitle")->setString("伴侣性别切换");
		for (const char *unused : {"labTip", "btnChoose"})
			child(unused)->setVisible(false);
	}
	void onInit(const Args &args)
	{
		for (int sex : {SexEnum::MALE, SexEnum::FEMALE})
			showLook(size_t(sex - 1), beautyRead::getBeautyAvatarCfg(args.partnerID, sex)["avatarID"].toInt(),
					 i18nt(beautyRead::getBeautyName(args.partnerID, sex)));
		draw(false);
	}
};

const Screen<PlayerSexualChoose> partner{"PlayerSexualChoose", "KingAppearChoose"};

} // namespace game::developer
