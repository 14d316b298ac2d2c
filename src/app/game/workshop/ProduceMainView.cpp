#include "app/game/workshop/ProduceMainView.h"

#include "app/common/ShaderUtil.h"
#include "app/common/helpers/timeTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/ResourceHelper.h"
#include "app/common/read/dispatchRead.h"
#include "app/common/read/mainUIRead.h"
#include "app/common/read/synthesisRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/constdef/JumpDef.h"
#include "app/constdef/produceDef.h"
#include "app/game/commonView/boxes/progressTips.h"
#include "app/game/commonView/controls/commonTagNode.h"
#include "app/game/commonView/figures/HouseMinister.h"
#include "app/game/commonView/items/CommonItemView.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/commonView/reward/gameUtil.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/ProduceCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "app/game/workshop/ProduceBench.h"
#include "app/game/workshop/TrainingResearchView.h"
#include "app/game/workshop/recipePieces.h"
#include "engine/draw/Sprite.h"
#include "server/PlayerEnum.h"
#include "server/ResourceEnum.h"

namespace game {

const Screen<ProduceMainView> produceMainViewScreen{"ProduceMainView"};
const Screen<TrainingMainView> trainingMainViewScreen{"TrainingMainView"};

using produceDef::PageType;

namespace {

// A recipe: what it makes, how many of it there are, what one takes. One that isn't known yet is grey.
class RecipeCard : public View {
public:
	using Record = int; // its id
	explicit RecipeCard(Node &card) : View(card)
	{
		child<Button>("btnRecipe")->setClickCallback([this] { gUIMgr->showBox<TrainingResearchView>({recipeID_}); });
		child<Button>("btnRecipe")->passDrags();
	}
	void init(int recipeID, int)
	{
		recipeID_ = recipeID;
		node.setName("recipe" + std::to_string(recipeID));
		Value recipe = synthesisRead::getRecipe(recipeID);
		bool isKnown = ctrl<ProduceCtrl>().isKnown(recipeID);
		ItemInfo product = ItemInfo::from(recipe["product"]);
		Value name = i18nt(ResourceHelper::getName(product));
		setLocalString(child<Label>("labName"),
					   product.count > 1 ? i18nt("produce_several", {{"num", product.count}, {"name", name}}) : name);
		child("itemProduct")->as<CommonItemView>()->init({{product.type, product.id, ResourceHelper::GetResourceValue(product)}});
		child("itemProduct")->as<CommonItemView>()->setItemTouchEnabled(false); // the card takes the tap
		ZadaDSetGray(*child("itemProduct"), !isKnown, true);
		child("iconBook")->setVisible(!isKnown);
		workshop::showIngredients(child("ingredient"), isKnown ? recipe["cost"] : recipe["research"]["cost"]);
		child<Label>("labTime")->setString(ZadaDGetRemainTimeString(double(ctrl<ProduceCtrl>().getSeconds(recipeID))));
	}

private:
	int recipeID_ = 0;
};

} // namespace

ProduceMainView::ProduceMainView(Node &layout, int house, int rules) : topBarPanel(layout), house_(house)
{
	setTopBarStyle(3, mainUIRead::getBtnName(house));
	setTopBarResType({ResourceIDEnum::GOLD, ResourceIDEnum::FOOD, ResourceIDEnum::FEAT, ResourceIDEnum::CRYSTAL});
	setTopBarDetail(rules);
	if (Ref<Button> refine = node.find<Button>("btnRefine"))
		refine->setClickCallback([] { ctrl<SystemJumpCtrl>().JumpTo(JumpDef::JumpID::BAG_SYNTHESIS); });
}

void ProduceMainView::onInit(const Args &args)
{
	Value row = dispatchDefaultConfigRead::getCfg(house_);
	child<Sprite>("imgScene")->setSpriteFrame(row["baseScene"].toText(), false);
	child("nodeMinister")->as<HouseMinister>()->init(house_);
	child("nodeMinister")->as<HouseMinister>()->say(row["normalText"]);
	child("nodeBench")->as<workshop::ProduceBench>()->init(house_);
	if (Ref<Node> tags = node.find("nodeTag")) {
		tags->as<commonTagNode>()->initTagData({.tagList = {{int(PageType::ALL), i18nt(120064)},
															{int(PageType::MEDECINE), i18nt("produce_draughts")},
															{int(PageType::SCROLL), i18nt("produce_scrolls")},
															{int(PageType::STONE), i18nt("produce_stones")}},
												.tagCallBack = [this](auto &) { showRecipes(); },
												.iconWidth = 146,
												.isAdaptWidth = false,
												.isCenter = true});
		tags->as<commonTagNode>()->changeCurrentTag(int(PageType::ALL));
	} else {
		showRecipes();
	}
	showRecipeOf(args.thingID);
}

void ProduceMainView::showRecipeOf(int64_t thingID)
{
	for (int id : synthesisRead::getRecipes(house_))
		if (thingID && ItemInfo::from(synthesisRead::getRecipe(id)["product"]).id == thingID)
			node.after(0, [id] { gUIMgr->showBox<TrainingResearchView>({id}); }); // when this page lies below it
}

void ProduceMainView::onMessageListener()
{
	for (const char *changed :
		 {"MESSAGE_SERVER_PRODUCE_DATACHANGE", "MESSAGE_SERVER_PRODUCE_OVER", "MESSAGE_SERVER_ITEM_NUM_CHANGE",
		  "MESSAGE_RESOURCE_CHANGE_SYNC", "MESSAGE_HERO_OCCUPATION_DISPATCHHERO", "MESSAGE_HERO_OCCUPATION_UNDISPATCH"})
		listen(changed, [this] { refresh(); });
	listen("MESSAGE_SERVER_PRODUCE_COLLECT", [this](const Value &message) {
		if (message["queue"] == house_)
			onCollected(message);
	});
}

void ProduceMainView::onCollected(const Value &message)
{
	if (!message["rewards"].empty())
		gameUtil::commonShowReward({.rewards = message["rewards"], .isPlain = true});
	int recipeID = message["recipeID"].toInt();
	if (!recipeID)
		return;
	ZadaDShowKingdomPowerTip({KingdomPowerEnum::SYNTHESIS});
	if (ctrl<ProduceCtrl>().getState(house_) == SynthesisDef::State::IDLE) // else he wants something else now
		gUIMgr->showBox<TrainingResearchView>({recipeID});
}

void ProduceMainView::refresh()
{
	child("nodeBench")->as<workshop::ProduceBench>()->refresh();
	child<ScrollView>("scrollRecipes")->as<commonAutoScrollList>()->renderAgain();
}

void ProduceMainView::showRecipes()
{
	Ref<Node> tags = node.find("nodeTag");
	int page = tags ? tags->as<commonTagNode>()->getCurrentTag().toInt() : int(PageType::ALL);
	std::vector<int> recipes = synthesisRead::getRecipes(house_);
	std::erase_if(recipes, [&](int id) { return page != PageType::ALL && synthesisRead::getRecipe(id)["page"] != page; });
	child<ScrollView>("scrollRecipes")
		->as<commonAutoScrollList>()
		->updateScrollView(cellsOf<RecipeCard>(child("recipeCard"), recipes));
}

} // namespace game
