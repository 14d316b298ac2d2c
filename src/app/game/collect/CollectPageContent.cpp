#include "app/game/collect/CollectPageContent.h"

#include "app/common/ShaderUtil.h"
#include "engine/draw/Pictures.h"
#include "engine/media/FigurePages.h"
#include "engine/node/Director.h"

namespace game {

CollectPageContent::CollectPageContent(Node &content) : View(content)
{
	node.addChild(holder_, -1);
	holder_->addChild(page_, -1);
	holder_->addChild(board_);
	child("nodeUI")->moveTo(*board_);
	picture_->getTexture()->setWrap(engine::Texture::Wrap::repeat, engine::Texture::Wrap::repeat);
	node.setVisible(false);
}

void CollectPageContent::extend(const Ref<engine::Skeleton> &flag, const std::string &file)
{
	flag_ = flag;
	file_ = file;
	auto state = make<ProgramState>(ShaderUtil::getOrCreateProgram("GAME_SHADER_COLLECT_QZ"));
	state->set("_MainTex", picture_->getTexture());
	flag->setProgramState(state);
	flag->setVisible(false);
	engine::preloadSkeleton(*this, file, {}, [this] {
		flag_->setVisible(true);
		draw();
		node.schedule([this](double) {
			if (flag_ && flag_->isShown()) // else another screen covers it
				draw();
		});
	});
}

void CollectPageContent::draw()
{
	followPage();
	picture_->drawOnce(holder_);
}

// The cloth's page fills the texture, however large it is. It changes when the cloth is drawn larger.
void CollectPageContent::followPage()
{
	Ref<engine::Texture> page = flag_->getTexture();
	if (!page || page == page_->getTexture())
		return;
	page_->setTexture(page);
	page_->setContentSize(side, side);
	page_->setPosition(side / 2, side / 2);
	auto place = director().pictures().figures().placeOn(*page, file_, "cloth");
	if (!place)
		return;
	Affine toHolder = Affine{side, 0, 0, -side, 0, side} * *place; // from the cloth, which hangs from its origin
	Size size = node.getContentSize();                             // of the writing
	board_->setContentSize(size);
	board_->setScale(toHolder.a, toHolder.d);
	board_->setPosition(toHolder({-size.width / 2, -size.height}));
}

} // namespace game
