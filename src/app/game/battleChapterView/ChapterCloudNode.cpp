/*
 * Sends each child cloud across the node from left to right in endless laps, slower from one child
 * to the next.
 */
#include "app/game/battleChapterView/ChapterCloudNode.h"

#include "engine/node/Actions.h"

namespace game {

void ChapterCloudNode::play()
{
	stop();
	node.setVisible(true);
	double width = node.getContentSize().width, seconds = 46, begins = 0.15;
	for (auto &cloud : NodeList(node.getChildren())) {
		double way = width + cloud->getContentSize().width * 2, y = cloud->getPositionY();
		Point from{-cloud->getContentSize().width, y};
		cloud->setPosition(from + Point{way * begins, 0}); // the first ones are on their way
		// The shortened first lap starts at shares 0.15, 0.5, 0.85, 0.45 of the way; whole laps
		// take 46, 63, 80 seconds and so on.
		cloud->run(sequence({moveBy(seconds * (1 - begins), {way * (1 - begins), 0}),
							 forever(sequence({place(from), moveBy(seconds, {way, 0})}))}));
		seconds += 17;
		begins = begins > 0.5 ? begins - 0.4 : begins + 0.35;
	}
}

void ChapterCloudNode::stop()
{
	node.setVisible(false);
	for (auto &cloud : NodeList(node.getChildren()))
		cloud->stopAllActions();
}

} // namespace game
