#include "app/game/collect/CollectPageContent.h"

namespace game {

constexpr double sharp = 2; // pixels a point

CollectPageContent::CollectPageContent(Node &content)
	: View(content), picture_(make<engine::RenderTexture>(int(size.width * sharp), int(size.height * sharp)))
{
	holder_->setContentSize(size);
	holder_->setScale(sharp);
	node.addChild(holder_, -1);
	child("nodeUI")->moveTo(*holder_);
	node.setVisible(false);
}

void CollectPageContent::setPattern(const std::string &picture)
{
	auto cloth = make<Sprite>(picture);
	cloth->setPosition(size.width / 2, size.height / 2);
	holder_->addChild(cloth, -1);
}

void CollectPageContent::draw()
{
	picture_->drawOnce(holder_);
}

} // namespace game
