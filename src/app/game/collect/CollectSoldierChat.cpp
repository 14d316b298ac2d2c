#include "app/game/collect/CollectSoldierChat.h"

#include "app/common/localized/i18n.h"
#include "app/common/read/collectRead.h"
#include "engine/base/Random.h"
#include "engine/node/Actions.h"

namespace game {

void CollectSoldierChat::show(int collectType)
{
	texts_ = collectRead::getCollectBaseCfg(collectType)["Text"];
	node.setVisible(true);
	node.stopAllActions();
	next();
}

void CollectSoldierChat::hide()
{
	node.setVisible(false);
	node.stopAllActions();
}

void CollectSoldierChat::next()
{
	anchors_[anchor_]->setVisible(false);
	anchor_ = 1 - anchor_;
	const Ref<Node> &anchor = anchors_[anchor_];
	anchor->setVisible(true);
	auto &bubble = bubbles_[anchor_];
	if (!bubble) {
		bubble = CommonTalk::create();
		anchor->addChild(Ref<Node>(&bubble->node));
	}
	bool isLeft = anchor_ == 0;
	bubble->updateView({.txt = nextText(),
						.maxW = 250,
						.horizontalPlace = isLeft ? CommonTalk::Horizontal::Left : CommonTalk::Horizontal::Right,
						.arrowHDirection = isLeft ? CommonTalk::Horizontal::Left : CommonTalk::Horizontal::Right});
	auto hundredths = [](int from, int to) { return double(randomWhole(from, to)) / 100; };
	node.run(sequence({delay(hundredths(500, 700)), call([anchor] { anchor->setVisible(false); }), delay(hundredths(100, 200)),
					   call([this] { next(); })}));
}

Value CollectSoldierChat::nextText()
{
	auto count = int64_t(texts_.size());
	if (!count)
		return "UNKNOWN";
	if (count <= 2)
		text_ = text_ % count + 1;
	else
		for (int64_t former = text_; text_ == former || !text_;)
			text_ = randomWhole(1, int(count));
	return i18nt(texts_.at(text_));
}

} // namespace game
