/*
 * Shows what one house is making and sends the player's orders for it. refresh() reads the work
 * from ProduceCtrl and decides which rows and buttons are seen; a timer calls showTime() for the
 * parts that change with the clock. The bench keeps nothing but the house and asks the controller
 * anew each time, so init() has to name the house first, and refresh() must be called when the
 * work has changed.
 */
#include "app/game/workshop/ProduceBench.h"

#include "app/common/helpers/timeTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/ResourceHelper.h"
#include "app/common/read/synthesisRead.h"
#include "app/common/ui/TapGuard.h"
#include "app/game/commonView/boxes/CommonMsgTip.h"
#include "app/game/commonView/controls/priceButton.h"
#include "app/game/commonView/items/CommonItemView.h"
#include "app/game/commonView/items/purchase.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/ProduceCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "app/game/workshop/recipePieces.h"
#include "engine/widget/ProgressBar.h"
#include "server/ResourceEnum.h"

namespace game::workshop {

ProduceBench::ProduceBench(Node &bench) : View(bench)
{
	child<Button>("btnFetch")->setClickCallback([this] { ctrl<ProduceCtrl>().requestProduceCollect(house_); });
	child<Button>("btnAgain")->setClickCallback([this] { makeAgain(); });
	child<Button>("btnAgain")->as<Pays>();
	child<Button>("btnFinish")->setClickCallback([this] { finish(); });
	child<Button>("btnCancel")->setClickCallback([this] { cancel(); });
	// The timer also runs while the bench is idle; showTime() then returns at once.
	node.schedule([this](double) { showTime(); }, 1);
}

void ProduceBench::init(int house)
{
	house_ = house;
	refresh();
}

void ProduceBench::refresh()
{
	auto work = ctrl<ProduceCtrl>().getProduceDatas(house_);
	// Both can be true: some pieces lie ready while others are still being made. Then the row of
	// time and the row of finished things are seen together.
	bool isBusy = work.count, isDone = work.produceOverNum;
	child("labIdle")->setVisible(!isBusy && !isDone);
	child("nodeWork")->setVisible(isBusy || isDone);
	if (!isBusy && !isDone)
		return;
	ItemInfo product = ItemInfo::from(synthesisRead::getRecipe(work.recipeID)["product"]);
	setLocalString(child<Label>("labProduct"), i18nt(ResourceHelper::getName(product)));
	// Research yields no pieces, so its product is shown with a count of 0.
	product.count *= work.isResearch ? 0 : work.produceOverNum;
	auto cell = child("itemProduct");
	cell->as<CommonItemView>()->init(product);
	resItemFactory::markItem(cell, isDone ? resItemFactory::Mark::glows : resItemFactory::Mark::none);
	setLocalString(child<Label>("labState"), work.isResearch ? i18nt(isDone ? "produce_learned" : "produce_learning")
											 : isBusy        ? i18nt("produce_left", {{"num", work.count}})
															 : i18nt("produce_done"));
	child("rowTime")->setVisible(isBusy);
	child("rowDone")->setVisible(isDone);
	child("btnAgain")->setVisible(!isBusy && !work.isResearch);
	child("rowBusy")->setVisible(isBusy);
	child("btnCancel")->setVisible(!work.isResearch);
	// Fills in time, bar and price now, or they would show old values until the next tick.
	showTime();
}

void ProduceBench::showTime()
{
	auto work = ctrl<ProduceCtrl>().getProduceDatas(house_);
	if (!work.count)
		return;
	// overTime is the end of the whole line, so the pieces behind the present one are taken off.
	// With 3 left at 60 each and 150 to go, 150 - 2 * 60 = 30 remain for this piece, and the bar
	// stands at 50.
	int64_t left = work.overTime - serverNow(), ofPiece = left - (work.count - 1) * work.seconds;
	child<Label>("labTime")->setString(ZadaDGetRemainTimeString(double(left)));
	child<ProgressBar>("barPiece")->setPercent(100 - 100 * double(ofPiece) / double(work.seconds));
	showPrice(*child<Button>("btnFinish"),
			  {ResourceTypeEnum::CRYSTAL, ResourceIDEnum::CRYSTAL, ctrl<ProduceCtrl>().getPriceToFinish(house_)});
}

void ProduceBench::finish()
{
	// Read again at the tap, because the price on the button may be up to one tick old; the
	// question names this same price.
	int64_t price = ctrl<ProduceCtrl>().getPriceToFinish(house_);
	ZadaDShowConditionBuyLimit(*this, {.cost = Cost{ResourceTypeEnum::CRYSTAL, ResourceIDEnum::CRYSTAL, price}.toValue(),
									   .handler = [this] { ctrl<ProduceCtrl>().requestProducePromptlyOver(house_); },
									   .titleID = 770148,
									   .msg = i18nt("produce_finish_asked", {{"num", price}})});
}

void ProduceBench::cancel()
{
	showCommonMsgTip(*this, {.msg = i18nt("produce_cancel_asked"),
							 .okTxt = i18nt("produce_cancel_yes"),
							 .cancelTxt = i18nt("produce_cancel_no"),
							 .callBack = [this] {
								 if (ctrl<ProduceCtrl>().getCanProduceCount(house_)) // else it was finished while he thought
									 ctrl<ProduceCtrl>().requestProduceCancel(house_, ProduceCtrl::lineMax);
							 }});
}

// As many as are done, or as he can pay.
void ProduceBench::makeAgain()
{
	auto work = ctrl<ProduceCtrl>().getProduceDatas(house_);
	Value recipe = synthesisRead::getRecipe(work.recipeID);
	// The smallest of three limits: with 8 done and means for 5, he gets 5, unless lineMax is
	// lower still.
	int64_t count = std::min({work.produceOverNum, ProduceCtrl::lineMax, countAffordable(recipe["cost"])});
	if (count > 0 || canPay(recipe["cost"]))
		ctrl<ProduceCtrl>().requestProduceAdd(house_, recipe["product"].at(2).toWhole(), count);
}

} // namespace game::workshop
