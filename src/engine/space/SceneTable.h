#pragma once

#include "engine/base/Value.h"
#include "engine/space/World3D.h"

namespace engine {

class KeyframeAction;

// Worlds and figures as data: a record for each node, its children inside of it. Files stand in res/worlds and res/models.
//
//	name, position, rotation, rotationAddtion (added to it), scale   lists of x, y, z; turns in degrees
//	modelPath, texturePath, textureRepeate                           shows a model, with a picture on it, which may repeat
//	tiles                                                            how often it does so on the unit plane, across and along
//	shape, color                                                     plane, box, ball, cone or post: what figures are made of
//	isTransparent, isDepthTest, isDepthWrite                         see Model3D
//	isCamera, children
struct BuiltScene {
	Ref<Node3D> root;
	std::vector<Ref<Camera3D>> cameras;
};
BuiltScene buildScene(const Value &record);
Value sceneTable(const std::string &name); // of res/worlds

// A model by its file's name, with whatever folders and ending: res/models/NAME.json, or the unit plane "plane_1x1". Its parts
// are its bones: find() gives them, and what is added to one goes along with it. Without a file it is a plain box.
Ref<Model3D> loadModel(const std::string &path);
// How such a model moves by itself: a looping clip; nothing when its file has none.
Ref<KeyframeAction> modelClip(const std::string &path);

} // namespace engine
