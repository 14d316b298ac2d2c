/*
 * Draws with OpenGL ES 2. A pass runs from begin(), which binds the window or a target texture and
 * sets the basic state, through the draw calls to end(). drawKnown() picks or builds a program
 * variant, uploads textures as it binds them, and sets only what differs from the notes on what is
 * bound; forget() drops these notes when they may no longer be true. Textures and meshes carry
 * their own GL names, marked with the serial of the object that made them, and begin() deletes
 * those that have been given up.
 */
#include "engine/base/Log.h"
#include "engine/draw/Gpu.h"
#include "engine/draw/Mesh3D.h"
#include "engine/draw/Overdraw.h"
#include "engine/draw/Program.h"
#include "engine/draw/Shaders.h"
#include "engine/draw/textureFacts.h"

#include <GLES2/gl2.h>
#include <GLES2/gl2ext.h>
#include <chrono>
#include <cstddef>
#include <unordered_set>

namespace engine {

namespace {

// A program as it is built for what it is combined with.
struct Built {
	GLuint name = 0;
	// -1 means that the program has no such uniform.
	GLint projection = -1, time = -1, age = -1;
	uint64_t pass = 0;                    // whose projection it has
	uint64_t state = 0, stateVersion = 0; // whose uniforms it has
	std::unordered_map<std::string, GLint> uniforms;
	// Kept by name with its value, so that a uniform which the next state lacks can be set back to
	// 0 in its own type.
	std::map<std::string, ProgramState::Uniform> written;
	GLint find(const std::string &uniform)
	{
		// A location of -1 is kept too, so the driver is asked only once for a name.
		auto [at, fresh] = uniforms.try_emplace(uniform, -1);
		if (fresh)
			at->second = glGetUniformLocation(name, uniform.c_str());
		return at->second;
	}
};

// The overloads let std::visit choose the GL call by the type of the value. GL passes over a
// location of -1.
void write(GLint at, int number)
{
	glUniform1i(at, number);
}
void write(GLint at, float number)
{
	glUniform1f(at, number);
}
void write(GLint at, const std::array<float, 2> &v)
{
	glUniform2fv(at, 1, v.data());
}
void write(GLint at, const std::array<float, 3> &v)
{
	glUniform3fv(at, 1, v.data());
}
void write(GLint at, const std::array<float, 4> &v)
{
	glUniform4fv(at, 1, v.data());
}
void write(GLint at, const std::array<float, 16> &m)
{
	// ES 2 demands false here: the values must already stand column by column.
	glUniformMatrix4fv(at, 1, false, m.data());
}
void write(GLint, const Ref<Texture> &) {} // bound at each draw

bool hasJoints(const SeenMesh &seen)
{
	// There must be a skin for each corner, otherwise the mesh is drawn without joints.
	return !seen.joints.empty() && seen.mesh->skins.size() == seen.mesh->corners.size();
}
bool hasJoints(const GpuCall &call)
{
	return call.mesh && hasJoints(*call.mesh);
}

class GlGpu : public Gpu {
public:
	GlGpu();
	~GlGpu() override;
	void begin(const Texture *target, const Rect &view, int width, int height, std::optional<Color> clear) override;
	void corners(size_t stream, const std::vector<Vertex> &all, size_t used, size_t firstNew, size_t endNew) override;
	void indices(const std::vector<uint16_t> &all) override;
	void clearStencil(uint8_t bits, bool value, const std::optional<PixelRect> &scissor) override;
	void draw(const GpuCall &call) override;
	void custom(const GpuCall &limits, const std::function<void()> &drawWithGl) override;
	void end() override;
	Pixels read(const Texture *target) override;

private:
	struct Stream {
		GLuint buffer = 0;
		size_t capacity = 0;
	};
	void dropEnded();
	void upload(const Texture &texture);
	void handOver(Texture &texture, const PixelRect &part);
	static void addSmaller(const Pixels &whole);
	// A draw that writes the stencil shows no colour, so it doesn't count as overdraw.
	bool counts(const GpuCall &call) const { return isWindow_ && !call.stencilWrite && showsOverdraw(); }
	uint64_t kindOf(const GpuCall &call) const;
	bool isNew(const GpuCall &call) const;
	void drawKnown(const GpuCall &call);
	void bind(int unit, const Texture *texture);
	void bindFrame(const Texture *target);
	Built &program(const GpuCall &call);
	std::unique_ptr<Built> build(const Program *of, unsigned variant);
	void limit(const GpuCall &call);
	void attributes(uint32_t firstCorner);
	void drawMesh(Built &built, const SeenMesh &seen);
	static void setJoints(Built &built, const SeenMesh &seen);
	void forget(); // what is thought to be set

	uint64_t serial_;
	// Shared with the GPU side of each texture that upload() takes over; dropEnded() deletes what
	// has gathered here.
	std::shared_ptr<std::vector<Texture::GpuSide>> dropped_ = std::make_shared<std::vector<Texture::GpuSide>>();
	std::shared_ptr<std::vector<Mesh3D::GpuSide>> droppedMeshes_ = std::make_shared<std::vector<Mesh3D::GpuSide>>();
	std::unordered_map<uint64_t, std::unique_ptr<Built>> programs_; // by program and variant
	std::vector<Stream> streams_;
	GLuint quadIndices_ = 0, ownIndices_ = 0, white_ = 0;
	size_t ownCapacity_ = 0;

	// what is set now
	GLuint boundProgram_ = 0, boundIndices_ = 0, boundTexture_[8] = {};
	// -1 makes attributes() set all its pointers again.
	int64_t boundCorner_ = -1;
	std::optional<Blend> blend_;
	uint64_t pass_ = 0;
	Rect view_;
	int width_ = 1, height_ = 1, windowWidth_ = 1, windowHeight_ = 1;
	bool repeatsAll_ = false; // textures of any size may repeat and have mipmaps
	size_t stream_ = 0;

	// what is drawn for the first time
	std::unordered_set<uint64_t> kinds_; // that have been drawn
	bool isWindow_ = true;
	double spent_ = 0;                                              // seconds, in this picture of the window
	std::vector<uint32_t> part_ = std::vector<uint32_t>(64 * 1024); // of a texture, on its way
};

const char *stageName(GLenum stage)
{
	return stage == GL_VERTEX_SHADER ? "vertex" : "fragment";
}

// Returns 0 when the text does not compile, and leaves the stage and the beginning of the driver's
// log in error.
GLuint compile(GLenum stage, const std::string &text, std::string &error)
{
	GLuint shader = glCreateShader(stage);
	const char *start = text.c_str();
	glShaderSource(shader, 1, &start, nullptr);
	glCompileShader(shader);
	GLint good = 0;
	glGetShaderiv(shader, GL_COMPILE_STATUS, &good);
	if (good)
		return shader;
	char line[512] = "";
	glGetShaderInfoLog(shader, sizeof line, nullptr, line);
	error = std::string(stageName(stage)) + " stage: " + line;
	glDeleteShader(shader);
	return 0;
}

GlGpu::GlGpu() : serial_(nextStamp())
{
	auto extensions = reinterpret_cast<const char *>(glGetString(GL_EXTENSIONS));
	// Without this extension ES 2 allows repeating and mipmaps only where both sides are powers of
	// two.
	repeatsAll_ = extensions && std::string_view(extensions).find("GL_OES_texture_npot") != std::string_view::npos;
	glGenBuffers(1, &quadIndices_);
	glGenBuffers(1, &ownIndices_);
	std::vector<uint16_t> all;
	all.reserve(cornersAPage / 4 * 6);
	// The quad that starts at corner 4 gets 4, 5, 6, 6, 5, 7. The pattern is the same for all
	// quads, so one buffer that is written once serves them all. Its 16-bit indices count from a
	// call's firstCorner, not from the start of the stream.
	for (size_t corner = 0; corner < cornersAPage; corner += 4)
		for (size_t offset : {0, 1, 2, 2, 1, 3})
			all.push_back(uint16_t(corner + offset));
	glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, quadIndices_);
	glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(all.size() * 2), all.data(), GL_STATIC_DRAW);
	glGenTextures(1, &white_);
	glBindTexture(GL_TEXTURE_2D, white_);
	// One white pixel, which bind() puts where a call has no texture.
	uint32_t white = 0xffffffff;
	glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, 1, 1, 0, GL_RGBA, GL_UNSIGNED_BYTE, &white);
	glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
	glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_NEAREST);
}

GlGpu::~GlGpu()
{
	dropEnded();
	for (auto &[_, built] : programs_)
		if (built)
			glDeleteProgram(built->name);
	for (auto &stream : streams_)
		glDeleteBuffers(1, &stream.buffer);
	glDeleteBuffers(1, &quadIndices_);
	glDeleteBuffers(1, &ownIndices_);
	glDeleteTextures(1, &white_);
}

void GlGpu::dropEnded()
{
	for (auto &side : std::exchange(*dropped_, {})) {
		glDeleteTextures(1, &side.texture);
		if (side.frame)
			glDeleteFramebuffers(1, &side.frame);
		if (side.depthStencil)
			glDeleteRenderbuffers(1, &side.depthStencil);
	}
	for (auto &side : std::exchange(*droppedMeshes_, {})) {
		glDeleteBuffers(1, &side.corners);
		glDeleteBuffers(1, &side.indices);
		glDeleteBuffers(1, &side.skins); // 0 is passed over
	}
}

void GlGpu::forget()
{
	// No GL name in use is 0, so the next draw finds a difference everywhere and sets what it
	// needs. GL itself is not touched here.
	boundProgram_ = boundIndices_ = 0;
	std::fill(std::begin(boundTexture_), std::end(boundTexture_), 0);
	boundCorner_ = -1;
	blend_.reset();
}

// Makes the texture's GL object and hands over what has changed since the last time.
void GlGpu::upload(const Texture &shown)
{
	auto &texture = const_cast<Texture &>(shown);
	auto &side = texture.gpu;
	// A page that was uploaded by another GPU object before is not new: its earlier changes have
	// been taken already, so it must go over whole.
	bool isNewPage = texture.atlasPage > 0 && side.owner == 0; // empty but for what has changed
	if (side.owner != serial_) {
		side = {serial_, 0, 0, 0, dropped_};
		glGenTextures(1, &side.texture);
		// A fresh GL texture has neither storage nor parameters, whatever the flags said before.
		texture.changedSize = texture.changedParameters = true;
	}
	if (!texture.changedSize && !texture.changedParameters && texture.changed.empty())
		return;
	glActiveTexture(GL_TEXTURE0);
	glBindTexture(GL_TEXTURE_2D, side.texture);
	// Uploads go through unit 0, whichever unit the texture is meant for. Without this note bind()
	// would believe that the former texture is still there.
	boundTexture_[0] = side.texture;
	int width = texture.width(), height = texture.height();
	// 8 & 7 is 0, while 6 & 5 is 4.
	auto powerOfTwo = [](int n) { return (n & (n - 1)) == 0; };
	// True where the size permits repeating and mipmaps; the sides need not be equal.
	bool square = repeatsAll_ || (powerOfTwo(width) && powerOfTwo(height));
	bool mipmaps = texture.hasMipmaps() && square;
	if (texture.changedParameters || texture.changedSize) { // first, else drivers make room for mipmaps that never come
		GLint filter = texture.filter() == Texture::Filter::smooth ? GL_LINEAR : GL_NEAREST;
		// A size that may not repeat falls back to clamping, since ES 2 would treat the texture as
		// incomplete and sample black.
		auto wrap = [&](Texture::Wrap kind) { return kind == Texture::Wrap::repeat && square ? GL_REPEAT : GL_CLAMP_TO_EDGE; };
		glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, filter);
		glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, mipmaps ? GL_LINEAR_MIPMAP_LINEAR : filter);
		glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap(texture.wrapS()));
		glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap(texture.wrapT()));
	}
	// A target is filled by drawing, and a new page gets only its room here; the parts that hold
	// pictures follow below.
	if (texture.changedSize)
		glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE,
					 texture.isTarget() || isNewPage ? nullptr : texture.pixels().rgba.data());
	// When the whole picture has just gone over, the changed parts are in it already.
	if (!texture.changedSize || isNewPage)
		for (const PixelRect &part : takeChanges(texture))
			handOver(texture, part);
	if (mipmaps && !texture.isTarget())
		addSmaller(texture.pixels());
	texture.changed = {};
	texture.changedSize = texture.changedParameters = false;
}

// Each level is half as large as the one before. A driver that does this by itself compiles programs for it first.
void GlGpu::addSmaller(const Pixels &whole)
{
	Pixels last, next;
	const Pixels *from = &whole;
	// 8 by 2 pixels give levels of 4 by 1, 2 by 1 and 1 by 1.
	for (int level = 1; from->width > 1 || from->height > 1; level++) {
		next = Pixels(std::max(1, from->width / 2), std::max(1, from->height / 2));
		// 0 once a side is a single pixel: the same pixel is then read twice instead of one beyond
		// the edge.
		int right = from->width > 1, below = from->height > 1;
		for (int y = 0; y < next.height; y++) {
			const uint32_t *upper = &from->rgba[size_t(y << below) * size_t(from->width)], *lower = upper + below * from->width;
			uint32_t *to = &next.rgba[size_t(y) * size_t(next.width)];
			for (int x = 0; x < next.width; x++) {
				int at = x << right;
				// Both sums start with 2 in each channel, so that the division by four rounds: 1,
				// 2, 2, 2 make 7, with the 2 they make 9, and 9 >> 2 is 2. A channel reaches at
				// most 4 * 255 + 2 = 1022, which stays within its 16 bits and doesn't spill into
				// its neighbour.
				uint32_t four[] = {upper[at], upper[at + right], lower[at], lower[at + right]}, even = 0x00020002,
						 odd = 0x00020002;
				for (uint32_t pixel : four) { // two channels at a time
					even += pixel & 0x00ff00ff;
					odd += pixel >> 8 & 0x00ff00ff;
				}
				// The masks cut off the bits which the shift has moved down from the upper channel
				// into the lower one.
				to[x] = (even >> 2 & 0x00ff00ff) | (odd >> 2 & 0x00ff00ff) << 8;
			}
		}
		glTexImage2D(GL_TEXTURE_2D, level, GL_RGBA, next.width, next.height, 0, GL_RGBA, GL_UNSIGNED_BYTE, next.rgba.data());
		// from may point to last, whose pixels are no longer needed by now, so next can take its
		// place.
		last = std::move(next);
		from = &last;
	}
}

void GlGpu::handOver(Texture &texture, const PixelRect &part)
{
	// ES 2 has no way to skip the rest of a row, so some rows at a time go through a buffer that stays small
	int width = part.right - part.left, most = std::max(1, int(part_.size()) / width);
	// The buffer holds 65536 pixels, so a part 1000 wide goes over 65 rows at a time. The width is
	// a divisor, so the part must not be empty.
	for (int top = part.top; top < part.bottom; top += most) {
		int rows = std::min(most, part.bottom - top);
		for (int row = 0; row < rows; row++)
			std::copy_n(&texture.pixels().rgba[size_t(top + row) * size_t(texture.width()) + size_t(part.left)], width,
						&part_[size_t(row) * size_t(width)]);
		glTexSubImage2D(GL_TEXTURE_2D, 0, part.left, top, width, rows, GL_RGBA, GL_UNSIGNED_BYTE, part_.data());
	}
}

void GlGpu::bind(int unit, const Texture *texture)
{
	GLuint name = white_;
	if (texture) {
		// Before the comparison below, because a texture that is bound already may still have
		// changes to hand over.
		upload(*texture);
		name = texture->gpu.texture;
	}
	if (boundTexture_[unit] == name)
		return;
	boundTexture_[unit] = name;
	glActiveTexture(GLenum(GL_TEXTURE0 + unit));
	glBindTexture(GL_TEXTURE_2D, name);
}

void GlGpu::bindFrame(const Texture *target)
{
	if (!target) {
		glBindFramebuffer(GL_FRAMEBUFFER, 0);
		return;
	}
	// The texture must have its storage before it is attached to a frame.
	upload(*target);
	auto &side = const_cast<Texture *>(target)->gpu;
	// Made once, then kept with the texture.
	if (side.frame) {
		glBindFramebuffer(GL_FRAMEBUFFER, side.frame);
		return;
	}
	glGenFramebuffers(1, &side.frame);
	glBindFramebuffer(GL_FRAMEBUFFER, side.frame);
	glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, side.texture, 0);
	glGenRenderbuffers(1, &side.depthStencil);
	glBindRenderbuffer(GL_RENDERBUFFER, side.depthStencil);
	glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH24_STENCIL8_OES, target->width(), target->height());
	// Depth and stencil share one buffer. ES 2 has no common attachment point for the two, so it
	// is attached twice.
	glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, side.depthStencil);
	glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_STENCIL_ATTACHMENT, GL_RENDERBUFFER, side.depthStencil);
	if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE)
		reportOnce("framebuffer", "the GPU cannot draw into textures with depth and stencil");
}

void GlGpu::begin(const Texture *target, const Rect &view, int width, int height, std::optional<Color> clear)
{
	// Before forget(): GL may give a deleted name out again, and an old note of it as bound would
	// then make a needed bind be skipped.
	dropEnded();
	forget();
	bindFrame(target);
	// A new number makes each program take over this pass's projection when it is first used.
	pass_++;
	view_ = view;
	width_ = width;
	height_ = height;
	isWindow_ = !target;
	if (!target) {
		// read() needs the size of the window later, when a target may have changed width_ and
		// height_.
		windowWidth_ = width;
		windowHeight_ = height;
	}
	glViewport(0, 0, width, height);
	glDisable(GL_DEPTH_TEST);
	glDisable(GL_CULL_FACE);
	glDisable(GL_SCISSOR_TEST);
	glDisable(GL_STENCIL_TEST);
	glEnable(GL_BLEND);
	glColorMask(true, true, true, true);
	if (clear) {
		float a = clear->a / 255.f;
		// Colours are premultiplied: white with alpha 128 clears to about 0.5 in all four
		// channels.
		glClearColor(clear->r / 255.f * a, clear->g / 255.f * a, clear->b / 255.f * a, a);
		// glClear heeds the write masks and the scissor. The scissor and the colour mask are dealt
		// with above; stencil and depth have to be opened here, or old values would stay.
		glStencilMask(0xff);
		glClearStencil(0);
		glDepthMask(true);
		glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
	}
}

void GlGpu::corners(size_t stream, const std::vector<Vertex> &all, size_t used, size_t firstNew, size_t endNew)
{
	stream_ = stream;
	if (streams_.size() <= stream)
		streams_.resize(stream + 1);
	Stream &to = streams_[stream];
	if (!to.buffer)
		glGenBuffers(1, &to.buffer);
	glBindBuffer(GL_ARRAY_BUFFER, to.buffer);
	auto bytes = [](size_t count) { return GLsizeiptr(count * sizeof(Vertex)); };
	// New storage is empty, so all corners in use go over and not just those the caller calls new.
	// Otherwise only the range from firstNew to endNew is written, and nothing if it is empty.
	if (to.capacity != all.size()) {
		to.capacity = all.size();
		glBufferData(GL_ARRAY_BUFFER, bytes(all.size()), nullptr, GL_DYNAMIC_DRAW);
		firstNew = 0;
		endNew = used;
	}
	if (firstNew < endNew)
		glBufferSubData(GL_ARRAY_BUFFER, bytes(firstNew), bytes(endNew - firstNew), &all[firstNew]);
}

void GlGpu::indices(const std::vector<uint16_t> &all)
{
	if (all.empty())
		return;
	glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, ownIndices_);
	boundIndices_ = ownIndices_;
	if (all.size() > ownCapacity_) {
		// Half as much again: 1000 indices make room for 1500, so a slightly longer list next time
		// needs no new storage.
		ownCapacity_ = all.size() * 3 / 2;
		glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(ownCapacity_ * 2), nullptr, GL_STREAM_DRAW);
	}
	glBufferSubData(GL_ELEMENT_ARRAY_BUFFER, 0, GLsizeiptr(all.size() * 2), all.data());
}

void GlGpu::attributes(uint32_t firstCorner)
{
	// Only the corner is compared, not the stream, so a pass has to stay with one stream. begin()
	// resets the note.
	if (boundCorner_ == firstCorner)
		return;
	boundCorner_ = firstCorner;
	glBindBuffer(GL_ARRAY_BUFFER, streams_[stream_].buffer);
	// ES 2 cannot add a base to the indices of a draw call, so the pointers themselves move to the
	// first corner.
	auto at = [&](size_t offset) { return reinterpret_cast<const void *>(firstCorner * sizeof(Vertex) + offset); };
	auto set = [&](GLuint which, int count, GLenum type, bool normalized, size_t offset) {
		glEnableVertexAttribArray(which);
		glVertexAttribPointer(which, count, type, normalized, sizeof(Vertex), at(offset));
	};
	set(0, 2, GL_FLOAT, false, offsetof(Vertex, x));
	set(1, 2, GL_FLOAT, false, offsetof(Vertex, u));
	set(2, 4, GL_UNSIGNED_BYTE, true, offsetof(Vertex, tint));
	set(3, 3, GL_SHORT, false, offsetof(Vertex, tint) + offsetof(Tint, hue));
}

std::unique_ptr<Built> GlGpu::build(const Program *of, unsigned variant)
{
	std::string error;
	GLuint vertex = compile(GL_VERTEX_SHADER, shaders::vertex(of ? of->vertex : "", variant), error);
	GLuint fragment = compile(GL_FRAGMENT_SHADER, shaders::fragment(of ? of->fragment : "", variant), error);
	GLint good = 0;
	GLuint name = 0;
	if (vertex && fragment) {
		name = glCreateProgram();
		glAttachShader(name, vertex);
		glAttachShader(name, fragment);
		// The place in this list is the location that attributes(), drawMesh() and setJoints()
		// use. The names are bound before linking because they take effect only then; one that the
		// shaders lack does no harm.
		const char *attributes[] = {"a_position", "a_texCoord", variant & shaders::solid ? "a_tone" : "a_color",
									"a_hsl",      "a_normal",   "a_weights",
									"a_joints"};
		for (GLuint i = 0; i < std::size(attributes); i++)
			glBindAttribLocation(name, i, attributes[i]);
		glLinkProgram(name);
		glGetProgramiv(name, GL_LINK_STATUS, &good);
		if (!good) {
			char line[512] = "";
			glGetProgramInfoLog(name, sizeof line, nullptr, line);
			error = std::string("link: ") + line;
			glDeleteProgram(name);
		}
	}
	// A linked program holds on to its shaders until it is deleted itself, and 0 is passed over.
	glDeleteShader(vertex);
	glDeleteShader(fragment);
	if (!good) {
		reportTrouble("a GPU program does not build, " + error);
		return nullptr;
	}
	auto built = std::make_unique<Built>();
	built->name = name;
	// glUniform1i acts on the program in use, hence the switch, which is noted so that drawKnown()
	// knows of it.
	glUseProgram(name);
	boundProgram_ = name;
	// The units are fixed: 0 for the picture, 1 for the mask. Textures of a ProgramState follow
	// from 2 on.
	glUniform1i(glGetUniformLocation(name, "u_texture"), 0);
	glUniform1i(glGetUniformLocation(name, "u_nodeMask"), 1);
	built->projection = glGetUniformLocation(name, "u_projection");
	built->time = glGetUniformLocation(name, "u_time");
	built->age = glGetUniformLocation(name, "u_age");
	return built;
}

Built &GlGpu::program(const GpuCall &call)
{
	// Each flag adds or changes code in the shaders, so each combination is a program of its own,
	// built when a call first asks for it.
	unsigned variant = call.material.adjusts * shaders::adjusts + (call.mask != nullptr) * shaders::masked +
					   (call.alphaThreshold >= 0) * shaders::threshold + (call.mesh != nullptr) * shaders::solid +
					   hasJoints(call) * shaders::skinned + call.soft.has_value() * shaders::soft +
					   counts(call) * shaders::counted;
	const Program *of = call.material.program && call.material.program->program ? call.material.program->program.get() : nullptr;
	// Seven flags take the seven low bits. One more flag would need a wider shift, or programs
	// would share keys.
	uint64_t key = (of ? of->identity() : 0) << 7 | variant;
	// A build that failed stays in the map as null, so it is neither tried nor reported again.
	auto [at, fresh] = programs_.try_emplace(key);
	if (fresh)
		at->second = build(of, variant);
	if (at->second)
		return *at->second;
	// it does not build, which has been reported: the plain one
	GpuCall plain = call;
	// The second call looks up the plain program with the same variant. If that one fails too
	// there is nothing left to fall back on, and it throws instead of calling itself forever.
	plain.material.program = nullptr;
	if (!of)
		throw std::runtime_error("the GPU builds no program at all");
	return program(plain);
}

void GlGpu::limit(const GpuCall &call)
{
	if (call.scissor) {
		glEnable(GL_SCISSOR_TEST);
		// The top goes to GL as y, the lower edge, since GL counts rows of the frame from below.
		glScissor(call.scissor->left, call.scissor->top, call.scissor->right - call.scissor->left,
				  call.scissor->bottom - call.scissor->top);
	} else {
		glDisable(GL_SCISSOR_TEST);
	}
	if (!call.stencilTest && !call.stencilWrite) {
		glDisable(GL_STENCIL_TEST);
		glColorMask(true, true, true, true);
		return;
	}
	glEnable(GL_STENCIL_TEST);
	glStencilMask(call.stencilWrite);
	// GL compares only the bits in stencilTest, but GL_REPLACE writes the whole reference, cut
	// down by the stencil mask. With a test of 1, a write of 2 and the value true the reference is
	// 3: where bit 1 is set, bit 2 gets set. With the value false the reference is 1 and bit 2 is
	// cleared there.
	glStencilFunc(GL_EQUAL, call.stencilTest | (call.stencilWrite && call.stencilValue ? call.stencilWrite : 0),
				  call.stencilTest);
	glStencilOp(GL_KEEP, GL_KEEP, call.stencilWrite ? GL_REPLACE : GL_KEEP);
	// What goes into the stencil must not show in the picture.
	bool colour = !call.stencilWrite;
	glColorMask(colour, colour, colour, colour);
}

void GlGpu::clearStencil(uint8_t bits, bool value, const std::optional<PixelRect> &scissor)
{
	GpuCall limits;
	limits.scissor = scissor;
	// glClear heeds the scissor and the stencil mask but not the stencil test, so just the given
	// bits inside the rectangle change.
	limit(limits);
	glStencilMask(bits);
	glClearStencil(value ? bits : 0);
	glClear(GL_STENCIL_BUFFER_BIT);
}

// All that makes a driver compile its programs anew.
uint64_t GlGpu::kindOf(const GpuCall &call) const
{
	uint64_t kind = call.material.program && call.material.program->program ? call.material.program->program->identity() : 0;
	// Stirs a part into the number so that the order of the parts matters too. Should two kinds
	// ever meet in one number, the second is merely taken for known and its time is not counted.
	auto add = [&](uint64_t part) { kind = (kind ^ part) * 0x9e3779b97f4a7c15u, kind ^= kind >> 29; };
	add(uint64_t(call.material.blend.source) << 16 | call.material.blend.destination);
	add(uint64_t(call.material.adjusts) | uint64_t(call.mask != nullptr) << 1 | uint64_t(call.alphaThreshold >= 0) << 2 |
		uint64_t(call.stencilTest != 0) << 3 | uint64_t(call.stencilWrite != 0) << 4 | uint64_t(call.mesh != nullptr) << 5 |
		uint64_t(call.soft.has_value()) << 6 | uint64_t(hasJoints(call)) << 7);
	if (const SeenMesh *mesh = call.mesh)
		add(uint64_t(mesh->depthTest) | uint64_t(mesh->depthWrite) << 1 | uint64_t(mesh->hidesBack) << 2 |
			uint64_t(mesh->mesh->lines) << 3);
	if (const Texture *texture = call.material.texture)
		add(uint64_t(texture->filter()) | uint64_t(texture->wrapS()) << 2 | uint64_t(texture->wrapT()) << 4 |
			uint64_t(texture->hasMipmaps()) << 6 | 128);
	return kind;
}

bool GlGpu::isNew(const GpuCall &call) const
{
	constexpr int large = 256 * 1024; // pixels
	const Texture *texture = call.material.texture;
	// A large texture is new while its whole picture has yet to go over. 512 by 512 pixels are
	// just enough to count as large.
	return (texture && (texture->gpu.owner != serial_ || texture->changedSize) &&
			texture->width() * texture->height() >= large) ||
		   !kinds_.contains(kindOf(call));
}

void GlGpu::draw(const GpuCall &call)
{
	// What is drawn into a texture is not put off, however long it takes.
	if (!isWindow_ || !isNew(call))
		return drawKnown(call);
	// The call is left out and isWhole tells that something is missing. Its kind is not entered in
	// kinds_, so it counts as new the next time, and end() sets the time back to 0. The time is
	// looked at before drawing, so with a patience above 0 each picture gets at least one new
	// thing done.
	if (spent_ >= patience) {
		isWhole = false;
		return;
	}
	auto now = [] { return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count(); };
	double began = now();
	drawKnown(call);
	spent_ += now() - began;
	kinds_.insert(kindOf(call));
}

void GlGpu::drawKnown(const GpuCall &call)
{
	drawCalls++;
	Built &built = program(call);
	if (boundProgram_ != built.name) {
		boundProgram_ = built.name;
		glUseProgram(built.name);
	}
	if (built.pass != pass_ && !call.mesh) { // a mesh has its own, and a variant to itself
		built.pass = pass_;
		float x = float(2 / view_.width), y = float(2 / view_.height);
		// Maps the view to -1 to 1. For a view that starts at 100 and is 200 wide x is 0.01 and
		// the shift -2: 100 becomes -1 and 300 becomes 1.
		float projection[] = {x, 0, 0, 0, 0, y, 0, 0, 0, 0, 1, 0, float(-1 - view_.x * x), float(-1 - view_.y * y), 0, 1};
		glUniformMatrix4fv(built.projection, 1, false, projection);
		// No state counts as written any more, so the next ProgramState writes all its uniforms
		// again.
		built.state = 0;
	}
	if (call.alphaThreshold >= 0)
		glUniform1f(built.find("u_alphaThreshold"), call.alphaThreshold);
	if (call.soft) {
		glUniform4fv(built.find("u_softSides"), 1, call.soft->sides.data());
		glUniform4fv(built.find("u_softSlopes"), 1, call.soft->slopes.data());
	}

	if (call.material.program) {
		ProgramState &state = *call.material.program;
		if (built.time >= 0)
			glUniform1f(built.time, float(ProgramState::seconds()));
		if (built.age >= 0)
			glUniform1f(built.age, float(ProgramState::seconds() - state.made));
		// A program can serve several states in turn, so both the state and its version must match
		// for its uniforms to be left alone.
		bool changed = built.state != state.identity() || built.stateVersion != state.version();
		built.state = state.identity();
		built.stateVersion = state.version();
		if (changed) // what another state has set and this one doesn't is 0 again
			for (auto &[name, value] : built.written)
				if (!state.uniforms().contains(name))
					std::visit([&, &name = name](auto number) { write(built.find(name), decltype(number){}); }, value);
		// Units 2 to 7 are free for the state, so textures beyond the sixth are passed over. They
		// are bound at each draw, because other calls use the same units.
		int unit = 2;
		for (auto &[name, value] : state.uniforms()) {
			GLint at = built.find(name);
			if (at < 0)
				continue;
			if (auto texture = std::get_if<Ref<Texture>>(&value)) {
				if (unit >= 8)
					continue;
				bind(unit, *texture ? texture->get() : nullptr);
				glUniform1i(at, unit++);
			} else if (changed) {
				std::visit([&](auto &number) { write(at, number); }, value);
				built.written[name] = value;
			}
		}
		for (auto &[name, rate] : state.movingUniforms())
			if (GLint at = built.find(name); at >= 0) {
				double seconds = ProgramState::seconds();
				// Only the fraction is passed on: a rate of 0.3 after 10.5 seconds gives 3.15 and
				// so 0.15. The number stays small, and a float keeps its precision however long
				// the program runs.
				glUniform2f(at, float(std::fmod(rate.x * seconds, 1.0)), float(std::fmod(rate.y * seconds, 1.0)));
			}
	}
	if (call.mask)
		bind(1, call.mask);
	// The picture comes last, because uploads for the other units go through unit 0 and leave
	// their texture there.
	bind(0, call.material.texture);

	// For counting, each layer adds to what lies below it, whatever blend the material asks for.
	Blend blend = counts(call) ? Blend::additive() : call.material.blend;
	if (blend_ != blend) {
		blend_ = blend;
		glBlendFunc(blend.source, blend.destination);
	}
	limit(call);
	if (call.mesh) {
		drawMesh(built, *call.mesh);
		return;
	}
	attributes(call.firstCorner);
	GLuint indices = call.ownIndices ? ownIndices_ : quadIndices_;
	if (boundIndices_ != indices) {
		boundIndices_ = indices;
		glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices);
	}
	// The last argument is an offset in bytes into the bound index buffer, two for each index.
	glDrawElements(GL_TRIANGLES, GLsizei(call.indexCount), GL_UNSIGNED_SHORT,
				   reinterpret_cast<const void *>(size_t(call.firstIndex) * 2));
}

void GlGpu::setJoints(Built &built, const SeenMesh &seen)
{
	using Skin = Mesh3D::Skin;
	auto &skins = seen.mesh->skins;
	GLuint &buffer = seen.mesh->gpu.skins;
	// drawMesh() has set the name to 0 if the mesh is new to this object, so the skins go over
	// once.
	bool isNew = !buffer;
	if (isNew)
		glGenBuffers(1, &buffer);
	glBindBuffer(GL_ARRAY_BUFFER, buffer);
	if (isNew)
		glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(skins.size() * sizeof(Skin)), skins.data(), GL_STATIC_DRAW);
	// Weights are normalized, 255 becoming 1; joints arrive as the plain numbers they are.
	for (auto [which, isShare, offset] : {std::tuple(5u, true, offsetof(Skin, weights)), {6u, false, offsetof(Skin, joints)}}) {
		glEnableVertexAttribArray(which);
		glVertexAttribPointer(which, 4, GL_UNSIGNED_BYTE, isShare, sizeof(Skin), reinterpret_cast<const void *>(offset));
	}
	glUniform4fv(built.find("u_joints"), GLsizei(seen.joints.size() / 4), seen.joints.data());
}

void GlGpu::drawMesh(Built &built, const SeenMesh &seen)
{
	using Corner = Mesh3D::Corner;
	Mesh3D &mesh = *seen.mesh;
	auto &side = mesh.gpu;
	// Corners and indices are handed over only at this moment. Changing them in the mesh later has
	// no effect on what this object draws.
	bool fresh = side.owner != serial_;
	if (fresh) {
		side = {serial_, 0, 0, 0, droppedMeshes_};
		glGenBuffers(1, &side.corners);
		glGenBuffers(1, &side.indices);
	}
	glBindBuffer(GL_ARRAY_BUFFER, side.corners);
	glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, side.indices);
	if (fresh) {
		glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(mesh.corners.size() * sizeof(Corner)), mesh.corners.data(), GL_STATIC_DRAW);
		glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(mesh.indices.size() * 2), mesh.indices.data(), GL_STATIC_DRAW);
	}
	auto set = [&](GLuint which, int count, GLenum type, bool normalized, size_t offset) {
		glEnableVertexAttribArray(which);
		glVertexAttribPointer(which, count, type, normalized, sizeof(Corner), reinterpret_cast<const void *>(offset));
	};
	set(0, 3, GL_FLOAT, false, offsetof(Corner, x));
	set(1, 2, GL_FLOAT, false, offsetof(Corner, u));
	set(2, 4, GL_UNSIGNED_BYTE, true, offsetof(Corner, r));
	set(4, 3, GL_FLOAT, false, offsetof(Corner, nx));
	if (hasJoints(seen))
		setJoints(built, seen);
	const Tint &tint = seen.tint;
	// With the array switched off, one value serves all corners of the mesh. attributes() switches
	// it on again for quads.
	glDisableVertexAttribArray(3);
	glVertexAttrib3f(3, tint.hue, tint.saturation, tint.lightness);

	auto matrix = [&](const char *name, const Matrix &from) {
		std::array<float, 16> values;
		std::copy(from.m.begin(), from.m.end(), values.begin());
		if (GLint at = built.find(name); at >= 0)
			glUniformMatrix4fv(at, 1, false, values.data());
	};
	matrix("u_projection", seen.toPicture);
	matrix("u_toEye", seen.toEye);
	glUniform4f(built.find("u_tint"), float(tint.r) / 255, float(tint.g) / 255, float(tint.b) / 255, float(tint.a) / 255);

	if (seen.forgetsDepth) {
		// While the depth mask is off glClear would leave the depth as it is.
		glDepthMask(true);
		glClear(GL_DEPTH_BUFFER_BIT);
	}
	if (seen.depthTest || seen.depthWrite) {
		glEnable(GL_DEPTH_TEST);
		// GL writes no depth while the depth test is disabled. A mesh that only writes therefore
		// keeps the test on and lets everything pass.
		glDepthFunc(seen.depthTest ? GL_LEQUAL : GL_ALWAYS);
		glDepthMask(seen.depthWrite);
	}
	if (seen.hidesBack)
		glEnable(GL_CULL_FACE);
	glDrawElements(mesh.lines ? GL_LINES : GL_TRIANGLES, GLsizei(mesh.indices.size()), GL_UNSIGNED_SHORT, nullptr);
	// Quads count on both being off, which otherwise only begin() and custom() see to.
	glDisable(GL_DEPTH_TEST);
	glDisable(GL_CULL_FACE);
	// Only meshes use these arrays. Left on, they would be read for quads as well.
	for (GLuint own : {4u, 5u, 6u})
		glDisableVertexAttribArray(own);
	// The pointers and the index buffer are the mesh's now, so the next quad has to set its own.
	boundCorner_ = -1;
	boundIndices_ = 0;
}

void GlGpu::custom(const GpuCall &limits, const std::function<void()> &drawWithGl)
{
	drawCalls++;
	limit(limits);
	drawWithGl();
	// The callback may have bound anything, so no note holds any more. Depth test, culling and
	// blending are not noted anywhere and are set back by hand; scissor, stencil test and colour
	// mask are set by limit() at each draw.
	forget();
	glDisable(GL_DEPTH_TEST);
	glDisable(GL_CULL_FACE);
	glEnable(GL_BLEND);
}

void GlGpu::end()
{
	// Passes into textures leave the count alone, so they give the window no extra time.
	if (isWindow_)
		spent_ = 0;
	glDisable(GL_SCISSOR_TEST);
	glDisable(GL_STENCIL_TEST);
	glColorMask(true, true, true, true);
	glBindFramebuffer(GL_FRAMEBUFFER, 0);
}

Pixels GlGpu::read(const Texture *target)
{
	bindFrame(target);
	Pixels upsideDown(target ? target->width() : windowWidth_, target ? target->height() : windowHeight_);
	glPixelStorei(GL_PACK_ALIGNMENT, 1);
	glReadPixels(0, 0, upsideDown.width, upsideDown.height, GL_RGBA, GL_UNSIGNED_BYTE, upsideDown.rgba.data());
	glBindFramebuffer(GL_FRAMEBUFFER, 0);
	Pixels pixels(upsideDown.width, upsideDown.height);
	auto width = size_t(pixels.width);
	// GL delivers the lowest row first, while Pixels begins with the top one: of three rows, row 0
	// goes to row 2.
	for (size_t row = 0; row < size_t(pixels.height); row++)
		std::copy_n(&upsideDown.rgba[row * width], width, &pixels.rgba[(size_t(pixels.height) - 1 - row) * width]);
	return pixels;
}

} // namespace

// Returns a reference, so the same call reads the switch and sets it.
bool &showsOverdraw()
{
	static bool isShown = false;
	return isShown;
}

// A GL context must be current on this thread, since the constructor makes buffers and a texture
// at once.
std::unique_ptr<Gpu> makeGlGpu()
{
	return std::make_unique<GlGpu>();
}

} // namespace engine
