#pragma once

#include <map>
#include <string>

namespace game {

// Whether the screen in front plays a tap effect of its own, so that the one for all taps keeps quiet.
// Each screen sets it when it opens and gives the former answer back when it leaves.
class ClickEffectMgr {
public:
	ClickEffectMgr();
	~ClickEffectMgr();
	ClickEffectMgr(const ClickEffectMgr &) = delete;

	void setIsPanelClickEffect(bool flag) { isPanelClickEffect_ = flag; }
	bool getIsPanelClickEffect() const { return isPanelClickEffect_; }
	void setPanelClickEffect(const std::string &className);
	void restorePanelClickEffect(const std::string &className);

private:
	bool isPanelClickEffect_ = true;
	std::map<std::string, bool> clickEffectTemp_; // by class: the answer before it opened
};

extern ClickEffectMgr *gClickEffectMgr;

} // namespace game
