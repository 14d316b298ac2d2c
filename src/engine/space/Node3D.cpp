/*
 * Draws things in space in two passes. While the tree is walked, nodes put themselves into the
 * current View3D; when that view ends, its destructor sorts them and calls drawSeen on each. A
 * node met while no view is current opens one of its own through screenView. Views keep plain
 * pointers to nodes and draw states, so both must outlive the view, and nested views must end in
 * reverse order.
 */
#include "engine/space/Node3D.h"

#include "engine/draw/Painter.h"
#include "engine/node/Director.h"
#include "engine/space/World3D.h"

namespace engine {

static View3D *currentView = nullptr; // only while something is drawn

View3D *View3D::current()
{
	return currentView;
}

View3D::View3D(Painter &painter, const Matrix &toEye, const Matrix &lens, const Frame &frame, uint16_t flag)
	: painter_(painter), toEye_(toEye), flag_(flag), outer_(currentView)
{
	const Rect &box = frame.points, view = painter.view();
	auto flat = [](double x, double y, double width, double height) { return Matrix::of({width, 0, 0, height, x, y}); };
	// Products work from the right: the lens gives -1 to 1, which is stretched over the frame's
	// points (a box from 0 to 800 takes x to 400 * x + 400) and then put at the frame's place.
	// toPicture_ leads from those points to -1 to 1 of the painter's view.
	toFlat_ = Matrix::of(frame.world) * flat(box.x + box.width / 2, box.y + box.height / 2, box.width / 2, box.height / 2) * lens;
	toPicture_ =
		flat(-1 - view.x * 2 / view.width, -1 - view.y * 2 / view.height, 2 / view.width, 2 / view.height) * toFlat_ * toEye_;
	currentView = this;
}

View3D::~View3D()
{
	currentView = nullptr; // what billboards hold is flat
	// Solid things compare as equal and so keep their order: solid A, glass at 3, solid B, glass
	// at 9 become A, B, glass at 9, glass at 3.
	std::stable_sort(seen_.begin(), seen_.end(), [](const Seen &a, const Seen &b) {
		return a.transparent != b.transparent ? b.transparent : a.transparent && a.distance > b.distance;
	});
	for (auto &seen : seen_)
		seen.node->drawSeen(painter_, *this, *seen.state, seen.place);
	currentView = outer_;
}

void View3D::add(Node3D &node, const DrawState &state)
{
	if (node.getCameraMask() & flag_) {
		Matrix place = node.worldMatrix();
		// The eye looks along negative z, so -z is how far ahead the node's origin lies; its
		// extent doesn't count.
		seen_.push_back({place, -toEye_(place.origin()).z, node.isTransparent(), &node, &state});
	}
}

std::optional<Affine> View3D::uprightAt(const Matrix &place) const
{
	// Only origin and scale are used, so a turn of the node has no effect. Points one scaled unit
	// to the right and up are projected too, and their offsets divided by depth give the axes:
	// twice as far away is half as large.
	Vec3 eye = (toEye_ * place).origin(), scale = place.scale();
	auto [at, depth] = toFlat_.homogeneous(eye);
	if (depth < 0.01)
		return {};
	Vec3 right = toFlat_({eye.x + scale.x, eye.y, eye.z}), up = toFlat_({eye.x, eye.y + scale.y, eye.z});
	return Affine{(right.x - at.x) / depth,
				  (right.y - at.y) / depth,
				  (up.x - at.x) / depth,
				  (up.y - at.y) / depth,
				  at.x / depth,
				  at.y / depth};
}

// --- Node3D

void Node3D::setPosition3D(Vec3 position)
{
	z_ = position.z;
	setPosition({position.x, position.y});
}

void Node3D::setScale3D(Vec3 scale)
{
	scaleZ_ = scale.z;
	setScale(scale.x, scale.y);
}

Matrix Node3D::matrix() const
{
	return Matrix::moving(getPosition3D()) * Matrix::turning(getRotation3D()) * Matrix::scaling(getScale3D());
}

void Node3D::setMatrix(const Matrix &matrix)
{
	setPosition3D(matrix.origin());
	setRotation3D(matrix.degrees());
	setScale3D(matrix.scale());
}

// Worked out anew up the parents at each call. It ends below a World3D, whose own place doesn't
// count.
Matrix Node3D::worldMatrix() const
{
	const Node *parent = getParent();
	if (!parent || dynamic_cast<const World3D *>(parent))
		return matrix();
	if (auto space = dynamic_cast<const Node3D *>(parent))
		return space->worldMatrix() * matrix();
	return Matrix::of(parent->worldTransform()) * matrix();
}

void Node3D::setCameraMask(uint16_t mask, bool descendants)
{
	cameraMask_ = mask;
	if (descendants)
		for (auto &child : getChildren())
			if (auto space = dynamic_cast<Node3D *>(child.get()))
				space->setCameraMask(mask);
}

// Among flat nodes there is one eye: before the middle of the screen, whose height it sees at an angle of 60 degrees.
static View3D screenView(Painter &painter)
{
	constexpr double angle = 60;
	Size screen = director().screen().size;
	// At this distance the plane z = 0 just fills the screen, so a unit there is a point: a height
	// of 600 gives 300 / tan(30°), about 520.
	double away = screen.height / 2 / std::tan(angle / 2 * M_PI / 180);
	// Built right in the caller's variable, never copied: the constructor has stored its address
	// as the current view.
	return {painter,
			Matrix::moving({-screen.width / 2, -screen.height / 2, -away}),
			Matrix::perspective(angle, screen.width / screen.height, away / 100, away * 20),
			{{0, 0, screen.width, screen.height}, {}},
			1};
}

void Node3D::draw(Painter &painter, const DrawState &state, bool)
{
	if (!isSeen())
		return;
	if (View3D *view = View3D::current()) {
		view->add(*this, state);
	} else {
		View3D alone = screenView(painter);
		alone.add(*this, state);
	}
}

void Node3D::drawChildren(Painter &painter, const DrawState &state, size_t first, size_t last)
{
	if (View3D::current()) {
		Node::drawChildren(painter, state, first, last);
	} else {
		// Never used by name: it is current for the children below, and its end draws them, sorted
		// together.
		View3D view = screenView(painter);
		Node::drawChildren(painter, state, first, last);
	}
}

void Node3D::copyTo(Node &copy) const
{
	auto &other = static_cast<Node3D &>(copy);
	other.z_ = z_;
	other.scaleZ_ = scaleZ_;
	other.cameraMask_ = cameraMask_;
	Node::copyTo(copy);
}

// --- Model3D

void Model3D::drawSeen(Painter &painter, View3D &view, const DrawState &state, const Matrix &place)
{
	bool usesDepth = depthTest_ || depthWrite_;
	// takeDepth says true once per view. The && keeps a model that neither tests nor writes depth
	// from using that up.
	SeenMesh seen{
		mesh_, view.toPicture() * place, view.toEye() * place, state.tint, depthTest_, depthWrite_, usesDepth && view.takeDepth(),
		cull_};
	if (!joints_.empty()) {
		Matrix toModel = place.inverse();
		for (const Joint &joint : joints_) {
			// From the model to the joint as first bound, on to where the joint is now, and back
			// into the model. While neither has moved this is the identity. The last row is always
			// 0 0 0 1, so 12 numbers are passed on.
			Matrix moved = toModel * joint.node->worldMatrix() * joint.unbound;
			for (int row = 0; row < 3; row++)
				for (int column = 0; column < 4; column++)
					seen.joints.push_back(float(moved.at(column, row)));
		}
	}
	painter.mesh(state.material(texture_.get()), seen);
}

void Model3D::setJoints(const std::vector<Ref<Node3D>> &joints)
{
	joints_.clear();
	// Call this while the figure stands in the pose its mesh was made for. Joints beyond
	// Mesh3D::mostJoints are dropped.
	Matrix model = worldMatrix();
	for (const Ref<Node3D> &joint : joints)
		if (joints_.size() < Mesh3D::mostJoints)
			joints_.push_back({joint, joint->worldMatrix().inverse() * model});
}

void Model3D::copyTo(Node &copy) const
{
	auto &other = static_cast<Model3D &>(copy);
	other.texture_ = texture_;
	other.transparent_ = transparent_;
	other.depthTest_ = depthTest_;
	other.depthWrite_ = depthWrite_;
	other.cull_ = cull_;
	Node3D::copyTo(copy);
}

void Model3D::onDispose()
{
	mesh_ = nullptr;
	texture_ = nullptr;
	joints_.clear();
	Node3D::onDispose();
}

// --- Billboard

void Billboard::drawChildren(Painter &painter, const DrawState &state, size_t, size_t last)
{
	// Of 5 children, a range of 0 to 2 adds nothing and one of 2 to 5 adds the billboard, so it
	// isn't listed for each part.
	if (last < getChildren().size())
		return; // all of them at once
	if (View3D *view = View3D::current()) {
		view->add(*this, state);
	} else {
		View3D alone = screenView(painter);
		alone.add(*this, state);
	}
}

static bool isSame(const Affine &a, const Affine &b)
{
	return a.a == b.a && a.b == b.b && a.c == b.c && a.d == b.d && a.tx == b.tx && a.ty == b.ty;
}

void Billboard::drawSeen(Painter &painter, View3D &view, const DrawState &state, const Matrix &place)
{
	auto world = view.uprightAt(place);
	if (!world)
		return;
	DrawState former = std::exchange(placed_, state);
	placed_.world = *world;
	// The version stays only if look and place are exactly those of the last drawing. Two cameras
	// that see it at different places therefore give it a new stamp each time.
	if (former.look == state.look && isSame(former.world, *world))
		placed_.version = former.version; // nothing to draw anew
	else
		placed_.version = nextStamp();
	Node::drawChildren(painter, placed_, 0, getChildren().size());
}

} // namespace engine
