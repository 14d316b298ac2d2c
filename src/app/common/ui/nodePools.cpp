/*
 * Keeps nodes for later use in pools by type, and prototypes by name. A parked node moves from its
 * parent into a pool, which then holds it until getInstance() hands it out and forgets it; a
 * prototype stays in its cache and is cloned.
 */
#include "app/common/ui/nodePools.h"

#include "engine/base/Log.h"
#include "engine/node/View.h"

#include <algorithm>

namespace game {

instanceCacheMgr *gInstanceCacheMgr = nullptr;

instanceCacheMgr::instanceCacheMgr()
{
	gInstanceCacheMgr = this;
}
instanceCacheMgr::~instanceCacheMgr()
{
	gInstanceCacheMgr = nullptr;
}

void instanceCacheMgr::addNode(const std::string &type, const Ref<Node> &node)
{
	if (!node)
		return;
	auto &pool = pools_[type];
	// A node parked twice would be handed out to two users at once.
	if (std::find(pool.begin(), pool.end(), node) != pool.end()) {
		log("[nodeCache]addNode repeat");
		return;
	}
	// The pool takes its reference first, so that leaving the parent can't destroy the node.
	pool.push_back(node);
	node->removeFromParent(false);
	node->setVisible(false);
}

void instanceCacheMgr::addInstance(const Ref<Node> &node)
{
	auto view = node ? node->has<ParkedView>() : nullptr;
	if (!view)
		return;
	view->addCacheInstanceBefore();
	addNode(view->getClassType(), node);
}

void instanceCacheMgr::addAnimateNode(const Ref<Node> &node)
{
	if (node)
		addNode(std::to_string(node->getTag()), node);
}

Ref<Node> instanceCacheMgr::getInstance(const std::string &type)
{
	auto pool = pools_.find(type);
	if (pool == pools_.end() || pool->second.empty())
		return {};
	// The node parked last is taken first, which spares moving the others in the vector.
	Ref<Node> node = pool->second.back();
	pool->second.pop_back();
	// The view hears of it while the node is still hidden and has no parent yet.
	if (auto view = node->has<ParkedView>())
		view->removeCacheBefore();
	node->setVisible(true);
	return node;
}

Ref<Node> cloneCache::getNode(const std::string &name) const
{
	auto found = nodes_.find(name);
	return found == nodes_.end() ? Ref<Node>() : found->second;
}

Ref<Node> cloneCache::getClone(const std::string &name) const
{
	Ref<Node> node = getNode(name);
	return node ? node->clone() : node;
}

} // namespace game
