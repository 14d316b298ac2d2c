#pragma once

#include "app/common/ItemInfo.h"
#include "engine/node/View.h"

namespace game {

// A button with a thing and how many of it, "x5". A tap explains it. It stands on the layout of its name.
class commonResourceItem : public View {
public:
	static ViewRef<commonResourceItem> create();
	using View::View;
	void init(const ItemInfo &thing);
};

// A bubble with somebody's head, which springs up where he has something to say. It stands on the layout of its name.
class nodeHeadTip : public View {
public:
	static ViewRef<nodeHeadTip> create();
	explicit nodeHeadTip(Node &layout);
	void initData(const std::string &icon); // a picture; "": the one before stays
};

} // namespace game
