#include "app/common/ui/ClickEffectMgr.h"

#include "app/common/read/panelClickEffectRead.h"

#include <utility>

namespace game {

ClickEffectMgr *gClickEffectMgr = nullptr;

ClickEffectMgr::ClickEffectMgr()
{
	gClickEffectMgr = this;
}
ClickEffectMgr::~ClickEffectMgr()
{
	gClickEffectMgr = nullptr;
}

void ClickEffectMgr::setPanelClickEffect(const std::string &className)
{
	clickEffectTemp_[className] = std::exchange(isPanelClickEffect_, panelClickEffectRead::getIsHideGlobalClick(className));
}

void ClickEffectMgr::restorePanelClickEffect(const std::string &className)
{
	if (auto saved = clickEffectTemp_.extract(className))
		isPanelClickEffect_ = saved.mapped();
}

} // namespace game
