#include "app/common/gameMessageManager.h"
#include "app/common/tabMachine/g_t.h"
#include "app/game/gameFlow/mgr/ResMgr.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "app/game/gameFlow/sdk/videoMgr.h"
#include "app/game/gameFlow/update/GameHDRes.h"
#include "engine/base/AtEnd.h"
#include "engine/draw/Pictures.h"
#include "engine/files/FileUtils.h"
#include "engine/node/Director.h"

#include <chrono>

// What is shown while its finer form is missing, and how it changes once that has come.
namespace game {

using namespace UpdateDef;

namespace {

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
	if (eventName == HDResEvent::CheckAndCreateLocalSpriteFrame && gResMgr)
		gResMgr->checkAndCreateSpriteFrameLocal({param});
	if (!initSuccess)
		return;
	bool isFrame = eventName == HDResEvent::CheckAndCreateSpriteFrame || eventName == HDResEvent::CheckHDSpriteFrame,
		 isTexture = eventName == HDResEvent::CheckAndCreateTexture || eventName == HDResEvent::CheckHDTexture;
	const HDModule *module = getModuleItemByFilePath(isFrame ? getResPathByFrameName(param) : param);
	if (!module || isModuleDownloaded(module->module))
		return;
	if (isFrame)
		processFrame(param, *module);
	else if (isTexture)
		processTexture(param, *module);
	if (mapDownAndUpdate.insert(module->module).second) // one at a time, however many of its files are looked for
		call("DownAndUpdateResByModule", tabDownAndUpdateResByModule(module->module));
}

// Most pictures have a smaller form, which the game draws by itself. The others stand there empty, or another one does for them.
void GameHDRes::processFrame(const std::string &frameName, const HDModule &module)
{
	if (module.resStrategy != HDResStrategy::PlaceHolder && module.resStrategy != HDResStrategy::Default)
		return;
	if (director().pictures().loadedFrame(frameName)) // all that show it change with it
		return;
	const HDResMgr::Picture &picture = *gHDResMgr()->find(frameName);
	std::string usual;
	if (module.resStrategy == HDResStrategy::Default)
		usual = list_.content["zframesDefaultPlist"][fileName(picture.path)].toText();
	Ref<SpriteFrame> shown = usual.empty() ? nullptr : frameNamed(usual);
	director().pictures().addPlaceHolder(frameName, picture.size, shown);
}

// The same for a picture that fills a texture of its own.
void GameHDRes::processTexture(const std::string &path, const HDModule &module)
{
	if (module.resStrategy != HDResStrategy::PlaceHolder && module.resStrategy != HDResStrategy::Default)
		return;
	const Value &usuals = list_.content["zframesDefaultSingle"];
	std::string file = fileName(path), usual;
	if (module.resStrategy == HDResStrategy::Default)
		usual = usuals[file].toText(usuals[file.substr(0, file.rfind('.')) + ".png"].toText());
	Pictures &pictures = director().pictures();
	for (const std::string &name : gHDResMgr()->namesIn(path))
		if (!pictures.texture(name))
			pictures.addEmptyTexture(name, usual.empty() ? nullptr : pictures.ownTexture(usual));
}

TabOf<Value> GameHDRes::tabDownAndUpdateResByModule(std::string resModule, int hdResPriority)
{
	return flow(this, &GameHDRes::downAndUpdate, std::move(resModule), hdResPriority);
}

Flow<Value> GameHDRes::downAndUpdate(Context &c, std::string resModule, int hdResPriority)
{
	HDModule *module = moduleOf(resModule);
	bool isSuccess = !module;
	AtEnd over{[&, this, alive = life()] {
		if (alive.expired())
			return;
		if (module)
			module->resUpdateFinishTime = module->resFinishTime = downloadClock();
		mapDownAndUpdate.erase(resModule);
		send("MESSAGE_HD_RES_DOWNLOAD_AND_UPDATE_OVER", {{"moduleName", resModule}, {"result", isSuccess}});
	}};
	if (!module)
		co_return Value::table({{"isSuccess", true}, {"moduleName", resModule}});
	if (!module->resReqTime)
		module->resReqTime = downloadClock();
	Value result = co_await c.call("down", tabDownResByModule(resModule, hdResPriority));
	isSuccess = result["isSuccess"].toBool();
	if (isSuccess) {
		module->resUpdateReqTime = downloadClock();
		std::vector<Tab> reloads;
		bool hasSounds = false;
		for (const HDFile &file : module->files) {
			hasSounds |= file.resType == HDResType::Sound;
			if (file.resType == HDResType::Media)
				videoMgr->updateMediaHDRes(file.path);
			else if (file.resType == HDResType::PlistData || file.resType == HDResType::Texture ||
					 file.resType == HDResType::SpineTexture)
				reloads.push_back(flow(this, &GameHDRes::reload, file.path));
		}
		if (hasSounds) // their module has the name of the cue sheet
			soundAux->updateSoundDownloadRes(resModule);
		co_await c.call("reload", g_t::joinWithArray(reloads));
	}
	co_return result;
}

// Ends when the pictures in memory have changed to it.
Flow<> GameHDRes::reload(Context &c, std::string path)
{
	auto placed = c.call("placed", g_t::tabError());
	director().pictures().reload(c, path, [context = placed.context] { context->stop(); });
	co_await placed;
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
