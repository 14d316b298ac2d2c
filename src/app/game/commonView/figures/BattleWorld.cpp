#include "app/game/commonView/figures/BattleWorld.h"

#include "app/common/helpers/curves.h"
#include "app/common/read/resourceRead.h"
#include "app/common/tabMachine/g_t.h"
#include "app/common/widgets/AnimShaker.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "engine/draw/Pictures.h"
#include "engine/draw/RenderTexture.h"
#include "engine/draw/Scenery.h"
#include "engine/draw/Sprite.h"
#include "engine/node/Director.h"
#include "engine/space/Keyframes.h"
#include "engine/space/SceneTable.h"

namespace game {

namespace {

constexpr double slope = 0.295;              // how steeply the ground of the world's table rises, and where its horizon is seen
constexpr double eyeHeight = 3;              // above the ground
constexpr double groundPicture = 24;         // how long one is, in units
constexpr double nearest = 9, farthest = 90; // where plants stand
constexpr int kinds = BattleWorld::plantPictures - 1, trees = 8; // of what grows beside the road; the first ones are trees
constexpr int rockEach = 9;                                      // one of so many things in the foreground

double fraction(double number)
{
	return number - std::floor(number);
}
// By rule, not by chance: a plant stands alike in all battles.
double chance(int plant, int of)
{
	return (Noise(plant, of) + 1) / 2;
}

} // namespace

struct BattleWorld::Plant {
	Ref<Billboard> sign;
	double aside, ahead; // of the eye, when the battle begins
};

BattleWorld::BattleWorld(Node &screen)
	: View(screen), world_(make<World3D>()), camera_(make<Camera3D>()), walk_(KeyframeAction::named("SceneMove"))
{
	node.setVisible(false);
	node.addChild(window_, 0);
	window_->setClippingEnabled(true);
	window_->addChild(world_, 0, "World3D");
	world_->addChild(camera_, 0, "Camera");
	Ref<Node3D> scene = buildScene(sceneTable("battleground_0002")).root;
	world_->addChild(scene, 0);
	land_ = child<Model3D>("Plane_BG");
	ground_ = child<Model3D>("Plane_Ground");
	road_ = child<Model3D>("Plane_Road");

	auto paving = make<ProgramState>(director().pictures().programNamed("roadUVShader"));
	paving->set("realOffset", std::array{0.f, 0.f});
	paving->set("_MainTex_ST", std::array{1.f, 1.f, 0.f, 0.f});
	paving->set("u_haze", 1.f);
	ground_->setProgramState(paving);
	road_->setProgramState(paving);
	plant();

	walk_->setLooping(true);
	scene->run(walk_);
	walk_->play();
	walk_->pause();
	node.schedule([this](double) { update(); });
	onResize();
}

BattleWorld::~BattleWorld() = default;

double BattleWorld::getVerticalFieldOfView(Size design, Size frame)
{
	constexpr double least = 27.7, most = 36.3, widest = 0.75, radian = M_PI / 180; // the first two are horizontal
	double aspect = frame.width / frame.height, designAspect = design.width / design.height;
	double wider = std::clamp((aspect - designAspect) / (widest - designAspect), 0.0, 1.0);
	return 2 * std::atan(std::tan((least + (most - least) * wider) / 2 * radian) / aspect) / radian;
}

// Wide screens see little above the eye's own height. Their picture reaches farther down than the screen, so that the
// horizon and some sky stay in it.
void BattleWorld::onResize()
{
	constexpr double sky = 186;
	live();
	if (picture_)
		picture_->removeFromParent();
	picture_ = nullptr;
	placeFlat();
	Size size = node.getContentSize();
	if (size.width <= 0 || size.height <= 0)
		return;
	double angle = getVerticalFieldOfView(director().screen().designSize, size) * M_PI / 180;
	double unit = size.height / 2 / std::tan(angle / 2); // points of what is a unit large and a unit away
	double below = std::max(0.0, size.height / 2 + slope * unit - (size.height - sky));
	double hidden = size.width <= board_.width ? board_.height : 0;
	window_->setContentSize(size.width, size.height - hidden);
	window_->setPositionY(hidden);
	world_->setContentSize(size.width, size.height + 2 * below);
	world_->setPositionY(-2 * below - hidden);
	camera_->setPerspective(2 * std::atan((size.height / 2 + below) / unit) * 180 / M_PI, size.width / (size.height + 2 * below),
							0.3, 1000);
}

double BattleWorld::getHorizon() const
{
	auto seen = camera_->project({0, slope * 1000, -1000});
	return seen ? seen->y + world_->getPositionY() + window_->getPositionY() : 0;
}

bool BattleWorld::showScene(int64_t sceneID, const Ref<Node> &flat)
{
	std::string ground = resourceRead::getGroundRes(sceneID);
	live();
	node.setVisible(!ground.empty());
	flat->setVisible(ground.empty());
	flat_ = nullptr;
	if (ground.empty()) {
		if (std::string picture = resourceRead::getIcon(sceneID); !picture.empty()) {
			flat_ = Ref<Sprite>(static_cast<Sprite *>(flat.get()));
			flat_->setSpriteFrame(picture);
		}
		flatPart_ = flatPartOf(resourceRead::getSceneResVAnchor(sceneID));
		placeFlat();
		return false;
	}
	Pictures &pictures = director().pictures();
	land_->setTexture(pictures.ownTextureSoon(resourceRead::getSceneRes(sceneID)));
	ground_->setTexture(pictures.ownTextureSoon(ground));
	road_->setTexture(pictures.ownTextureSoon(resourceRead::getRoadRes(sceneID)));
	for (auto &model : {ground_, road_})
		if (auto &texture = model->getTexture())
			texture->setFilter(Texture::Filter::smooth, true);
	auto show = [sceneID](const Ref<Billboard> &sign, int kind) {
		static_cast<ScenerySprite &>(*sign->getChildren()[0]).setPicture(resourceRead::getPlantRes(sceneID, kind));
	};
	for (size_t i = 0; i < plants_.size(); i++)
		show(plants_[i].sign, int(i % kinds) + 1);
	for (size_t i = 0; i < foreground_.size(); i++)
		show(foreground_[i], i % rockEach == 0 ? kinds + 1 : trees + 1 + int(i % (kinds - trees)));
	return true;
}

double BattleWorld::flatPartOf(int anchor)
{
	constexpr double parts[] = {0.5, 1, 0}; // the middle, the top, the bottom
	return parts[std::clamp(anchor, 0, 2)];
}

void BattleWorld::setFlatPart(double part)
{
	flatPart_ = part;
	placeFlat();
}

// It covers the screen in its own proportions. What is too high for that is cut above, below, or both.
void BattleWorld::placeFlat() const
{
	Size screen = node.getContentSize();
	Size picture = flat_ && flat_->getSpriteFrame() ? flat_->getSpriteFrame()->size : Size();
	if (picture.width <= 0 || picture.height <= 0)
		return;
	double scale = std::max(screen.width / picture.width, screen.height / picture.height), height = picture.height * scale;
	flat_->setContentSize(picture.width * scale, height);
	flat_->setPosition(screen.width / 2, height / 2 + (screen.height - height) * flatPart_);
}

// --- what grows beside the road

void BattleWorld::plant()
{
	constexpr int count = 84;
	for (int i = 0; i < count; i++) {
		bool isTree = i % kinds < trees;
		double from = isTree ? 5 : 2.6, width = isTree ? 17 : 9;
		plants_.push_back({addPlant(), (i % 2 ? 1 : -1) * (from + width * chance(i, 1)), (farthest - nearest) * chance(i, 2)});
	}
	placePlants();
}

Ref<Billboard> BattleWorld::addPlant()
{
	constexpr double pointSize = 0.026; // of their pictures
	auto sign = make<Billboard>();
	auto picture = make<ScenerySprite>();
	picture->setAnchorPoint({0.41, 0.135}); // where it stands on the ground
	sign->addChild(picture, 0);
	sign->setScale3D(pointSize);
	sign->setCascadeOpacityEnabled(true);
	child("Wayside")->addChild(sign, 0);
	return sign;
}

void BattleWorld::showForeground()
{
	constexpr int count = 44;
	constexpr double closest = 5, reach = 12;  // how far away they stand
	constexpr double path = 0.5;               // its width, as a part of the road's
	constexpr double small = 0.2, rock = 0.55; // their sizes, as parts of a plant's beside the road
	road_->setScaleX(road_->getScaleX() * path);
	for (int i = 0; i < count; i++) {
		double ahead = closest + reach * (i + chance(i, 3)) / count, edge = 0.1 * ahead;
		foreground_.push_back(addPlant());
		foreground_.back()->setScale3D(foreground_.back()->getScaleX() *
									   (i % rockEach ? small + 0.4 * std::pow(chance(i, 5), 2) : rock));
		foreground_.back()->setPosition3D({(i % 2 ? 1 : -1) * edge * (1 + 1.6 * chance(i, 4)), ahead, -eyeHeight});
	}
}

// Who has been passed stands far ahead again, and comes out of the haze.
void BattleWorld::placePlants()
{
	double now = walked() * groundPicture;
	if (now == plantsFor_)
		return;
	plantsFor_ = now;
	constexpr double way = farthest - nearest, haze = 20, closeBy = 2;
	for (Plant &plant : plants_) {
		double ahead = way * fraction((plant.ahead - now) / way);
		plant.sign->setPosition3D({plant.aside, nearest + ahead, -eyeHeight});
		plant.sign->setOpacity(255 * std::clamp(std::min((way - ahead) / haze, ahead / closeBy), 0.0, 1.0));
	}
}

// --- moving, and standing still

void BattleWorld::update()
{
	constexpr int enough = 3; // frames, until it is taken for standing
	placePlants();
	stillFrames_ = isMoving() ? 0 : stillFrames_ + 1;
	if (stillFrames_ == 0)
		live();
	else if (stillFrames_ >= enough && window_->isVisible() && node.isShown())
		stand();
}

bool BattleWorld::isMoving() const
{
	Pictures &pictures = director().pictures();
	return isWalking_ || camera_->as<AnimShaker>()->isRunning() || pictures.scenery().isPainting() ||
		   !pictures.isPainted(pictures.lastPainting());
}

void BattleWorld::stand()
{
	Size size = window_->getContentSize();
	if (!picture_) { // kept for the next time
		double perPoint = director().screen().contentScaleFactor;
		Rect points{0, 0, size.width, size.height},
			pixels{0, 0, std::ceil(size.width * perPoint), std::ceil(size.height * perPoint)};
		if (pixels.width < 1 || pixels.height < 1)
			return;
		picture_ = make<RenderTexture>(int(pixels.width), int(pixels.height));
		picture_->setVirtualViewport(window_->getPosition(), points, pixels);
		picture_->setScale(size.width / pixels.width, size.height / pixels.height);
		picture_->setPosition(window_->getPosition() + Point{size.width / 2, size.height / 2});
		node.addChild(picture_, 0);
	}
	picture_->drawOnce(window_);
	picture_->setVisible(true);
	window_->setVisible(false);
}

void BattleWorld::live()
{
	if (picture_)
		picture_->setVisible(false);
	window_->setVisible(true);
}

double BattleWorld::walked() const
{
	auto &uniforms = ground_->getProgramState()->uniforms();
	return -std::get<std::array<float, 4>>(uniforms.at("_MainTex_ST"))[3] -
		   std::get<std::array<float, 2>>(uniforms.at("realOffset"))[1];
}

void BattleWorld::goOn()
{
	if (walk_->frame() < walk_->lastFrame())
		return;
	ground_->getProgramState()->set("realOffset", std::array{0.f, float(-walked())});
	walk_->play();
}

Tab BattleWorld::tabMoveForward()
{
	return Tab{{"s1",
				[this](Context &c) {
					soundAux->playName("sound_battle_footstep");
					goOn();
					isWalking_ = true;
					walk_->setFrameEventHandler([this, &c, life = c.life()](const std::string &) {
						walk_->pause();
						isWalking_ = false;
						if (!life.expired())
							c.stop();
					});
					walk_->resume();
				}},
			   {"event", g_t::empty_event}};
}

void BattleWorld::shake(double seconds, int strength, double interval)
{
	live();
	stillFrames_ = 0;
	camera_->as<AnimShaker>()->run(seconds, {.diff_max = strength, .interval = interval, .diff_scale = 0.01});
}

void BattleWorld::stopShake()
{
	camera_->as<AnimShaker>()->stop();
}

} // namespace game
