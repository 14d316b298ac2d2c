#pragma once

#include "engine/node/Node.h"

namespace engine {

class Label;

// A band with a title on it, as wide as the words need: from the size that it is given up to its parent's width less a margin.
// A title that is longer still has two lines, and the band grows upwards; the letters keep their size.
//
//	Ribbon nodeTitle center,top+24 380x76
//	  Sprite bgTitle style=ribbon
//	  Label txtTitle style=title
//
// The band and the title are placed by it.
class Ribbon : public Node {
public:
	const char *kind() const override { return "Ribbon"; }
	void setContentSize(Size size) override;
	using Node::setContentSize;
	void fit();
	void forgetTitle(Label &title); // another one comes: it is measured without the room that this one was given

protected:
	void onChildrenChanged() override;
	void onEnter() override { fit(); }
	Ref<Node> makeClone() const override { return make<Ribbon>(); }
	void copyTo(Node &copy) const override;

private:
	Size given_;
	bool fitting_ = false;
};

} // namespace engine
