/*
 * Hangs small trees into the panel's own tab and then disturbs them: siblings go or come while a
 * node is leaving, a clipping node gets another stencil, and a frame known to two sheets loses
 * both. The removals start from a timer, after the press has been dealt with, and run through the
 * exit hook of LeavingNode. Each hook logs a line, so the log shows the order in which the nodes
 * left.
 */
#include "app/common/tabMachine/g_t.h"
#include "app/common/ui/msgTip.h"
#include "app/game/developer/panel/cheatButtons.h"
#include "app/game/gameFlow/UIContext.h"
#include "app/game/gameFlow/mgr/ResMgr.h"
#include "engine/base/Log.h"
#include "engine/draw/ClippingNode.h"
#include "engine/draw/Pictures.h"
#include "engine/draw/Sprite.h"
#include "engine/node/Director.h"

#include <csignal>

// What an engine may not survive: trees that change while they go, stencils and sheets that are in use. The game goes on after
// each; only the last one ends it, for the crash reports.
namespace game::developer {

namespace {

// Its own handler is called while it leaves the scene, and may change the tree.
class LeavingNode : public Node {
public:
	LeavingNode(std::string name, std::function<void()> leaves) : leaves_(std::move(leaves)) { setName(std::move(name)); }

protected:
	void onExit() override
	{
		// The handler is moved out before it is called. So it runs once at most, even if it
		// removes this node and onExit is entered again, and the function stays alive in the local
		// variable whatever becomes of the member.
		if (auto leaves = std::exchange(leaves_, {}))
			leaves();
	}

private:
	std::function<void()> leaves_;
};

// Climbs until a node is called nodeOrder or has no parent, so there is always a result: without
// such a node it is the root of the tree.
Node &areaOf(Button &button) // the tab, or what the button stands in
{
	Node *area = &button;
	while (area->getParent() && area->getName() != "nodeOrder")
		area = area->getParent();
	return *area;
}

// Callers put the node into the tree first. The log line says nodeParent, but removeSibling uses
// this for its second child as well.
void removeLater(Node &parent)
{
	parent.after(1, [&parent] {
		log("fun()   -----nodeParent: removeFromParent");
		parent.removeFromParent();
	});
}

// Keeps the pointer, not the text: pass literals.
auto says(const char *line)
{
	return [line] { log(line); };
}

// A parent that goes after a second with its children; what the first of them does then is given.
Press leavesWithChild(const char *line, std::function<void(Node &parent, Node &child)> does, bool hasSecond)
{
	// Here does is the action handed in, not the helper of that name which makes a Press.
	return [=](Button &button) {
		auto parent = make<LeavingNode>("nodeParent00", says("nodeParent: onExit  ---------"));
		// A plain pointer on purpose: a Ref in the child's handler would close a ring from parent
		// to child to handler and back, which would hold until the handler had run.
		Node *at = parent.get();
		parent->addChild(make<LeavingNode>("nodeChild11",
										   [=] {
											   // The child is found by name and held by a Ref while
											   // the action runs, so an action that removes it does
											   // not destroy it in the middle of its own exit.
											   log(line);
											   if (Ref<Node> child = at->childByName("nodeChild11"))
												   does(*at, *child);
										   }),
						 0);
		// The sixth test goes without it, as its action adds a nodeChild22 of its own.
		if (hasSecond)
			parent->addChild(make<LeavingNode>("nodeChild22", says("nodeChild2: onExit  ---------")), 0);
		areaOf(button).addChild(parent, 0);
		removeLater(*parent);
	};
}

// Does nothing if no child has that name.
void removeNamed(Node &parent, const char *name)
{
	if (Ref<Node> child = parent.childByName(name))
		child->removeFromParent();
}

void changeStencil(Button &button)
{
	auto parent = make<Node>();
	parent->setName("nodeParent11");
	auto stencil = make<Sprite>("dissolution_mask_00.png");
	stencil->setScale(2);
	auto clip = make<ClippingNode>(stencil);
	clip->setName("cliperNode");
	clip->setAlphaThreshold(0.8);
	parent->addChild(clip, 1);
	auto content = make<Sprite>("frame_public_hero_fire_01.png");
	content->setScale(2);
	clip->addChild(content, 0);
	areaOf(button).addChild(parent, 0);
	// The delay lets the clipping node go on with its first stencil before the second replaces it.
	// The timer gets a plain pointer, since a Ref would make the node hold itself.
	clip->after(0.03, [clip = clip.get()] { clip->setStencil(make<Sprite>("dissolution_mask_05.png")); });
}

// Three siblings stand directly in the tab. After a second the middle one is removed, and its exit
// takes the first out of the same list of children that is being changed already; the third stays
// where it is.
void removeSibling(Button &button)
{
	Node &area = areaOf(button);
	area.addChild(make<LeavingNode>("nodeChild11", says("nodeChild1: onExit  ---------")), 1);
	auto second = make<LeavingNode>("nodeChild22", [&area] {
		log("nodeChild2: onExit----> nodeChild1 remove fromParent");
		removeNamed(area, "nodeChild11");
	});
	area.addChild(second, 2);
	area.addChild(make<LeavingNode>("nodeChild33", says("nodeChild3: onExit  ---------")), 3);
	removeLater(*second);
}

// One frame that two sheets have, which go one after the other while sprites show it.
void releaseSheets(Button &button)
{
	static constexpr const char *flowName = "test_crash_spriteFrame", *shared = "icon_heroSoulStone_10040.png";
	// A press while the flow still runs is ignored, so two runs never release the same sheets at
	// once.
	if (gUIContext->hasSub(flowName))
		return;
	// The flow goes on for about four seconds after the press, so it holds the tab by a Ref in
	// case the panel is closed meanwhile.
	Ref<Node> area(&areaOf(button));
	gUIContext->call(flowName, flow([area](Context &) -> Flow<> {
						 log("测试crash spriteFrames释放----------");
						 Pictures &pictures = director().pictures();
						 Ref<SpriteFrame> frame = pictures.frame(shared);
						 for (const char *sheet : {"Lucency/itemIcon.plist", "Lucency/iconheroitem.plist"})
							 pictures.addFrame(shared, frame, sheet);
						 log("现在10040.png应该被两个plist记录了");
						 NodeList sprites;
						 for (double y : {480, 300}) {
							 auto sprite = make<Sprite>(shared);
							 sprite->setPosition(320, y);
							 area->addChild(sprite, 1000);
							 sprites.push_back(sprite);
						 }
						 // The sheets go in the reverse order of their adding, at about two and
						 // four seconds. One sprite leaves before each: while the first sheet is
						 // released, the sprite at 480 still shows the shared frame; at the
						 // second, neither is left.
						 for (const char *sheet : {"Lucency/iconheroitem.plist", "Lucency/itemIcon.plist"}) {
							 co_await g_t::delay(2);
							 log(std::string("释放 ") + sheet);
							 sprites.back()->removeFromParent();
							 sprites.pop_back();
							 pictures.removeSheet(sheet);
							 gResMgr->call("cheat-freeRes", gResMgr->tabFreeRes());
							 gResMgr->showMemoryUsage();
						 }
					 }));
}

const CheatGroup group{
	CheatGroup::programmers, 31, "测试奔溃", [] {
		return std::vector<CheatButton>{
			{"测试奔溃1", leavesWithChild(
							  "nodeChild1: onExit----> nodeChild2 remove fromParent",
							  [](Node &parent, Node &) { removeNamed(parent, "nodeChild22"); }, true)},
			{"测试奔溃2", leavesWithChild(
							  "nodeChild1: onExit----> nodeChild1 remove fromParent",
							  [](Node &, Node &child) { child.removeFromParent(); }, true)},
			{"测试奔溃3", does([] { ZadaDShowMsgTip("请杀端"); })},
			{"测试奔溃4(安卓)", changeStencil},
			{"测试奔溃5", removeSibling},
			{"测试奔溃6", leavesWithChild(
							  "nodeChild1: onExit----> add nodeChild2 to nodeParent",
							  [](Node &parent, Node &) { parent.addChild(make<Node>(), 0, "nodeChild22"); }, false)},
			{"测试奔溃重名frame", releaseSheets}};
	}};

} // namespace

} // namespace game::developer
