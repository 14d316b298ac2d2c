#include "app/common/things.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/commonView/items/CommonItemView.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/developer/testPanel.h"
#include "engine/base/TableText.h"

namespace game::developer {

namespace {

// The cell for things, filled with one of each kind that players win.
class testCommonItemBase : public testPanel {
public:
	explicit testCommonItemBase(Node &layout) : testPanel(layout)
	{
		constexpr const char *kinds =
			"{{1,10001,300},{2,10002,25},{3,10003,10},{4,10004,5000},{96,860100001,1},{98,200100001,1},{98,"
			"200100014,1},{99,226040001,5},{99,226080001,1},{99,227010001,12},{99,222010007,3}}";
		child<ScrollView>("scrollView")
			->as<commonAutoScrollList>()
			->updateScrollView(cellsOf<CommonItemView>(child("CommonItemView"), thingsOf(readArguments(kinds))), {.columns = 4});
	}
};
const Screen<testCommonItemBase> testCommonItemBaseScreen{"testCommonItemBase"};

// What the game says of the player's data. The makers' lawyers write the real ones, which the SDK shows.
class agreementView : public testPanel {
public:
	using testPanel::testPanel;
};
const Screen<agreementView> privacy{"PrivacyAgreementView"}, terms{"UserAgreementView"};

} // namespace

} // namespace game::developer
