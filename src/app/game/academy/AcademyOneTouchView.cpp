/*
 * Shows the list of readers it was opened with and sends that same list off when the player
 * confirms. onInit fills the box and fits its height to the rows; for an empty list it gives the
 * reason instead. btnConfirm_onClick looks at the heroes' states once more, since they may have
 * changed while the box was open.
 */
#include "app/game/academy/AcademyOneTouchView.h"

#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/heroRead.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/JumpDef.h"
#include "app/game/commonView/heads/knowledge.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/SummonCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/heroCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/CouncilCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"

namespace game {

const Screen<AcademyOneTouchView> academyOneTouchViewScreen{"AcademyOneTouchView"};

namespace {

// A hero and what it knows.
class ReaderCell : public View {
public:
	using Record = AcademyCtrl::Dispatch;
	using View::View;
	void init(const AcademyCtrl::Dispatch &dispatch, int)
	{
		child<Label>("labknowledge")->setString(groupThousands(ctrl<CouncilCtrl>().getMinisterLevel(dispatch.heroID)));
		academy::showPost(*this, dispatch.heroID);
		academy::showHead(*this, dispatch.heroID);
		setLocalString(child<Label>("labelHeroName"), i18nt(heroRead::getHeroName(dispatch.heroID)));
	}
};

} // namespace

AcademyOneTouchView::AcademyOneTouchView(Node &layout) : touchPanel(layout)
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
	child("btnGo")->setVisible(ctrl<SummonCtrl>().hasHeroesToFind());
	setLocalString(child<Label>("txtGo"), academy::whyNobodyLearns());
	// the box is as high as its rows
	constexpr int columns = 4;
	constexpr Size cell{126, 173};
	constexpr double around = 226;
	// Rows are rounded up, and an empty list keeps the height of one. Nine heroes in 4 columns
	// make (9 + 3) / 4 = 3 rows, so the list is 3 * 173 + 16 = 535 high and nodeMain 535 + 226 =
	// 761.
	double list = cell.height * static_cast<double>(std::max<size_t>(1, (listData.size() + columns - 1) / columns)) + 16;
	Ref<Node> main = child("nodeMain"), ground = child("bgList");
	main->setContentSize(main->getContentSize().width, around + list);
	ground->setContentSize(ground->getContentSize().width, list);
	Ref<ScrollView> scroll = child<ScrollView>("scrollViewHero");
	// The box has grown to hold each row, so there is nothing to scroll.
	scroll->setTouchEnabled(false);
	scroll->as<commonAutoScrollList>()->updateScrollView(cellsOf<ReaderCell>(child("_nodeHero"), listData),
														 {.columns = columns, .cellSize = cell, .isCenter = true});
}

void AcademyOneTouchView::btnConfirm_onClick()
{
	// One hero without a study is enough, and then the whole list is sent. For an empty list
	// any_of is false, so the player gets the reason and the box stays open.
	bool anyFree = std::any_of(listData.begin(), listData.end(), [](auto &one) {
		return ctrl<AcademyCtrl>().getHeroStudyState(one.heroID) == AcademyCtrl::studyState::none;
	});
	if (!anyFree) {
		ZadaDShowMsgTip(academy::whyNobodyLearns());
		return;
	}
	ctrl<AcademyCtrl>().reqAcademyQuickStartReadBook(listData);
	closePanel();
}

} // namespace game
