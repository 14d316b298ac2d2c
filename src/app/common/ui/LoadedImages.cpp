#include "app/common/ui/LoadedImages.h"

#include "app/common/helpers/olderServices.h"
#include "engine/base/Log.h"
#include "engine/draw/Pictures.h"
#include "engine/node/Director.h"

namespace game {

imageManager *gImageManager = nullptr;

imageManager::imageManager()
{
	gImageManager = this;
}
imageManager::~imageManager()
{
	gImageManager = nullptr;
}

static std::string listOf(const std::string &sheet)
{
	return sheet + ".plist";
}

void imageManager::unusePlist(const std::string &sheet)
{
	auto use = uses_.find(sheet);
	if (use == uses_.end() || --use->second > 0)
		return;
	uses_.erase(use);
	director().pictures().removeSheet(listOf(sheet));
}

int imageManager::getUses(const std::string &sheet) const
{
	auto use = uses_.find(sheet);
	return use == uses_.end() ? 0 : use->second;
}

void LoadedImages::loadImages(const std::vector<std::string> &sheets, std::function<void()> callFunc)
{
	auto left = std::make_shared<size_t>(sheets.size());
	for (const std::string &sheet : sheets) {
		asked_.insert(sheet);
		director().pictures().load(*this, getImageFileNameByPlatform(sheet), [this, sheet, left, callFunc](Ref<Texture> picture) {
			if (picture && !loaded_.contains(sheet) && director().pictures().addSheet(listOf(sheet), picture)) {
				log("loaded " + listOf(sheet));
				gImageManager->usePlist(sheet);
				loaded_.insert(sheet);
			}
			if (--*left == 0 && callFunc)
				callFunc();
		});
	}
}

void LoadedImages::freeImages()
{
	for (const std::string &sheet : std::exchange(loaded_, {}))
		gImageManager->unusePlist(sheet);
	asked_.clear();
}

void LoadedImages::onExit()
{
	if (freeImagesOnExit_)
		freeImages();
}

} // namespace game
