#include "app/game/academy/AcademyOneTouchView.h"

#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/heroRead.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/JumpDef.h"
#include "app/game/academy/knowledge.h"
#include "app/game/commonView/commonAutoScrollList.h"
#include "app/game/gameFlow/ctrl/ctrlModule/CouncilCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/SystemJumpCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/heroCtrl.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"

namespace game {

const Screen<AcademyOneTouchView> screen{"AcademyOneTouchView"};

using engine::Button;
using engine::Label;

// A hero and what it knows.
class ReaderCell : public engine::View {
public:
	using Record = AcademyCtrl::Dispatch;
	using View::View;
	void init(const AcademyCtrl::Dispatch &dispatch, int)
	{
		child<Label>("labknowledge")->setString(std::to_string(ctrl<CouncilCtrl>().getMinisterLevel(dispatch.heroID)));
		academy::showPost(*this, dispatch.heroID);
		academy::showHead(*this, dispatch.heroID);
		setLocalString(child<Label>("labelHeroName"), i18nt(heroRead::getHeroName(dispatch.heroID)));
	}
};

AcademyOneTouchView::AcademyOneTouchView(engine::Node &layout) : touchPanel(layout)
{
	child<Button>("btnConfirm")->setClickCallback([this] { btnConfirm_onClick(); });
	child<Button>("btnGo")->setClickCallback([this] {
		ctrl<SystemJumpCtrl>().JumpTo(JumpDef::JumpID::RECRUIT);
		closePanel();
	});
}

void AcademyOneTouchView::onInit(const Args &args)
{
	listData = args.dispatchData;
	child("textDesc")->setVisible(!listData.empty());
	child("nodeGo")->setVisible(listData.empty());
	engine::Ref<engine::ScrollView> scroll = child<engine::ScrollView>("scrollViewHero");
	scroll->setTouchEnabled(false);
	scroll->as<commonAutoScrollList>()->updateScrollView(cellsOf<ReaderCell>(child("_nodeHero"), listData),
														 {.columns = 4, .cellSize = engine::Size{126, 173}, .isCenter = true});
}

void AcademyOneTouchView::btnConfirm_onClick()
{
	bool anyFree = std::any_of(listData.begin(), listData.end(), [](auto &one) {
		return ctrl<AcademyCtrl>().getHeroStudyState(one.heroID) == AcademyCtrl::studyState::none;
	});
	if (!anyFree) {
		ZadaDShowMsgTip(i18n(770020));
		return;
	}
	ctrl<AcademyCtrl>().reqAcademyQuickStartReadBook(listData);
	closePanel();
}

} // namespace game
