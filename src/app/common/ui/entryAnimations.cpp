/*
 * Brings nodes onto the screen with short animations. For lists and grids, tabOf() sorts the nodes
 * into waves, records where they rest and wraps this in a Tab: enterAll() starts one wave after
 * another, and settleAll() in the final step puts the nodes to rest. The play functions for them
 * run such a Tab on gUIContext under a fixed task name and stop the previous run first. The
 * functions for rewards, single nodes and lights have no settling step; except for the rewards,
 * they put their actions on the nodes at once.
 */
#include "app/common/ui/entryAnimations.h"

#include "app/common/helpers/animations.h"
#include "app/common/tabMachine/Flow.h"
#include "app/common/tabMachine/g_t.h"
#include "app/game/gameFlow/UIContext.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "engine/node/Actions.h"
#include "engine/node/Director.h"

namespace game::UIUtil {

namespace {

constexpr const char *listTask = "UIUtil.playScrollViewAction", *tileTask = "UIUtil.playScrollTileAction",
					 *rewardTask = "UIUtil.playRewardAction";
constexpr int fading = 10000; // the tag of its action
constexpr double full = 255;

// One way in: what comes together, how a node does it, and how it is to be in the end.
struct Entry {
	// Scale and position are those from when the Tab was built, before enter() changes them;
	// settle() goes back to them.
	struct Item {
		Ref<Node> node;
		double scale;
		Point position;
	};
	std::vector<std::vector<Item>> waves = {};
	double first, interval;
	std::optional<double> tail = {}; // until the last one has arrived; without it the run ends when that one starts
	std::function<void(Node &node)> enter;
	std::function<void(const Item &item)> settle;
	// Set once the last wave has started and its interval has passed, before the tail is waited
	// for.
	bool isCompleted = false;
};

Flow<> enterAll(vandoContext &, std::shared_ptr<Entry> entry)
{
	co_await g_t::delay(entry->first);
	for (auto &wave : entry->waves) {
		for (auto &item : wave) {
			// Leaves isCompleted false, so that settleAll() also brings the nodes of the waves
			// still to come to rest.
			if (!item.node)
				co_return;
			item.node->stopAllActions();
			entry->enter(*item.node);
		}
		// The pause follows the last wave as well. Three nodes with the defaults of ScrollAction
		// start at 0.115, 0.13 and 0.145; the last pause ends at 0.16 and the tail at 0.205.
		co_await g_t::delay(entry->interval);
	}
	entry->isCompleted = true;
	if (entry->tail)
		co_await g_t::delay(*entry->tail);
}

// Whether it has ended by itself or was stopped: everybody is where he belongs.
void settleAll(const Entry &entry)
{
	// Without a tail the last nodes may still be on their way when the run ends, and settling them
	// now would disturb their actions.
	if (entry.isCompleted && !entry.tail)
		return;
	for (auto &wave : entry.waves)
		for (auto &item : wave) {
			if (!item.node)
				continue;
			if (!entry.isCompleted)
				item.node->stopAllActions();
			item.node->setOpacity(full);
			entry.settle(item);
		}
}

Tab tabOf(const NodeList &items, double startOpacity, Entry how, const std::function<size_t(size_t index)> &waveOf = {})
{
	if (items.empty())
		return g_t::delay();
	for (size_t i = 0; i < items.size(); i++) {
		size_t wave = waveOf ? waveOf(i) : i;
		// Grows for an empty item too: its wave stays in the row and takes its interval, so the
		// later nodes keep their times.
		how.waves.resize(std::max(how.waves.size(), wave + 1));
		if (!items[i])
			continue;
		items[i]->setCascadeOpacityEnabledEx(true);
		// Happens while the Tab is built, not when it runs, so that no node shows at its old
		// opacity before its wave.
		items[i]->setOpacity(startOpacity);
		how.waves[wave].push_back({items[i], items[i]->getScale(), items[i]->getPosition()});
	}
	// Shared by both steps: enterAll() sets isCompleted in it, and settleAll() reads it from the
	// same Entry.
	auto entry = std::make_shared<Entry>(std::move(how));
	return Tab{
		{"s1",
		 [entry](vandoContext &c) { c.call("waves", flow([entry](vandoContext &inner) { return enterAll(inner, entry); })); }},
		{"final", [entry] { settleAll(*entry); }}};
}

void settleScale(const Entry::Item &item)
{
	item.node->setScale(item.scale);
}

// Takes a function instead of a Tab, because building the Tab already records and changes the
// nodes, and that must wait until the old run has settled them.
void playAlone(const char *task, const std::function<Tab()> &make)
{
	gUIContext->stop(task); // first: what it leaves is where the next one begins
	gUIContext->call(task, make());
}

} // namespace

// --- lists

Tab tabScrollViewAction(const NodeList &items, const ScrollAction &options)
{
	return tabOf(items, 0,
				 {.first = 0.1 + options.intervalTime,
				  .interval = options.intervalTime,
				  .tail = options.intervalTime + options.playTime,
				  .enter =
					  [options](Node &node) {
						  // tabOf() has left the scale alone, so this is still the node's own: at
						  // 2 it starts from 1.92 with the default startScale and grows back to 2.
						  double rest = node.getScale();
						  node.setOpacity(options.startOpacity);
						  node.setScale(rest * options.startScale);
						  node.run(together({scaleTo(options.playTime, rest), fadeIn(options.playTime)}));
					  },
				  .settle = settleScale});
}

Tab tabScrollViewActionStyle2(const NodeList &items)
{
	constexpr double interval = 0.015, up = 0.1, back = 0.04;
	return tabOf(items, 0,
				 {.first = 0.1 + interval,
				  .interval = interval,
				  .enter =
					  [](Node &node) {
						  // The scale springs from 0.5 to 1.005 and back to 1, whatever it was
						  // before, so this suits nodes that rest at 1.
						  node.setOpacity(0);
						  node.setScale(0.5);
						  node.run(together({sequence({scaleTo(up, 1.005), scaleTo(back, 1)}), fadeIn(up + back)}));
					  },
				  .settle = [](const Entry::Item &item) { item.node->setScale(1); }});
}

Tab tabScrollViewActionStyle3(const NodeList &items, const ScrollSlide &options)
{
	// Has no tail: with the defaults the run ends 0.04 after the last node has started, while its
	// slide of 0.2 goes on by itself.
	return tabOf(items, options.startOpacity,
				 {.first = 0,
				  .interval = options.intervalTime,
				  .enter =
					  [options](Node &node) {
						  node.setOpacity(full / 2);
						  node.setPositionX(node.getPositionX() + options.offectX);
						  node.run(together({moveBy(options.playTime, {-options.offectX, 0}), fadeIn(options.playTime)}));
					  },
				  .settle = [](const Entry::Item &item) { item.node->setPositionX(item.position.x); }});
}

Tab tabScrollViewActionStyle4(const NodeList &items, const ScrollRise &options)
{
	return tabOf(items, options.appearStartOpacity,
				 {.first = options.moveDelayTime,
				  .interval = options.appearDelayTime,
				  .tail = options.appearDelayTime + options.moveTime,
				  .enter =
					  [options](Node &node) {
						  // A hidden node still uses up its wave. settleAll() resets its opacity
						  // and height later, but doesn't show it.
						  if (!node.isVisible())
							  return;
						  Point rest = node.getPosition();
						  // With the default shift of 1.5, a node 100 high starts 150 below its
						  // place.
						  node.setPositionY(rest.y - node.getContentSize().height * options.appearShiftScale);
						  node.run(together({fadeIn(options.moveTime), moveTo(options.moveTime, rest)}));
					  },
				  .settle = [](const Entry::Item &item) { item.node->setPositionY(item.position.y); }});
}

void playScrollViewAction(const NodeList &items, const ScrollAction &options)
{
	playAlone(listTask, [&] { return tabScrollViewAction(items, options); });
}
void playScrollViewActionStyle2(const NodeList &items)
{
	playAlone(listTask, [&] { return tabScrollViewActionStyle2(items); });
}
void playScrollViewActionStyle3(const NodeList &items, const ScrollSlide &options)
{
	playAlone(listTask, [&] { return tabScrollViewActionStyle3(items, options); });
}
void playScrollViewActionStyle4(const NodeList &items, const ScrollRise &options)
{
	playAlone(listTask, [&] { return tabScrollViewActionStyle4(items, options); });
}
void stopScrollViewAction()
{
	gUIContext->stop(listTask);
}

// --- grids

Tab tabScrollTileAction(const NodeList &items, const TileAction &options)
{
	auto enter = [options](Node &node) {
		double rest = node.getScale();
		node.setOpacity(options.startOpacity);
		node.setScale(rest * options.startScale);
		node.run(together({scaleTo(options.scaleTime, rest), fadeIn(options.fadeTime)}));
	};
	// At least 1, since the index is divided by it below.
	size_t columns = size_t(std::max(1, options.colNum));
	// Row plus column gives the wave, so a diagonal comes in together: with 5 columns, items 1 and
	// 5 share wave 1, and item 6, in row 1 and column 1, comes in wave 2.
	return tabOf(items, 0,
				 {.first = options.startDelayTime.value_or(0.1 + options.intervalTime),
				  .interval = options.intervalTime,
				  .tail = options.delayTime.value_or(options.intervalTime),
				  .enter = enter,
				  .settle = settleScale},
				 [columns](size_t index) { return index / columns + index % columns; });
}

void playScrollTileAction(const NodeList &items, const TileAction &options)
{
	playAlone(tileTask, [&] { return tabScrollTileAction(items, options); });
}
void stopScrollTileAction()
{
	gUIContext->stop(tileTask);
}

// --- others

void playRewardAction(const NodeList &items, std::function<void(Node &item)> runAnimation)
{
	if (items.empty())
		return;
	gUIContext->call(rewardTask, flow([items, runAnimation = std::move(runAnimation)](vandoContext &) -> Flow<> {
						 co_await g_t::delay(0.2);
						 for (auto &item : items) {
							 // One missing node ends the run, and those after it get no animation.
							 if (!item)
								 co_return;
							 runAnimation(*item);
							 co_await g_t::delay(0.1);
						 }
					 }));
}

void showVerticalScrollAni(const Owner &owner, const VerticalAni &options)
{
	constexpr double fade = 0.3, frame = 0.016;
	double moves = options.moveTime, waits = 0.001;
	for (int i = 1; i <= int(options.nodes.size()); i++) {
		const Ref<Node> &node = options.nodes[size_t(i) - 1];
		if (!node)
			continue;
		Point rest = node->getPosition();
		node->stopAllActions();
		node->setCascadeOpacityEnabledEx(true);
		node->setOpacity(options.appearStartOpacity);
		node->setPositionY(rest.y - options.singleHeight * options.appearShiftScale);
		// show() makes hidden nodes appear too, unlike the rise in tabScrollViewActionStyle4().
		node->run(sequence({delay(waits), show(), together({fadeIn(fade), moveTo(moves, rest)})}));
		// The steps add up, for the first five places by default: the moves last 0.15, 0.155,
		// 0.165, 0.18, 0.2 and 0.225, and from the sixth node on they stay at 0.225.
		if (i <= options.appearStartIndex + 4) {
			moves += i * options.moveDelayTime;
			waits += i * options.appearDelayTime;
		}
	}
	// By now moves and waits are those that a further node would get, so with delays that aren't
	// negative the callback comes no earlier than the last arrival. The fade counts where it
	// outlasts the move.
	if (options.finishCallback)
		director().scheduler().after(owner, std::max(moves, fade) + waits + frame, options.finishCallback);
}

void fadeInShowNode(const Ref<Node> &node, const FadeIn &options)
{
	if (!node)
		return;
	node->setCascadeOpacityEnabledEx(true);
	// Stops only an earlier fade from here; other actions on the node go on. The callback of a
	// fade stopped midway is not called.
	node->stopActionByTag(fading);
	node->setOpacity(options.startOpacity);
	node->run(sequence({delay(options.delayTime), fadeIn(options.fadeInTime), call([callback = options.callback] {
							if (callback)
								callback();
						})}),
			  fading);
}

void showCommonStarsAni(const Ref<Node> &stars, double starScale)
{
	if (!stars)
		return;
	constexpr double apart = 0.2;
	double waits = 0;
	for (const Ref<Node> &star : stars->getChildren()) {
		star->stopAllActions();
		star->setOpacity(0);
		if (star->isVisible())
			star->run(sequence({delay(waits), call([star = star.get(), starScale] {
									soundAux->playName("sound_recruit_star");
									star->setOpacity(full);
									Ref<Node> flash = ZadaDPlayCreatorAnim(*star, {.layout = "recruitStarAni",
																				   .animName = "effect_ui_recruit_HeroShow_02",
																				   .isAutoRemove = true})
														  .node;
									if (!flash)
										return;
									Size size = star->getContentSize();
									flash->setPosition(size.width / 2, size.height / 2);
									flash->setScale(starScale);
									star->addChild(flash, 5);
								})}));
		// Hidden stars count as well, so each lights up by its place: the third at 0.4, even if
		// the second is hidden.
		waits += apart;
	}
}

void switchAvatarPalaceViewAni(const Ref<Node> &view, Paging direction, std::optional<double> originPosX,
							   std::function<void()> update)
{
	if (!view)
		return;
	constexpr double way = 50, seconds = 0.25;
	// Without originPosX the present position counts as rest. A caller that may page again during
	// a switch has to pass it, or a point on the way becomes the new rest.
	double rest = originPosX.value_or(view->getPositionX()), side = direction == Paging::right ? way : -way;
	if (!view->isCascadeOpacity())
		view->setCascadeOpacityEnabledEx(true);
	view->stopAllActions();
	view->setPositionX(rest);
	if (direction == Paging::none) {
		view->setOpacity(full);
		if (update)
			update();
		return;
	}
	// With a rest of 100 and Paging::right, the view fades out towards 150, jumps to 50 unseen,
	// and fades in on its way back to 100.
	view->run(sequence({together({eased(moveBy(seconds, {side, 0}), "EaseCubicIn"), fadeOut(seconds)}),
						call([view = view.get(), rest, side, update = std::move(update)] {
							if (update)
								update();
							// Set after update(), so that an x changed there doesn't shift where
							// the second move ends.
							view->setPositionX(rest - side);
						}),
						together({eased(moveBy(seconds, {side, 0}), "EaseCubicOut"), fadeIn(seconds)})}));
}

void particleFlyAni(const Ref<Node> &target, Point start, Point end, std::function<void()> arrived)
{
	struct Light {
		double waits;
		Point bend; // of its path, in fractions of the way
	};
	constexpr double flight = 0.5, stays = 0.1, size = 0.55; // many may fly at once
	constexpr int above = 100;
	Point from = target->toNode(start), to = target->toNode(end);
	for (auto &[waits, bend] : {Light{0.1, {0.2, 0.8}}, Light{0.2, {0.8, 0.2}}, Light{0.3, {0.4, 0.6}}}) {
		Ref<Node> light = ZadaDPlayCreatorAnim(*target, {.layout = "aniEfx_15021", .loop = true}).node;
		if (!light)
			return;
		light->setPosition(from);
		light->setScale(size);
		target->addChild(light, above);
		// For a way from (0, 0) to (100, 200), a bend of {0.2, 0.8} puts the control point at (20,
		// 160), off the straight line; the other bends give the other lights their own curves.
		Point control{from.x + (to.x - from.x) * bend.x, from.y + (to.y - from.y) * bend.y};
		// The exchange hands arrived to the first light and leaves an empty function for the
		// others. That light waits 0.1 and flies 0.5, so the call comes after 0.6.
		light->run(sequence({delay(waits), bezierTo(flight, from, control, to), call([tell = std::exchange(arrived, nullptr)] {
								 if (tell)
									 tell();
							 }),
							 delay(stays), removeSelf()}));
	}
}

} // namespace game::UIUtil
