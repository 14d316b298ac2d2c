#pragma once

#include "app/common/tabMachine/Flow.h"
#include "engine/node/View.h"

namespace engine {
class Billboard;
class Camera3D;
class KeyframeAction;
class Model3D;
class RenderTexture;
class Sprite;
class World3D;
} // namespace engine

namespace game {

// What battles and duels stand on, as a world in space: a land far away, the ground with its road before it, and what grows
// beside that. Its node fills the screen. One may walk on through it, and a shake of its camera shows how deep it is.
//
// While nothing moves it is drawn only once: its picture stands in its place.
//
// The eye stands at the origin. The ground rises before it, so that the horizon lies above the middle of the screen.
class BattleWorld : public View {
public:
	static constexpr int plantPictures = 15; // of a land; the last one is a rock, for the foreground
	explicit BattleWorld(Node &screen);
	~BattleWorld() override;

	bool showScene(int64_t sceneID, const Ref<Node> &flat); // false: the scene is but a picture, which this sprite shows instead
	// Of such a picture that is higher than the screen: 1 its top is seen, 0 its bottom. Its row says it, too, as a
	// SceneResVAnchorType.
	void setFlatPart(double part);
	static double flatPartOf(int anchor);
	Tab tabMoveForward();                                             // one step of the way, with its sound
	void shake(double seconds, int strength, double interval = 0.01); // seconds between two steps
	void stopShake();
	// on the lower edge; where it is as wide as the screen, nothing is drawn
	void setHiddenBy(Size board) { board_ = board, onResize(); }
	double getHorizon() const; // its height in the node
	// For screens on which no board covers what lies at one's feet: a path in place of the road, and stones and tufts beside it.
	// Once, and before the first showScene(), which gives them their pictures.
	void showForeground();

	// Of the camera, in degrees: a screen wider than the design sees more at the sides, up to a limit.
	static double getVerticalFieldOfView(Size design, Size frame);

private:
	struct Plant;
	void onResize() override; // the camera follows
	void placeFlat() const;
	void plant();
	Ref<Billboard> addPlant();
	void placePlants();
	void update(); // each frame
	bool isMoving() const;
	void stand();
	void live();
	void goOn();           // plays the walking clip again from its start, and keeps the way walked so far
	double walked() const; // pictures of the ground since the beginning

	Size board_;
	Ref<Sprite> flat_; // the picture that is shown instead of a world
	double flatPart_ = 0.5;
	Ref<Node> window_ = make<Node>(); // what is drawn of the world
	Ref<World3D> world_;
	Ref<Camera3D> camera_;
	Ref<Model3D> land_, ground_, road_;
	Ref<KeyframeAction> walk_; // stands still between two steps
	std::vector<Plant> plants_;
	std::vector<Ref<Billboard>> foreground_; // stays where it is: nobody walks on there
	double plantsFor_ = -1;                  // how far one had walked when they were placed
	Ref<RenderTexture> picture_;             // while it stands still
	int stillFrames_ = 0;
	bool isWalking_ = false;
};

} // namespace game
