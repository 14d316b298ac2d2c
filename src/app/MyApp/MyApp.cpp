#include "app/MyApp/MyApp.h"

#include "app/common/ConfigManager.h"
#include "app/common/gameMessageManager.h"
#include "app/common/localized/i18n.h"
#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "engine/files/Json.h"
#include "engine/files/localSettingRead.h"
#include "engine/layout/Layouts.h"
#include "engine/text/FontModelMgr.h"

namespace game {

MyApp *gApp = nullptr;

void MyApp::run(bool isDeveloper)
{
	log("开始游戏");
	gTexts->isDebug = isDeveloper || localSettings().getItem("Game:Cheat:cheatLabel-bool");
	registerFontModels();
	scenes_.enterMainScene();
	if (isDeveloper)
		changedFiles();
}

void MyApp::registerFontModels()
{
	auto &models = FontModelMgr::getInstance();
	models.clear();
	models.setFontFileDirPrefix("fonts/");
	for (const Value &row : gConfig->getCustomTable("font_model_config").items())
		models.addFontModel(Json::encode(row));
}

std::vector<std::string> MyApp::changedFiles()
{
	std::vector<std::string> changed;
	std::map<std::string, std::pair<int64_t, int64_t>> now;
	for (std::string folder : {"tables", "texts", "layouts", "styles"})
		for (auto &entry : files().listAll(folder)) {
			std::string name = folder + "/" + entry.name;
			if (entry.isFolder)
				continue;
			now[name] = {files().modified(name), files().size(name)};
			if (auto known = stamps_.find(name); known == stamps_.end() || known->second != now[name])
				changed.push_back(name);
		}
	for (auto &[name, stamp] : stamps_)
		if (!now.contains(name))
			changed.push_back(name);
	stamps_ = std::move(now);
	return changed;
}

bool MyApp::callReloadPex4Dev(bool refresh)
{
	files().purgeCachedEntries();
	auto changed = changedFiles();
	if (changed.empty()) {
		log("[开发调试]未修改过任何pex文件!!!");
		return false;
	}
	for (auto &name : changed)
		log("[开发调试]更新文件: " + name);
	gConfig->unloadAll();
	layouts().forget();
	registerFontModels();
	gConfig->loadLocalization(gConfig->getLanguage());
	send("MESSAGE_LOCALIZATION_CHANGED");
	if (refresh) {
		scenes_.rebuildMainView();
		log("[开发调试]mainCity已重载");
	}
	return true;
}

void MyApp::returnToMainScene4Dev()
{
	callReloadPex4Dev(false);
	scenes_.enterMainScene();
}

void MyApp::setGround(Ground ground)
{
	auto listeners = listeners_;
	for (auto &[owner, callback] : listeners)
		if (!owner.expired())
			callback(ground);
	std::erase_if(listeners_, [](auto &listener) { return listener.first.expired(); });
}

} // namespace game
