#pragma once

#include "engine/node/Node.h"

#include <map>
#include <string>
#include <vector>

namespace game {

// A view that hears when its node is parked and taken again, and says with which others it is kept.
class ParkedView {
public:
	virtual ~ParkedView() = default;
	virtual std::string getClassType() const = 0;
	virtual void addCacheInstanceBefore() {}
	virtual void removeCacheBefore() {}
};

// Parks nodes that a screen no longer shows, so that the next one need not build them: list cells, effects.
//
// A parked node is hidden, hangs nowhere and keeps its views. The game flow empties all pools when it takes the screens
// down.
class instanceCacheMgr {
public:
	instanceCacheMgr();
	~instanceCacheMgr();
	instanceCacheMgr(const instanceCacheMgr &) = delete;

	void addInstance(const Ref<Node> &node); // one with a ParkedView, under its class
	void addNode(const std::string &type, const Ref<Node> &node);
	void addAnimateNode(const Ref<Node> &node); // under its tag
	void addNormalNode(const Ref<Node> &node) { addAnimateNode(node); }
	Ref<Node> getInstance(const std::string &type); // nothing when none is parked
	void clearCache() { pools_.clear(); }

private:
	std::map<std::string, std::vector<Ref<Node>>> pools_;
};

extern instanceCacheMgr *gInstanceCacheMgr;

// Prototypes by name, to be copied.
class cloneCache {
public:
	void addNode(const std::string &name, const Ref<Node> &node) { nodes_[name] = node; }
	Ref<Node> getNode(const std::string &name) const;
	Ref<Node> getClone(const std::string &name) const;
	void removeNode(const std::string &name) { nodes_.erase(name); }
	void clean() { nodes_.clear(); }

private:
	std::map<std::string, Ref<Node>> nodes_;
};

} // namespace game
