/*
 * Paints nodes into a texture that a child sprite shows. begin() directs the painter into the
 * texture, draw() visits a node at once, and end() directs it back; drawing_ keeps these calls
 * paired. Blurring, reading and saving work on that same texture, while captureScreen() paints the
 * running scene into one of its own.
 */
#include "engine/draw/RenderTexture.h"

#include "engine/base/Log.h"
#include "engine/draw/Jpeg.h"
#include "engine/draw/Painter.h"
#include "engine/draw/Pictures.h"
#include "engine/draw/Png.h"
#include "engine/files/FileUtils.h"
#include "engine/media/FigurePages.h"
#include "engine/node/Director.h"

namespace engine {

RenderTexture::RenderTexture(int width, int height) : texture_(make<Texture>(width, height, "render texture"))
{
	setAnchorPoint({0.5, 0.5});
	setContentSize(texture_->width(), texture_->height());
	setCascadeOpacityEnabled(true);
	setCascadeColorEnabled(true);
	setCascadeGrayEnabled(true);
	sprite_ = make<Sprite>(texture_);
	sprite_->setFlippedY(true);
	sprite_->setPosition(texture_->width() / 2.0, texture_->height() / 2.0);
	addPart(sprite_);
}

Rect RenderTexture::view() const
{
	if (viewport_)
		return *viewport_;
	if (keepMatrix_)
		return {0, 0, director().screen().realSize.width, director().screen().realSize.height};
	return {0, 0, double(texture_->width()), double(texture_->height())};
}

void RenderTexture::setVirtualViewport(Point start, const Rect &points, const Rect &pixels)
{
	if (pixels.width <= 0 || pixels.height <= 0)
		return;
	// The view shrinks with the texture: 100 pixels wide, with 480 points on 960 pixels, it covers
	// 50 points.
	viewport_ = Rect{start.x, start.y, texture_->width() * points.width / pixels.width,
					 texture_->height() * points.height / pixels.height};
}

void RenderTexture::begin(std::optional<Color> clear)
{
	// A second begin() before end() is ignored, so the painter's beginTexture() and endTexture()
	// stay balanced.
	if (!alive() || drawing_)
		return;
	drawing_ = true;
	director().painter().beginTexture(texture_, view(), clear);
}

void RenderTexture::draw(const Ref<Node> &node)
{
	if (!drawing_ || !node)
		return;
	Painter &painter = director().painter();
	painter.root = node.get();
	DrawState here;
	here.settle();
	Pictures &pictures = director().pictures();
	// The node is drawn just this once, so pictures still being painted must be finished first or
	// they would be missing from the texture.
	if (waits_)
		pictures.finishAll();
	// The old value is put back after the visit, as the flag belongs to the director's pictures
	// and not to this node.
	bool areAwaited = std::exchange(pictures.figures().areAwaited, waits_);
	node->visitAnyway(painter, here);
	pictures.figures().areAwaited = areAwaited;
}

void RenderTexture::end()
{
	if (std::exchange(drawing_, false))
		director().painter().endTexture();
}

void RenderTexture::drawOnce(const Ref<Node> &node)
{
	begin();
	draw(node);
	end();
}

void RenderTexture::blur(double radius, int passes)
{
	Pictures &pictures = director().pictures();
	auto program = pictures.program("blur pass");
	if (!program)
		program = pictures.addProgram("blur pass", "", R"(
uniform vec2 u_step;
void main()
{
	vec4 sum = texture2D(u_texture, v_texCoord) * 0.227027;
	sum += (texture2D(u_texture, v_texCoord + u_step * 1.384615) + texture2D(u_texture, v_texCoord - u_step * 1.384615)) * 0.316216;
	sum += (texture2D(u_texture, v_texCoord + u_step * 3.230769) + texture2D(u_texture, v_texCoord - u_step * 3.230769)) * 0.070270;
	gl_FragColor = sum * v_color;
}
)");
	int width = texture_->width(), height = texture_->height();
	if (!second_) // kept: backdrops may be blurred every frame
		second_ = make<Texture>(width, height, "blur");
	Ref<Texture> from = texture_, to = second_;
	// Each pass reads one texture and writes the other, so only an even number ends in texture_: 5
	// becomes 4, and 1 becomes 2.
	passes = std::max(2, passes / 2 * 2); // ends in the texture it began with
	Painter &painter = director().painter();
	for (int pass = 0; pass < passes; pass++, std::swap(from, to)) {
		auto state = make<ProgramState>(program);
		// The outermost samples lie about 3.23 steps away, so a radius of 6 gives steps of 2
		// pixels and reaches about 6.5.
		float step = float(radius / 3);
		state->set("u_step", pass % 2 ? std::array{0.f, step / float(height)} : std::array{step / float(width), 0.f});
		// With a view of one by one, the corners' positions equal their texture coordinates and
		// the quad fills the target.
		painter.beginTexture(to, {0, 0, 1, 1});
		Material material;
		material.texture = from.get();
		material.program = state.get();
		Vertex corners[] = {{0, 0, 0, 0, {}}, {1, 0, 1, 0, {}}, {0, 1, 0, 1, {}}, {1, 1, 1, 1, {}}};
		painter.quads(material, corners, 1);
		painter.endTexture();
	}
}

Pixels RenderTexture::read() const
{
	return director().painter().read(texture_);
}

bool RenderTexture::saveToFile(const std::string &name, bool alpha) const
{
	// Checked here because savePng() writes a path starting with "/" or "./" directly, wherever it
	// leads.
	if (!FileUtils::isSafeName(name)) {
		reportTrouble("no picture is saved outside the writable folder: " + name);
		return false;
	}
	return name.ends_with(".jpg") ? saveJpeg(name, read()) : savePng(name, read(), alpha);
}

void RenderTexture::copyTo(Node &copy) const
{
	auto &other = static_cast<RenderTexture &>(copy);
	other.keepMatrix_ = keepMatrix_;
	other.viewport_ = viewport_;
	Node::copyTo(copy);
	other.drawOnce(sprite_);
}

void RenderTexture::onDispose()
{
	// Disposal between begin() and end() would otherwise leave the painter directed into this
	// texture.
	end();
	Node::onDispose();
}

void captureScreen(const Owner &owner, const std::string &name, std::function<void(bool ok, Ref<Texture> texture)> callback)
{
	// Only the owner's life is captured, not the owner; if it has ended by then, the callback is
	// never called.
	director().later([life = owner.life(), name, callback = std::move(callback)] {
		if (life.expired())
			return;
		Size points = director().screen().realSize;
		double perPoint = director().screen().contentScaleFactor;
		// The texture is sized in pixels but the view in points: 400 points at a factor of 2 fill
		// 800 pixels.
		auto target = make<Texture>(int(points.width * perPoint), int(points.height * perPoint));
		Painter &painter = director().painter();
		painter.beginTexture(target, {0, 0, points.width, points.height}, Color{0, 0, 0, 255});
		director().draw(painter);
		painter.endTexture();
		callback(true, make<Texture>(painter.read(target), name));
	});
}

} // namespace engine
