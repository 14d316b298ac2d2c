#include "app/game/workshop/TrainingResearchView.h"

#include "app/common/helpers/timeTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/ResourceHelper.h"
#include "app/common/read/itemRead.h"
#include "app/common/read/synthesisRead.h"
#include "app/common/ui/TapGuard.h"
#include "app/constdef/produceDef.h"
#include "app/game/commonView/items/CommonItemView.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/PlayerBagCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/ProduceCtrl.h"
#include "app/game/workshop/recipePieces.h"

namespace game {

const Screen<TrainingResearchView> trainingResearchViewScreen{"TrainingResearchView"};

using SynthesisDef::State;

TrainingResearchView::TrainingResearchView(Node &layout) : touchPanel(layout)
{
	setIsHidePrePanel(false);
	btnConfirm->setClickCallback([this] { onConfirm(); });
	btnConfirm->as<Pays>();
	child<Button>("btnExtra")->setClickCallback([this] {
		markExtra->setVisible(!markExtra->isVisible());
		showNeeds();
		TapGuard::screenHasChanged();
	});
	chooser_->setChangeCallback([this](int64_t) { showNeeds(); });
}

void TrainingResearchView::onInit(const Args &args)
{
	recipeID_ = args.synthesisCfgID;
	recipe_ = synthesisRead::getRecipe(recipeID_);
	house_ = synthesisRead::getHouse(recipeID_);
	ItemInfo product = ItemInfo::from(recipe_["product"]);
	setLocalString(child<Label>("txtTitle"), i18nt(ResourceHelper::getName(product)));
	markExtra->setVisible(false);
	refresh();
}

void TrainingResearchView::onMessageListener()
{
	for (const char *changed : {"MESSAGE_SERVER_PRODUCE_DATACHANGE", "MESSAGE_SERVER_PRODUCE_OVER",
								"MESSAGE_SERVER_ITEM_NUM_CHANGE", "MESSAGE_RESOURCE_CHANGE_SYNC"})
		listen(changed, [this] { refresh(); });
}

void TrainingResearchView::refresh()
{
	auto &houses = ctrl<ProduceCtrl>();
	auto work = houses.getProduceDatas(house_);
	bool isKnown = houses.isKnown(recipeID_), rests = !work.count, isSame = work.recipeID == recipeID_ && !work.isResearch;
	int64_t room = ProduceCtrl::lineMax - (rests ? 0 : work.count);
	bool isFree = rests || (isSame && room > 0);

	ItemInfo product = ItemInfo::from(recipe_["product"]);
	child("itemProduct")->as<CommonItemView>()->init({{product.type, product.id, ResourceHelper::GetResourceValue(product)}});
	child("chooser")->setVisible(isKnown);
	showExtra(isKnown && rests);
	if (isKnown)
		chooser_->init(std::clamp<int64_t>(workshop::countAffordable(recipe_["cost"]), 1, std::max<int64_t>(room, 1)),
					   std::max<int64_t>(chooser_->getCount(), 1));
	btnConfirm->setEnabled(isFree);
	btnConfirm->setLocalTitleText(i18nt(!isFree ? "produce_busy_button" : isKnown ? "produce_make" : "produce_research"));
	showNeeds();
}

// One refined material makes the whole order twice as fast.
void TrainingResearchView::showExtra(bool isOffered)
{
	auto owned = [](int64_t itemID) { return ctrl<PlayerBagCtrl>().getItemNum(itemID); };
	std::vector<int> extras = isOffered ? produceDef::countCostItemList(recipe_["optionalConsume"], owned) : std::vector<int>();
	extraID_ = extras.empty() ? 0 : extras.front();
	child("btnExtra")->setVisible(extraID_);
	markExtra->setVisible(markExtra->isVisible() && extraID_);
	if (extraID_)
		setLocalString(child<Label>("labExtra"),
					   i18nt("produce_extra", {{"name", i18nt(itemRead::getItemBase(extraID_)["itemName"])}}));
}

void TrainingResearchView::showNeeds()
{
	bool isKnown = ctrl<ProduceCtrl>().isKnown(recipeID_);
	int64_t count = isKnown ? std::max<int64_t>(chooser_->getCount(), 1) : 1;
	workshop::showIngredients(child("ingredient"), isKnown ? recipe_["cost"] : recipe_["research"]["cost"], count);
	ItemInfo product = ItemInfo::from(recipe_["product"]);
	Value about = i18nt(ResourceHelper::getDesc(product));
	Value makes = i18nt(120063, {{"num", product.count * count}, {"name", i18nt(ResourceHelper::getName(product))}});
	setLocalString(child<Label>("labDesc"),
				   product.count > 1 ? i18nt("produce_several_about", {{"about", about}, {"makes", makes}}) : about);
	int64_t seconds = ctrl<ProduceCtrl>().getSeconds(recipeID_, markExtra->isVisible());
	child<Label>("labTime")->setString(ZadaDGetRemainTimeString(double(seconds * count)));
}

void TrainingResearchView::onConfirm()
{
	bool isKnown = ctrl<ProduceCtrl>().isKnown(recipeID_);
	int64_t count = isKnown ? chooser_->getCount() : 1;
	if (!workshop::canPay(isKnown ? recipe_["cost"] : recipe_["research"]["cost"], count))
		return;
	if (isKnown)
		ctrl<ProduceCtrl>().requestProduceAdd(house_, recipe_["product"].at(2).toWhole(), count,
											  markExtra->isVisible() ? extraID_ : 0);
	else
		ctrl<ProduceCtrl>().requestProduceResearch(recipeID_);
	closePanel();
}

} // namespace game
