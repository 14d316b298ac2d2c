/*
 * Keeps a node for each gem shown, found by gem id in useGemNodes_, and turns finger movements
 * into swaps and taps for host_.notifyUserInput. initGemBoard has to come before the animations,
 * as it stores the board and makes the nodes. Drop, refill and shuffle read their goals from each
 * gem's row and col, so the rules must have moved the gems by then. Touches are refused while
 * there is no board or its isOperation is set. Nodes of gems that are gone are hidden and used
 * again.
 */
#include "app/game/battleView/gems/GemBoardView.h"

#include "app/common/ui/UIMgr.h"
#include "app/game/battleView/BattleDef.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "engine/node/Actions.h"
#include "engine/node/Director.h"

#include <numbers>

// The board's cells, touches on them, and the gems' ways over the board.
namespace game {

using BattleDef::GemColNum, BattleDef::GemRowNum;

namespace {

constexpr double swapDistance = 25; // of a finger, to be more than a tap
constexpr double moveTime_Swap = 0.14, moveTime_Fill = 26 / 60.0;

void playCue(const char *cue)
{
	soundAux->playName(cue);
}

// Counted in columns: on a board of 7, column 4 gives 0 and columns 1 and 7 give 3.
int fromCentre(int col)
{
	return std::abs(col - (GemColNum + 1) / 2);
}

} // namespace

// The host is moved into host_ halfway through the list, so the members after it read contentNode
// instead of the parameter. Their order in the class matters for this.
GemBoardView::GemBoardView(Host host)
	: contentNode(host.contentNode), effectContainer(host.effectContainer), comboNode(host.comboNode),
	  effects(host.effectContainer), host_(std::move(host)), gemsContainer_(contentNode->find("gemsContainer")),
	  boardMask_(contentNode->find("boardMask")), nodeGems_(contentNode->find("node_gems")),
	  chessBoard_(contentNode->find("chessBoard"))
{
	boardMask_->setLocalZOrder(maxGemZOrder + 11);
	boardMask_->setVisible(false);
	chessBoard_->setVisible(false);
	chessBoard_->setOpacity(0);
	Size size{nodeGems_->getContentSize().width + 1, nodeGems_->getContentSize().height};
	cell_ = {size.width / GemColNum, size.height / GemRowNum};
	// The board's origin in the space of gemsContainer_, so that the places computed from it can
	// be set directly on gem nodes.
	basePos_ = gemsContainer_->toNode(nodeGems_->toWorld({}));
	areaRect_ = {basePos_.x, basePos_.y, size.width, size.height};
	spriteSel_ = make<Sprite>("frame_combat_choose_01.png");
	spriteSel_->setContentSize(cell_);
	spriteSel_->setVisible(false);
	gemsContainer_->addChild(spriteSel_, maxGemZOrder + 10, "spriteSelected");
	listenToTouches();
}

// --- places

void GemBoardView::toggleGemVisible()
{
	gemsContainer_->setVisible(!gemsContainer_->isVisible());
}

void GemBoardView::toggleInfo()
{
	isShowInfo_ = !isShowInfo_;
	for (auto &[id, view] : useGemNodes_)
		view->setUIRCVisible(isShowInfo_);
}

void GemBoardView::setTestInfo(TestType testType, std::function<void(GemNode &touched)> testCallBack)
{
	testType_ = testType;
	testCallBack_ = std::move(testCallBack);
}

Point GemBoardView::convRL2Pos(int row, int col) const
{
	// Rows and columns count from 1, and a middle lies half a cell in: with cells 100 wide, column
	// 3 is 250 to the right of basePos_.
	return {basePos_.x + (col - 0.5) * cell_.width, basePos_.y + (row - 0.5) * cell_.height};
}

Rect GemBoardView::convRL2Rect(int row, int col) const
{
	Point middle = convRL2Pos(row, col);
	return {middle.x - cell_.width / 2, middle.y - cell_.height / 2, cell_.width, cell_.height};
}

ViewRef<GemNode> GemBoardView::getGemNodeByGemId(int gemId) const
{
	auto found = useGemNodes_.find(gemId);
	return found == useGemNodes_.end() ? nullptr : found->second;
}

ViewRef<GemNode> GemBoardView::getGemNodeByRC(int row, int col) const
{
	// Null comes back before a board is set, for a cell without a gem, and for a gem that has no
	// node.
	GemPtr gem = gemBoard_ ? gemBoard_->getGemByRC(row, col) : nullptr;
	return gem ? getGemNodeByGemId(gem->gemId) : nullptr;
}

// --- touches

void GemBoardView::showSel(const GemNode &gemNode)
{
	spriteSel_->setPosition(gemNode.node.getPosition());
	spriteSel_->setVisible(true);
	spriteSel_->stopAllActions();
	spriteSel_->setScale(1.15);
	spriteSel_->run(eased(scaleTo(0.15, 1), "outBack"));
}

void GemBoardView::resetSel()
{
	curGem_ = nullptr;
	endChoice();
}

void GemBoardView::endChoice()
{
	prevGem_ = nullptr;
	spriteSel_->setVisible(false);
}

// The board follows one finger at a time. Until that has gone far enough for a swap, its gem leans towards it.
void GemBoardView::listenToTouches()
{
	TouchDispatcher::Listener listener;
	listener.swallow = true;
	listener.began = [this](const Touch &touch) {
		Point at = gemsContainer_->toNode(touch.current) - basePos_;
		// A held curGem_ means that another finger is down. Refusing here also keeps the rest of a
		// touch from reaching a board that was busy when it began.
		if (curGem_ || !isOpen() || !nodeGems_->hits(touch.current))
			return false;
		// The reverse of convRL2Pos: with cells 100 wide, an x of 250 gives column 3.
		curGem_ = getGemNodeByRC(int(at.y / cell_.height) + 1, int(at.x / cell_.width) + 1);
		if (testType_ != TestType::NONE) {
			// curGem_ is emptied at once, because a refused touch gets no end that would do it,
			// and the next one would be turned away.
			if (auto asked = std::exchange(curGem_, nullptr); asked && asked->gem && testCallBack_)
				testCallBack_(*asked);
			return false;
		}
		isTriggerMove_ = singleIsMoved_ = false;
		if (curGem_)
			curGem_->nodeContainer->setScale(1.08);
		return bool(curGem_);
	};
	listener.moved = [this](const Touch &touch) { onGemNodeClick(touch.start, touch.current); };
	auto over = [this](bool isTap) {
		auto touched = curGem_;
		if (touched && !isTriggerMove_) { // else it goes its way, or shakes to the end
			touched->nodeContainer->setScale(1);
			touched->stopPlayActionAndResetTransform();
		}
		// A tap counts only if the finger never went as far as a swap, not even towards the edge.
		// onGemNodeTapped still reads curGem_, so that is cleared after it.
		if (isTap && touched && isOpen() && !isTriggerMove_ && !singleIsMoved_)
			onGemNodeTapped();
		curGem_ = nullptr;
	};
	listener.ended = [over](const Touch &) { over(true); };
	listener.cancelled = [over](const Touch &) { over(false); };
	director().touches().listen(*nodeGems_, listener);
}

GemBoardView::SwapDirection GemBoardView::judgeDirection(double angle)
{
	// Degrees from atan2, with 0 to the right and 90 up. Each range includes its lower end, so
	// exactly 45 is up. Left takes the rest, on both sides of 180.
	if (angle >= 45 && angle < 135)
		return SwapDirection::UP;
	if (angle >= -45 && angle < 45)
		return SwapDirection::RIGHT;
	if (angle >= -135 && angle < -45)
		return SwapDirection::DOWN;
	return SwapDirection::LEFT;
}

void GemBoardView::onGemNodeClick(Point from, Point to)
{
	if (!curGem_ || !curGem_->gem || !isOpen() || isTriggerMove_)
		return;
	Point way = to - from;
	if (way.length() < swapDistance) {
		// The way is measured from where the touch began, so the gem is put back first; otherwise
		// the offsets would add up with each movement.
		curGem_->stopPlayActionAndResetTransform();
		if (curGem_->checkIsManualMovable())
			curGem_->nodeContainer->setPosition(curGem_->nodeContainer->getPosition() + way);
		return;
	}
	// Set before the cell is checked, so that a pull over the edge of the board does not end as a
	// tap.
	singleIsMoved_ = true;
	int row = curGem_->gem->row, col = curGem_->gem->col;
	// A way of (30, 40) is 50 long at about 53 degrees, so it goes up and the row grows by one.
	switch (judgeDirection(std::atan2(way.y, way.x) * 180 / std::numbers::pi)) {
	case SwapDirection::UP: row++; break;
	case SwapDirection::DOWN: row--; break;
	case SwapDirection::LEFT: col--; break;
	default: col++;
	}
	if (!gemBoard_->checkRCLeagle(row, col)) // the same finger may still go another way
		return;
	// One touch makes one swap at most: further movement is ignored, and lifting the finger leaves
	// the gem's transform alone.
	isTriggerMove_ = true;
	curGem_->nodeContainer->setScale(1);
	curGem_->stopPlayActionAndResetTransform();
	trySwap(curGem_, getGemNodeByRC(row, col));
	endChoice();
}

void GemBoardView::trySwap(const ViewRef<GemNode> &gem, const ViewRef<GemNode> &gem2)
{
	// The goal may be a cell without a gem; then there is no input, and only the first gem shakes.
	if (gem2 && gem->checkIsManualMovable() && gem2->checkIsManualMovable()) {
		host_.notifyUserInput({gem, gem2});
		return;
	}
	for (auto &stuck : {gem, gem2})
		if (stuck)
			stuck->playShakeAction_cantManualMove();
}

void GemBoardView::onGemNodeTapped()
{
	// Copies, since resetSel empties both members before trySwap needs the nodes.
	auto touched = curGem_, chosen = prevGem_;
	// The chosen node may have been recycled since the first tap, which leaves its gem null. If
	// the two are not neighbours, the touched gem becomes the new choice.
	if (chosen && chosen->gem && touched->gem && gemBoard_->isSibling(*chosen->gem, *touched->gem)) {
		resetSel();
		trySwap(chosen, touched);
		return;
	}
	prevGem_ = touched;
	playCue("sound_battle_gemclick");
	showSel(*touched);
	// An empty second node tells the host that this was a tap and not a swap.
	host_.notifyUserInput({touched, nullptr});
}

// --- gems and their nodes

ViewRef<GemNode> GemBoardView::getOrCreateGemNode()
{
	if (unUseGemNodes_.empty()) {
		Ref<Node> made = make<Node>();
		gemsContainer_->addChild(made);
		auto view = ViewRef<GemNode>(made->as<GemNode>());
		view->setCellSize(cell_);
		return view;
	}
	auto view = unUseGemNodes_.back();
	unUseGemNodes_.pop_back();
	view->reset();
	view->node.setVisible(true);
	return view;
}

ViewRef<GemNode> GemBoardView::createGemNodeOnRC(const GemPtr &gem)
{
	auto view = getOrCreateGemNode();
	view->init(gem);
	view->node.setPosition(convRL2Pos(gem->row, gem->col));
	// The id must have no node yet: an older view would drop out of the map without going to
	// unUseGemNodes_.
	return useGemNodes_[gem->gemId] = view;
}

void GemBoardView::recycleGemNode(int gemId)
{
	auto found = useGemNodes_.find(gemId);
	if (found == useGemNodes_.end())
		return;
	found->second->node.setVisible(false);
	// Whoever still holds this view, such as prevGem_, can tell by the null gem that it stands for
	// nothing now.
	found->second->gem = nullptr;
	unUseGemNodes_.push_back(found->second);
	useGemNodes_.erase(found);
}

void GemBoardView::recycleAllGemNode()
{
	// Recycling erases from the map, which would break a loop over its elements, so this takes the
	// first until none is left.
	while (!useGemNodes_.empty())
		recycleGemNode(useGemNodes_.begin()->first);
}

// --- ways over the board

void GemBoardView::initGemBoard(ClientGemBoard &gemBoard)
{
	recycleAllGemNode();
	resetSel();
	// Only the address is kept, so the board has to live as long as this view uses it.
	gemBoard_ = &gemBoard;
	for (auto &gem : gemBoard.getAllGems()) {
		auto view = createGemNodeOnRC(gem);
		// In the middle column the top row waits 2.25 cells below the board's origin and the next
		// row 4.25; each column aside adds one more.
		view->node.setPositionY(basePos_.y - (2.25 + fromCentre(gem->col) + (GemRowNum - gem->row) * 2) * cell_.height);
		view->node.setVisible(false);
	}
}

// Those of the last wave sink away, and the count of matches fades with them.
Tab GemBoardView::tabPlayGemDeparture()
{
	constexpr double sinks = 0.2;
	if (useGemNodes_.empty())
		return {};
	// One cell more than the board's height takes even the top row out of it, to a cell and a half
	// below its lower edge.
	for (auto &[id, view] : useGemNodes_)
		view->node.run(eased(moveBy(sinks, {0, -areaRect_.height - cell_.height}), "EaseSineIn"));
	for (const char *part : {"comboInfoContainer", "hurtInfoContainer"})
		if (Ref<Node> words = comboNode ? comboNode->find(part) : Ref<Node>()) {
			words->stopAllActions();
			words->run(fadeOut(sinks));
		}
	// Stopping the words' actions also dropped the call that clears this flag, so it is cleared
	// here.
	isComboAnimation_ = false;
	return g_t::delay(sinks);
}

// The middle column comes first.
Tab GemBoardView::tabPlayGemArrival(double chessBoardOpacity)
{
	return flow([=, this](Context &) -> Flow<> {
		double longest = 0;
		// Closes the board to touches until the flow has ended.
		gemBoard_->isOperation = true;
		setBoardMaskVisibleWithFade(true); // they come out of the dusk
		playCue("sound_battle_gemfall");
		for (auto &[id, view] : useGemNodes_) {
			// A gem three columns from the middle takes 0.15 s longer, about 0.88 instead of 0.73.
			// The longest time sets the wait below.
			double seconds = 44 / 60.0 + 0.05 * fromCentre(view->gem->col);
			longest = std::max(longest, seconds);
			view->node.setVisible(true);
			view->node.run(eased(moveTo(seconds, convRL2Pos(view->gem->row, view->gem->col)), "EaseSineOut"));
			view->nodeContainer->run(
				sequence({delay(seconds * 0.8), scaleTo(seconds * 0.2, 1.1, 0.88), eased(scaleTo(0.25, 1), "outBack")}));
		}
		chessBoard_->setVisible(true);
		chessBoard_->run(eased(fadeTo(longest, chessBoardOpacity), "EaseSineOut"));
		co_await g_t::delay(longest + 0.1);
		setBoardMaskVisibleWithFade(false);
		gemBoard_->isOperation = false;
	});
}

// The gem that moves right or down passes over the other one.
Tab GemBoardView::tabSwapAct(const ClientGem &gem, const ClientGem &gem2, bool isBack)
{
	auto node = getGemNodeByGemId(gem.gemId), node2 = getGemNodeByGemId(gem2.gemId);
	if (!node || !node2)
		return {};
	// Read at the call and captured as values, so an exchange of the gems' cells afterwards does
	// not change where the nodes go.
	Point place = convRL2Pos(gem.row, gem.col), place2 = convRL2Pos(gem2.row, gem2.col);
	bool isFirstAbove = place2.x - place.x > 0.1 || place.y - place2.y > 0.1;
	// From columns 2 and 3, the first node goes to 3 on the way out; on the way back it returns to
	// 2, its gem's own column. The choice of the upper one is made before this, so it is the same
	// both ways.
	if (!isBack)
		std::swap(place, place2);
	return flow([=, this](Context &) -> Flow<> {
		endChoice();
		if (isBack)
			playCue("sound_battle_gem_errormove");
		node->node.setLocalZOrder(isFirstAbove ? maxGemZOrder : 0);
		node2->node.setLocalZOrder(isFirstAbove ? 0 : maxGemZOrder);
		node->node.run(moveTo(moveTime_Swap, place));
		node2->node.run(moveTo(moveTime_Swap, place2));
		co_await g_t::delay(moveTime_Swap);
		node->node.setLocalZOrder(0);
		node2->node.setLocalZOrder(0);
	});
}

Tab GemBoardView::tabShuffleAct()
{
	return flow([this](Context &) -> Flow<> {
		endChoice();
		for (auto &[id, view] : useGemNodes_) {
			view->updateNodeName();
			view->node.run(eased(moveTo(0.5, convRL2Pos(view->gem->row, view->gem->col)), "EaseSineInOut"));
		}
		co_await g_t::delay(0.6);
	});
}

// A gem goes to its place, bumps against the one above and springs back into shape.
void GemBoardView::fill(GemNode &view) const
{
	view.node.run(eased(moveTo(moveTime_Fill, convRL2Pos(view.gem->row, view.gem->col)), "EaseSineIn"));
	view.stopPlayActionAndResetTransform();
	// Stretched for half of the fall and held for the other half, so that the squash begins on
	// landing. The shape changes on the inner container while the outer node moves, and neither
	// action disturbs the other.
	view.nodeContainer->run(sequence({scaleTo(moveTime_Fill * 0.5, 0.94, 1.08), delay(moveTime_Fill * 0.5),
									  scaleTo(0.06, 1.14, 0.84), eased(scaleTo(0.22, 1), "outBack")}));
}

Tab GemBoardView::tabDropGems(const std::vector<GemPtr> &dropList)
{
	return flow([=, this](Context &) -> Flow<> {
		for (auto &[id, view] : useGemNodes_) // those that were swapped before, too
			view->updateNodeName();
		for (auto &gem : dropList)
			if (auto view = getGemNodeByGemId(gem->gemId))
				fill(*view);
		// Waits for the fall but not for the springing back, which may still run when the next
		// step starts. That is why fill resets the transform first.
		co_await g_t::delay(dropList.empty() ? 0 : moveTime_Fill + 1 / 60.0);
	});
}

Tab GemBoardView::tabNewGems(const std::map<int, std::vector<GemPtr>> &newList)
{
	return flow([=, this](Context &) -> Flow<> {
		for (auto &[col, gems] : newList) {
			int below = 1;
			for (auto &gem : gems) {
				auto view = createGemNodeOnRC(gem);
				// Overrides the place just set, so the gem rises from below: the first of a column
				// starts 1.5 cells under the board's edge, the second 2.5.
				view->node.setPositionY(basePos_.y - ++below * cell_.height + cell_.height / 2);
				fill(*view);
			}
		}
		co_await g_t::delay(newList.empty() ? 0 : moveTime_Fill + 1 / 60.0);
	});
}

void GemBoardView::newSpecialGems(const std::vector<GemPtr> &gems)
{
	for (auto &gem : gems) {
		auto view = createGemNodeOnRC(gem);
		// Full shine is passed outright, so the weaker one that dimFlashes sets does not apply
		// here.
		effects.play("effect_gem_special_" + gemRead::getElementWord(gem->gemFactionType), view->node.getPosition(),
					 BattleDef::zOrder::Z_EFFECT_GEM, GemEffects::fullShine);
		view->nodeContainer->setScale(0.3);
		view->nodeContainer->run(eased(scaleTo(0.25, 1), "outBack"));
		if (gem->gemEffectType == battle::GemEffectTypeEnum::QUAD ||
			gem->gemEffectType == battle::GemEffectTypeEnum::PENTA) // diagonal ones come in silence
			playCue(gem->gemEffectType == battle::GemEffectTypeEnum::PENTA ? "sound_battle_gem_5generate"
																		   : "sound_battle_gem_4generate");
	}
}

} // namespace game
