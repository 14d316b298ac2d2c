#include "app/game/visits/VisitBuildView.h"

#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/visitRead.h"
#include "app/common/ui/BarLight.h"
#include "app/common/ui/scrollColumn.h"
#include "app/constdef/VisitDef.h"
#include "app/game/visits/VisitConfig.h"
#include "app/game/visits/visitLooks.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Alignment.h"
#include "engine/node/Actions.h"
#include "engine/text/Label.h"
#include "server/ResourceEnum.h"

namespace game {

const Screen<VisitBuildView> visitBuildViewScreen{"VisitBuildView"};

VisitBuildView::VisitBuildView(Node &layout) : topBarPanel(layout)
{
	setTopBarStyle(3, 981003);
	setTopBarResType({226060001, ResourceIDEnum::CRYSTAL});
	btnSearch->setClickCallback([this] { onBtnSearch(); });
	child<ProgressBar>("progressBuild")->as<BarLight>();
	constexpr double margin = 20;
	wheel->init(child("nodeRoleItem"), margin, [this](const VisitBuildItem::Record &record) { showInfo(record); });
}

void VisitBuildView::onInit(const Args &args)
{
	areaID_ = args.areaID;
	Value row = visitRead::getAreaCfg(areaID_);
	child<Sprite>("bgScene")->setSpriteFrame(row["senceRes"].toText(), false);
	child<Sprite>("iconBuild")->setSpriteFrame(row["iconBuild"].toText(), false);
	refreshView();
	showEnterViewAni();
}

void VisitBuildView::onMessageListener()
{
	listen("MESSAGE_SERVER_VISIT_PARTNER_LIST", [this] { refreshView(); });
	listen("MESSAGE_SERVER_VISIT_BUILD_REFUSED", [this] { unlockSearch(); });
	listen("MESSAGE_SERVER_VISIT_BUILD_NORMAL", [this] { // the map behind tells what it has brought
		unlockSearch();
		ctrl<VisitCtrl>().requestGetCompanionData();
	});
}

// The open ones first, then by their number.
void VisitBuildView::refreshView()
{
	int level = ctrl<VisitCtrl>().getBuildingLevel(areaID_);
	Value name = i18nt(visitRead::getAreaCfg(areaID_)["nameID"]);
	setLocalString(child<Label>("labLevel"), visits::nameWithLevel(areaID_, level));
	btnSearch->setLocalTitleText(i18nt(449016, {{"build", name}}));
	visits::showAreaProgress(*this, areaID_);
	if (!ctrl<VisitCtrl>().getPartnerList())
		return ctrl<VisitCtrl>().requestGetCompanionData();
	std::vector<VisitBuildItem::Record> records;
	for (const Value &row : visitRead::getAreaCharacterCfg(areaID_))
		records.push_back({row["id"].toWhole(), row["characterType"].toInt(), row["partnerID"].toWhole(), row["unlock"], row});
	std::stable_sort(records.begin(), records.end(),
					 [](auto &a, auto &b) { return std::pair(!a.isUnlock(), a.id) < std::pair(!b.isUnlock(), b.id); });
	wheel->showRecords(std::move(records));
	VisitConfig::setSeen(areaID_);
}

void VisitBuildView::showInfo(const VisitBuildItem::Record &record)
{
	figure->show(VisitBuildItem::avatarOf(record));
	setLocalString(child<Label>("labelName"), VisitBuildItem::nameOf(record));
	child("nodeMateInfo")->setVisible(record.partnerID);
	Value about =
		record.partnerID ? ctrl<BeautyCtrl>().getPartnerLookCfgData(record.partnerID, "introduce") : record.row["introduceID"];
	setLocalString(child<Label>("labIntroduce"), i18nt(about));
	constexpr double room = 204, mateInfo = 92;
	auto words = child<ScrollView>("scrollIntroduce");
	words->setContentSize(words->getContentSize().width, record.partnerID ? room - mateInfo : room);
	UIUtil::fitColumn(*words, *child<Container>("colIntroduce"));
	words->jumpToTop();
	if (!record.partnerID)
		return;
	visits::Affection affection = visits::affectionOf(record.partnerID);
	setLocalString(child<Label>("labMateInfo"), i18nt(affection.isGet ? 449026 : 449025));
	child("iconHeart")->setVisible(affection.isGet);
	child<Label>("labMateLevel")->setString(affection.isGet ? std::to_string(affection.level) : "");
	visits::showProgress(*this, "progressMateInfo", "labMateInfoNum", affection.value, affection.need, !affection.need);
}

void VisitBuildView::onBtnSearch()
{
	if (ctrl<VisitCtrl>().getStamina() < visitRead::getVisitConfigCfg()["expend"].toWhole())
		return visits::onVisitOrderAdd(*this, true);
	setCantNavigateBack();
	btnSearch->setTouchEnabled(false);
	child("btnVisitBlock")->setVisible(true);
	ctrl<VisitCtrl>().requestVisitBuilding(areaID_, 2);                   // without a link it is refused at once
	node.after(2, [this] { child("btnVisitBlock")->setVisible(false); }); // the button waits for the answer: it costs strength
}

void VisitBuildView::unlockSearch()
{
	setCantNavigateBack(false);
	btnSearch->setTouchEnabled(true);
	child("btnVisitBlock")->setVisible(false);
}

void VisitBuildView::showEnterViewAni()
{
	constexpr double seconds = 0.3, apart = 0.034, way = 72, fall = 12, rise = 5;
	for (auto [part, from] : {std::pair("nodeTitle", fall), {"imageAvatar", -rise}}) {
		child(part)->setPosition(child(part)->getPosition() + Point{0, from});
		child(part)->run(sequence({moveBy(seconds, {0, -from}), call([this, part] { child(part)->as<Aligned>()->align(); })}));
	}
	for (const char *part : {"nodeTitle", "nodeIntroduce"}) {
		child(part)->setCascadeOpacityEnabledEx(true);
		child(part)->setOpacity(0);
		child(part)->run(fadeIn(seconds));
	}
	double wait = 0;
	for (const Ref<Node> &card : wheel->cards()) {
		card->setCascadeOpacityEnabledEx(true);
		card->setOpacity(0);
		card->setPosition(card->getPosition() + Point{way, 0});
		card->run(sequence({delay(wait), together({moveBy(seconds, {-way, 0}), fadeIn(seconds)})}));
		wait += apart;
	}
	child("btnVisitBlock")->setVisible(true);
	node.after(wait + 0.5, [this] { child("btnVisitBlock")->setVisible(false); });
}

} // namespace game
