#pragma once

#include "engine/node/Node.h"

namespace engine {

// Layers that follow its moves each by a share of its own, so that far ones seem far: 0 stands still, 1 goes along.
class ParallaxNode : public Node {
public:
	using Node::addChild;
	void addChild(const Ref<Node> &child, int z, Point ratio,
				  Point offset); // the offset: where it stands while the node is at 0, 0
	const char *kind() const override { return "ParallaxNode"; }

	void setPosition(Point position) override;
	using Node::setPosition;
	Ref<Node> clone() const override;

protected:
	Ref<Node> makeClone() const override { return make<ParallaxNode>(); }
	void onChildrenChanged() override;
	void onDispose() override;

private:
	struct Layer {
		Ref<Node> node;
		Point ratio, offset;
	};
	void place(const Layer &layer) const;
	std::vector<Layer> layers_;
};

} // namespace engine
