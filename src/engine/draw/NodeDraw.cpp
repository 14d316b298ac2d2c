// How nodes are drawn, and what of their look goes on to their children.

#include "engine/draw/Groups.h"
#include "engine/draw/Painter.h"
#include "engine/draw/Program.h"
#include "engine/node/Director.h"
#include "engine/node/View.h"

namespace engine {

// Works out how the node is to be drawn, after something has changed.
void Node::refresh(const DrawState &from)
{
	changed_ = placed_ = false;
	if (!shown_)
		shown_ = std::make_unique<Shown>();
	shown_->from = from.version;
	shown_->fromLook = from.look;
	DrawState &own = shown_->own;
	// A new stamp in both version and look makes the children refresh in their turn. replace()
	// renews version alone, so there they only move.
	own.version = own.look = nextStamp();
	own.world = from.world * transform();
	// Bytes of 0 to 255 become factors: an opacity of 128 under a parent at 0.5 gives about 0.251.
	constexpr double part = 1 / 255.0;
	double opacity = from.opacity * opacity_ * part, red = from.red * color_.r * part, green = from.green * color_.g * part,
		   blue = from.blue * color_.b * part;
	// The node's own shift counts only while gray is on; otherwise it takes just what comes from
	// above.
	Hsl hsl = look_ && look_->gray ? from.hsl + look_->hsl : from.hsl;
	bool modifies = !look_ || look_->opacityModifiesColor;
	// Additive nodes without a program or colour shift keep the default blend, and tintOf() gives
	// them alpha 0 instead. So the blend doesn't part them from ordinary sprites when draws are
	// joined.
	bool glows = look_ && look_->blend == Blend::additive() && !look_->program && hsl == Hsl();
	// Strengths multiply down the tree in whole steps: 128 under 128 gives 64.
	uint8_t shine = look_ ? uint8_t(from.shine * look_->shine / 255) : from.shine;
	Blend blend = look_ && !glows ? look_->blend : Blend();
	// The tint is worked out again only if something it depends on differs; a new world or mask
	// doesn't touch it.
	if (glows != own.glows || shine != own.shine || blend != own.blend || opacity != own.opacity || red != own.red ||
		green != own.green || blue != own.blue || hsl != own.hsl || modifies != own.opacityModifiesColor) {
		own.opacity = opacity;
		own.red = red;
		own.green = green;
		own.blue = blue;
		own.hsl = hsl;
		own.opacityModifiesColor = modifies;
		own.glows = glows;
		own.shine = shine;
		own.blend = blend;
		own.settle();
	}
	own.mask = from.mask;
	const MaskChain *maskBelow = from.mask;
	if (look_) {
		Look &look = *look_;
		own.program = look.program ? look.program.get() : nullptr;
		const MaskChain *mask = from.mask;
		if (look.mask) {
			// The link lives in this node's Look and points on to the outer masks, so states that
			// carry it hold a pointer into the node.
			look.chain = {look.mask, from.mask};
			mask = &look.chain;
		} else if (look.joinsMask) {
			// A joining node takes the mask of its nearest masked ancestor. If that is already in
			// force the chain stays as it is, so the same mask isn't applied twice.
			for (const Node *node = parent_; node; node = node->parent_)
				if (node->look_ && node->look_->mask) {
					mask = from.mask && from.mask->holds(node->look_->mask) ? from.mask : &node->look_->chain;
					break;
				}
		}
		// The node's picture and its descendants are masked independently: own.mask serves the
		// one, maskBelow the others.
		if (look.maskSelf)
			own.mask = mask;
		if (look.maskDescendants)
			maskBelow = mask;
	}
	// Without children the state below isn't filled in, so a first child needs a refresh() here
	// before drawChildren() hands that state on.
	if (children_.empty())
		return;
	DrawState &below = shown_->below;
	below.world = own.world;
	// What doesn't cascade starts again at 1 for the children.
	below.opacity = cascadeOpacity_ ? own.opacity : 1;
	below.red = cascadeColor_ ? own.red : 1;
	below.green = cascadeColor_ ? own.green : 1;
	below.blue = cascadeColor_ ? own.blue : 1;
	below.hsl = look_ && look_->cascadeGray ? own.hsl : Hsl();
	below.mask = maskBelow;
	below.shine = own.shine;
	below.version = below.look = own.version;
}

// The same when it only stands elsewhere than before.
void Node::replace(const DrawState &from)
{
	// Needs the state of an earlier refresh(). The look stamp stays, so children that compare it
	// take this shorter way too.
	placed_ = false;
	shown_->from = from.version;
	DrawState &own = shown_->own;
	own.version = nextStamp();
	own.world = from.world * transform();
	if (children_.empty())
		return;
	shown_->below.world = own.world;
	shown_->below.version = own.version;
}

void Node::visit(Painter &painter, const DrawState &from)
{
	if (!visible_)
		return;
	// Three cases: another look needs refresh(), another place only replace(), and with neither
	// the state of the last visit still holds. The flag goes on to draw() to tell them apart.
	bool changed = true;
	if (changed_ || !shown_ || shown_->fromLook != from.look)
		refresh(from);
	else if (placed_ || shown_->from != from.version)
		replace(from);
	else
		changed = false;
	if (look_)
		paintSpecial(painter, changed);
	else if (children_.empty())
		draw(painter, shown_->own, changed);
	else
		paint(painter, changed);
}

void Node::visitAnyway(Painter &painter, const DrawState &from)
{
	bool visible = std::exchange(visible_, true);
	visit(painter, from);
	visible_ = visible;
}

void Node::drawAlone(Painter &painter, const DrawState &from)
{
	DrawState place = from;
	if (parent_)
		place.world = from.world * parent_->worldTransform();
	// The new stamp matches no parent's, so the next ordinary visit() refreshes the node instead
	// of keeping the state made here.
	place.settle();
	refresh(place);
	draw(painter, shown_->own, true);
}

// Children of negative z, the node's own picture, the other children.
void Node::paint(Painter &painter, bool changed)
{
	if (children_.empty()) {
		draw(painter, shown_->own, changed);
		return;
	}
	// The count stops at the first child of z 0 or more, so it relies on the children being sorted
	// by z.
	size_t behind = 0;
	while (behind < children_.size() && children_[behind]->z_ < 0)
		behind++;
	if (behind > 0)
		drawChildren(painter, shown_->below, 0, behind);
	draw(painter, shown_->own, changed);
	if (behind < children_.size())
		drawChildren(painter, shown_->below, behind, children_.size());
}

// The same for a node that clips or belongs to a render group.
void Node::paintSpecial(Painter &painter, bool changed)
{
	const Look &look = *look_;
	// The place is marked before the anchor draws anything, so the group's pictures lie beneath
	// the anchor's own.
	if (look.isGroupAnchor)
		painter.groupPlace(this);
	Node *anchor =
		look.group != 0 && !look.isGroupAnchor ? director().groups().anchorOf(*this, look.group, painter.root) : nullptr;
	if (anchor && anchor != this && !look.groupPassesOn && !children_.empty()) {
		// the node's own picture alone belongs to the group
		painter.enterGroup(anchor);
		draw(painter, shown_->own, changed);
		painter.leaveGroup();
		drawChildren(painter, shown_->below, 0, children_.size());
		return;
	}
	// The group is entered before the clip is pushed, so both ends of the clip stand in the same
	// list as what they cut. Leaving goes in reverse order.
	if (anchor)
		painter.enterGroup(anchor);
	if (look.clips)
		painter.pushClip(shown_->own.world, size_);
	paint(painter, changed);
	if (look.clips)
		painter.popClip();
	if (anchor)
		painter.leaveGroup();
}

void Node::drawChildren(Painter &painter, const DrawState &state, size_t first, size_t last)
{
	// The size is read anew each round, so a list that gets shorter during a visit ends the loop.
	for (size_t i = first; i < last && i < children_.size(); i++)
		children_[i]->visit(painter, state);
}

// --- look

Look &Node::look()
{
	// Made on first use. Each call marks the node as changed, even if nothing is then written, so
	// getters read look_ directly and some setters compare first.
	if (!look_) {
		look_ = std::make_unique<Look>();
		look_->hsl = Hsl::gray(); // what setGray() alone shows
	}
	changed_ = true;
	return *look_;
}

void Node::setGray(bool gray)
{
	if (gray == isGray())
		return;
	look().gray = gray;
}

bool Node::isGray() const
{
	return look_ && look_->gray;
}
void Node::setHsl(int hue, int saturation, int lightness)
{
	look().hsl = {hue, saturation, lightness};
}
void Node::setCascadeGrayEnabled(bool cascade)
{
	look().cascadeGray = cascade;
}

void Node::setCascadeGrayEnabledEx(bool cascade)
{
	setCascadeGrayEnabled(cascade);
	for (auto &child : children_)
		child->setCascadeGrayEnabledEx(cascade);
}

void Node::setBlendFunc(const Blend &blend)
{
	look().blend = blend;
}
void Node::setShine(uint8_t strength)
{
	// A node without a look counts as 255, so setting that makes none.
	if (strength != (look_ ? look_->shine : 255))
		look().shine = strength;
}
void Node::setProgramState(const Ref<ProgramState> &program)
{
	look().program = program;
}

const Ref<ProgramState> &Node::getProgramState() const
{
	// Gives the returned reference something lasting to refer to when there is no look.
	static const Ref<ProgramState> none;
	return look_ ? look_->program : none;
}

void Node::setClippingEnabled(bool clips)
{
	if (clips != isClippingEnabled())
		look().clips = clips;
}

bool Node::isClippingEnabled() const
{
	return look_ && look_->clips;
}
void Node::setMask(const Ref<Node> &sprite)
{
	Look &own = look();
	own.mask = sprite;
	// The node masks itself unless only its descendants were chosen before; in that case the
	// choice stands.
	own.maskSelf |= !own.maskDescendants;
}

void Node::setMaskCascadeEx(bool self, bool descendants, bool join)
{
	Look &own = look();
	own.maskSelf = self;
	own.maskDescendants = descendants;
	own.joinsMask = join;
}

void Node::setGroupID(int id, bool anchor)
{
	Look &own = look();
	// Taken out under the old id before that is overwritten, or the entry would stay behind. Id 0
	// means no group and can't have an anchor.
	if (own.isGroupAnchor)
		director().groups().remove(own.group, this);
	own.group = id;
	own.isGroupAnchor = anchor && id != 0;
	if (own.isGroupAnchor)
		director().groups().add(id, this);
}

int Node::getGroupID() const
{
	return look_ ? look_->group : 0;
}
void Node::setGroupPassedOn(bool passOn)
{
	look().groupPassesOn = passOn;
}
bool Node::isGroupPassedOn() const
{
	return look_ && look_->groupPassesOn;
}

void Node::dropLook()
{
	if (look_ && look_->isGroupAnchor && hasDirector())
		director().groups().remove(look_->group, this);
	look_.reset();
}

void Node::copyLook(Node &copy) const
{
	if (!look_)
		return;
	Look own = *look_;
	// Registers the copy as an anchor in its own right, which the plain assignment below wouldn't
	// do. The chain is emptied since it belongs to the original; refresh() builds the copy's own.
	copy.setGroupID(own.group, own.isGroupAnchor);
	own.chain = {};
	copy.look() = own;
}

// --- draw state

uint64_t nextStamp()
{
	static uint64_t last = 0; // only ever compared for being the same
	return ++last;
}

bool MaskChain::same(const MaskChain *a, const MaskChain *b)
{
	// Stops as soon as both reach the same link, so a shared tail costs nothing. If one chain ends
	// earlier, its null differs from the other's link and they are not the same.
	for (; a != b; a = a->outer, b = b->outer)
		if (!a || !b || !(a->sprite == b->sprite))
			return false;
	return true;
}

bool MaskChain::holds(const Ref<Node> &mask) const
{
	for (const MaskChain *at = this; at; at = at->outer)
		if (at->sprite == mask)
			return true;
	return false;
}

void DrawState::settle()
{
	// Must follow any change of the fields that tintOf() reads, as tint and adjusts are derived
	// from them here.
	version = look = nextStamp();
	adjusts = hsl != Hsl();
	tint = tintOf({255, 255, 255, 255});
}

Tint DrawState::tintOf(Color color) const
{
	auto byte = [](double value) { return uint8_t(int(std::clamp(value + 0.5, 0.0, 255.0))); };
	// White at opacity 0.5 becomes 128 in all four bytes, or 255, 255, 255, 128 if opacity doesn't
	// modify colour. Shine dims additive pictures only.
	double a = opacity * color.a, f = opacityModifiesColor ? a * (1 / 255.0) : 1;
	if (glows || blend == Blend::additive())
		f *= shine * (1 / 255.0);
	return {byte(color.r * red * f), byte(color.g * green * f), byte(color.b * blue * f), byte(glows ? 0 : a),
			int16_t(hsl.hue),        int16_t(hsl.saturation),   int16_t(hsl.lightness),   0};
}

} // namespace engine
