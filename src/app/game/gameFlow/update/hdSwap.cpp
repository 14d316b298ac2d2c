#include "app/common/gameMessageManager.h"
#include "app/common/tabMachine/g_t.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "app/game/gameFlow/sdk/videoMgr.h"
#include "app/game/gameFlow/update/GameHDRes.h"
#include "engine/draw/Pictures.h"
#include "engine/files/FileUtils.h"
#include "engine/node/Director.h"

#include <chrono>

// What is shown while its finer form is missing, and how it changes once that has come.
namespace game {

using namespace UpdateDef;

namespace {

double now()
{
	return std::chrono::duration<double>(std::chrono::system_clock::now().time_since_epoch()).count();
}

std::string fileName(const std::string &path)
{
	return path.substr(path.rfind('/') + 1);
}

} // namespace

std::string GameHDRes::getResPathByFrameName(const std::string &frameName) const
{
	const HDResMgr::Picture *picture = gHDResMgr()->find(frameName);
	return picture ? picture->path : "";
}

// Answers at once: the look-up that has raised it goes on with what stands there afterwards.
void GameHDRes::onCppResEvent(const std::string &eventName, const std::string &param)
{
	if (!initSuccess)
		return;
	if (eventName == HDResEvent::CheckHDMedia || eventName == HDResEvent::CheckSound) {
		startUpdate(getModuleItemByPath(param), eventName);
		return;
	}
	bool isTexture = eventName == HDResEvent::CheckAndCreateTexture || eventName == HDResEvent::CheckHDTexture;
	const HDModule *module = getModuleItemByFilePath(isTexture ? param : getResPathByFrameName(param));
	if (!module || isModuleDownloaded(module->module))
		return;
	if (!isTexture)
		processFrame(param, *module);
	startUpdate(module, eventName);
}

// Most pictures have a smaller form, which the game draws by itself. The others stand there empty, or another one does for them.
void GameHDRes::processFrame(const std::string &frameName, const HDModule &module)
{
	if (module.resStrategy != HDResStrategy::PlaceHolder && module.resStrategy != HDResStrategy::Default)
		return;
	const HDResMgr::Picture &picture = *gHDResMgr()->find(frameName);
	std::string usual;
	if (module.resStrategy == HDResStrategy::Default)
		usual = list_.content["zframesDefaultPlist"][fileName(picture.path)].toText();
	Ref<SpriteFrame> shown = usual.empty() ? nullptr : frameNamed(usual);
	director().pictures().addPlaceHolder(frameName, picture.size, shown);
}

// One at a time for a module, however many of its pictures are looked for.
void GameHDRes::startUpdate(const HDModule *module, const std::string &eventName)
{
	if (!module || isModuleDownloaded(module->module) || !mapDownAndUpdate.insert(module->module).second)
		return;
	bool isSound = eventName == HDResEvent::CheckSound;
	if (isSound || eventName == HDResEvent::CheckHDMedia)
		call("DownAndUpdateMediaResByModule", flow(this, &GameHDRes::downAndUpdateMedia, module->module, isSound));
	else
		call("DownAndUpdateResByModule", tabDownAndUpdateResByModule(module->module));
}

TabOf<Value> GameHDRes::tabDownAndUpdateResByModule(std::string resModule, int hdResPriority)
{
	return flow(this, &GameHDRes::downAndUpdate, std::move(resModule), hdResPriority);
}

Flow<Value> GameHDRes::downAndUpdate(Context &c, std::string resModule, int hdResPriority)
{
	HDModule *module = moduleOf(resModule);
	if (!module)
		co_return Value::table({{"isSuccess", true}, {"moduleName", resModule}});
	if (!module->resReqTime)
		module->resReqTime = now();
	Value result = co_await c.call("down", tabDownResByModule(resModule, hdResPriority));
	if (result["isSuccess"].toBool()) {
		module->resUpdateReqTime = now();
		std::vector<Tab> reloads;
		for (const HDFile &file : module->files)
			if (file.resType == HDResType::PlistData || file.resType == HDResType::Texture ||
				file.resType == HDResType::SpineTexture)
				reloads.push_back(flow(this, &GameHDRes::reload, file.path));
		co_await c.call("reload", g_t::joinWithArray(reloads));
	}
	module->resUpdateFinishTime = module->resFinishTime = now();
	mapDownAndUpdate.erase(resModule);
	send("MESSAGE_HD_RES_DOWNLOAD_AND_UPDATE_OVER", {{"moduleName", resModule}, {"result", result["isSuccess"]}});
	co_return result;
}

// Ends when the pictures in memory have changed to it.
Flow<> GameHDRes::reload(Context &c, std::string path)
{
	auto placed = c.call("placed", g_t::tabError());
	director().pictures().reload(c, path, [context = placed.context] { context->stop(); });
	co_await placed;
}

Flow<> GameHDRes::downAndUpdateMedia(Context &c, std::string resModule, bool isSound)
{
	Value result = co_await c.call("down", tabDownResByModule(resModule));
	mapDownAndUpdate.erase(resModule);
	if (!result["isSuccess"].toBool())
		co_return;
	if (isSound)
		soundAux->updateSoundDownloadRes(resModule);
	else
		videoMgr->updateMediaHDRes(getModuleInfo(resModule)->path);
}

Tab GameHDRes::tabDownAndUpdateResByPath(std::string resPath)
{
	return flow(this, &GameHDRes::downAndUpdateByPath, std::move(resPath));
}

Flow<> GameHDRes::downAndUpdateByPath(Context &c, std::string path)
{
	co_await c.call("down", tabDownResByPath(path));
	co_await c.call("reload", flow(this, &GameHDRes::reload, path));
}

} // namespace game
