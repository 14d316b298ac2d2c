#include "app/game/gameFlow/ctrl/ctrlModule/items/ResourceExpiredMgr.h"

#include "app/common/helpers/settings.h"
#include "app/common/things.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/uiDeque.h"
#include "app/game/commonView/items/thingsPanel.h"
#include "engine/node/Director.h"

#include <algorithm>

namespace game {

const Controller<ResourceExpiredMgr> resourceExpiredMgrEntry{"ResourceExpiredMgr", Stage::EARLY};

// Where such things are used: there the player learns of it at once.
constexpr const char *places[] = {"BagView",    "BeautyListView", "PartnerView",     "PartnerDressUpView",
								  "HeroDetail", "HeroSkinShow",   "PlayerDressView", "RoleView"};

static bool isPlace(std::string_view screen)
{
	return std::find(std::begin(places), std::end(places), screen) != std::end(places);
}

constexpr const char *kept = "System:ResourceExpiredMgr:resourceList-table";

static void keep(const std::vector<ItemInfo> &things)
{
	Value list = Value::list();
	for (const ItemInfo &thing : things)
		list.push(Value::table({{"type", thing.type}, {"id", thing.id}, {"count", thing.count}}));
	ZadaDConfigSet(kept, list, {.byUID = true});
}

std::vector<ItemInfo> ResourceExpiredMgr::expiredResourceList() const
{
	return thingsOf(ZadaDConfigGet(kept, {.byUID = true}));
}

std::vector<ItemInfo> ResourceExpiredMgr::getShowExpiredResource()
{
	auto things = expiredResourceList();
	keep({});
	return things;
}

void ResourceExpiredMgr::addResourceList(const std::vector<ItemInfo> &more)
{
	auto things = expiredResourceList();
	for (const ItemInfo &thing : more)
		if (thing.type && thing.id && thing.count)
			things.push_back(thing);
	keep(things);
}

void ResourceExpiredMgr::onMessageRegister()
{
	push("thingsExpired", [this](const Value &content) {
		addResourceList(thingsOf(content["things"]));
		send("MESSAGE_SERVER_ITEM_EXPIRED");
		announce();
	});
	listen("MESSAGE_UI_COMMON_SHOW_CURRENT_VIEW", [this](const Value &view) {
		if (view["IsOpen"].toBool() && isPlace(view["Name"].text()))
			director().scheduler().after(*this, 0, [this] { announce(); }); // when it stands on top
	});
}

void ResourceExpiredMgr::announce()
{
	if (!hasExpiredResource())
		return;
	if (auto top = gUIMgr->getStackTop(); top && isPlace(top->className())) {
		gUIMgr->showBox<ResourceExpired>({getShowExpiredResource()});
		return;
	}
	gUiDeque->addNews(*this, "ResourceExpired",
					  [this](int queueID) { call("notice", flow(this, &ResourceExpiredMgr::showExpiredResource, queueID)); });
}

Flow<> ResourceExpiredMgr::showExpiredResource(vandoContext &c, int queueID)
{
	while (hasExpiredResource()) // more may come to its end meanwhile
		if (auto notice = gUIMgr->showBox<ResourceExpired>({getShowExpiredResource()}))
			co_await c.call("open", notice->closed());
	gUiDeque->closeDeque(queueID);
}

} // namespace game
