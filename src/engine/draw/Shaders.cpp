/*
 * Assembles the source text of GPU programs from a caller's stage, or a plain one, and the pieces
 * that the variant's bits ask for. Effects wrap the stage: a macro renames its main to
 * programMain, and a new main calls it and then works on what it left. Both stages must agree on
 * adjusts, masked and soft, since vertex() writes the varyings v_hsl and v_place that fragment()
 * reads.
 */
#include "engine/draw/Shaders.h"

namespace engine::shaders {

namespace {

const char *common = R"(
uniform float u_time;
uniform float u_age;
varying vec2 v_texCoord;
varying vec4 v_color;
)";

const char *vertexInputs = R"(
attribute vec4 a_position;
attribute vec2 a_texCoord;
attribute vec4 a_color;
uniform mat4 u_projection;
)";

const char *solidInputs = R"(
attribute vec4 a_position;
attribute vec2 a_texCoord;
attribute vec4 a_tone;
attribute vec3 a_normal;
uniform vec4 u_tint;
uniform mat4 u_projection;
uniform mat4 u_toEye;
#define a_color (a_tone * u_tint)
)";

// Corners of figures with bones go with their joints before a program sees them.
const char *skinnedInputs = R"(
attribute vec4 a_weights;
attribute vec4 a_joints;
uniform vec4 u_joints[180];
vec4 withJoints(vec4 q)
{
	vec4 w = a_weights, a = vec4(0.0), b = vec4(0.0), c = vec4(0.0);
	w.z *= sign(w.y);
	w.w *= sign(w.z);
	for (int i = 0; i < 4; i++) {
		int row = 3 * int(a_joints[i] + 0.5);
		a += w[i] * u_joints[row];
		b += w[i] * u_joints[row + 1];
		c += w[i] * u_joints[row + 2];
	}
	return vec4(dot(a, q), dot(b, q), dot(c, q), q.w);
}
#define a_position withJoints(a_position)
#define a_normal withJoints(vec4(a_normal, 0.0)).xyz
)";

// The light comes from above, over the viewer's right shoulder.
const std::string solidVertex = R"(
void main()
{
	gl_Position = u_projection * a_position;
	v_texCoord = a_texCoord;
	v_color = a_color;
	vec3 normal = mat3(u_toEye[0].xyz, u_toEye[1].xyz, u_toEye[2].xyz) * a_normal;
	if (dot(normal, normal) > 0.0)
		v_color.rgb *= 0.66 + 0.34 * dot(normalize(normal), vec3(0.35, 0.8, 0.49));
}
)";

const std::string plainVertex = R"(
void main()
{
	gl_Position = u_projection * a_position;
	v_texCoord = a_texCoord;
	v_color = a_color;
}
)";

const char *fragmentInputs = R"(
uniform sampler2D u_texture;
vec4 picture() { return v_texCoord.x < -500.0 ? vec4(1.0) : texture2D(u_texture, v_texCoord); }
)";

const std::string plainFragment = R"(
void main() { gl_FragColor = picture() * v_color; }
)";

// Hue turns, saturation and lightness move towards gray, pure colour, black or white.
const char *adjust = R"(
varying vec3 v_hsl;
vec3 adjusted(vec3 c)
{
	float high = max(c.r, max(c.g, c.b)), low = min(c.r, min(c.g, c.b)), chroma = high - low, light = (high + low) * 0.5;
	if (v_hsl.x != 0.0 && chroma > 0.0) {
		float hue = high == c.r ? (c.g - c.b) / chroma : high == c.g ? 2.0 + (c.b - c.r) / chroma : 4.0 + (c.r - c.g) / chroma;
		hue += v_hsl.x * 3.0;
		c = light + (clamp(abs(mod(hue + vec3(0.0, 4.0, 2.0), 6.0) - 3.0) - 1.0, 0.0, 1.0) - 0.5) * chroma;
	}
	if (v_hsl.y <= 0.0) {
		c = light + (c - light) * (1.0 + v_hsl.y);
	} else {
		float most = chroma / max(1.0 - abs(2.0 * light - 1.0), 0.001);
		c = light + (c - light) / max(v_hsl.y + most >= 1.0 ? most : 1.0 - v_hsl.y, 0.001);
	}
	c = clamp(c, 0.0, 1.0);
	return v_hsl.z > 0.0 ? mix(c, vec3(1.0), v_hsl.z) : c * (1.0 + v_hsl.z);
}
)";

} // namespace

std::string vertex(const std::string &own, unsigned variant)
{
	std::string text = std::string("precision highp float;\n") + common + (variant & solid ? solidInputs : vertexInputs);
	// Has to follow solidInputs: its macros replace a_position and a_normal from there on, and
	// must not touch their declarations. Each joint takes three rows of u_joints, so 180 rows hold
	// 60 joints; joint 2 starts at row 6. A weight of 0 in y or z switches off those after it.
	if (variant & skinned)
		text += skinnedInputs;
	// The light factor in solidVertex runs from 0.32 for a face turned away to 1 for one facing
	// the light; a zero normal leaves the colour alone.
	const std::string &stage = !own.empty() ? own : variant & solid ? solidVertex : plainVertex;
	if (!(variant & (adjusts | masked | soft)))
		return text + stage;
	text += "#define main programMain\n" + stage + "\n#undef main\n";
	text += "attribute vec3 a_hsl;\nvarying vec3 v_hsl;\nvarying vec3 v_place;\nvoid main()\n{\n\tprogramMain();\n";
	if (variant & adjusts)
		text += "\tv_hsl = clamp(a_hsl / vec3(180.0, 100.0, 100.0), -1.0, 1.0);\n";
	// fragment() divides x and y by z, which takes -1 to 1 into 0 to 1: x 0 with w 1 gives 1 / 2.
	if (variant & (masked | soft)) // not gl_FragCoord, whose upper edge some drivers lose between textures and window
		text += "\tv_place = vec3(gl_Position.xy + gl_Position.w, 2.0 * gl_Position.w);\n";
	return text + "}\n";
}

std::string fragment(const std::string &own, unsigned variant)
{
	std::string text = "#ifdef GL_FRAGMENT_PRECISION_HIGH\nprecision highp float;\n#else\nprecision mediump float;\n#endif\n";
	text += common;
	text += fragmentInputs;
	// These bits change only the vertex stage; cleared, they don't cause a wrapper that does
	// nothing.
	variant &= ~unsigned(solid | skinned);
	if (variant)
		text += "#define main programMain\n";
	text += own.empty() ? plainFragment : own;
	if (!variant)
		return text;
	text += "\n#undef main\n";
	// A v_hsl.y of 0.5 doubles a colour's distance from gray, dividing by 1 - 0.5, unless that
	// colour already has half of the chroma its lightness allows; then it becomes pure.
	if (variant & adjusts)
		text += adjust;
	if (variant & (masked | soft))
		text += "varying vec3 v_place;\n";
	if (variant & masked)
		text += "uniform sampler2D u_nodeMask;\n";
	if (variant & soft)
		text += "uniform vec4 u_softSides, u_softSlopes;\n";
	if (variant & threshold)
		text += "uniform float u_alphaThreshold;\n";
	text += "void main()\n{\n\tprogramMain();\n\tvec4 c = gl_FragColor;\n";
	// Tests the alpha the program itself gave, before a mask or soft sides lower it.
	if (variant & threshold)
		text += "\tif (c.a <= u_alphaThreshold)\n\t\tdiscard;\n";
	// Colours are premultiplied: 0.25 at alpha 0.5 is adjusted as 0.5 and then multiplied again.
	if (variant & adjusts)
		text += "\tif (c.a > 0.0)\n\t\tc.rgb = adjusted(min(c.rgb / c.a, 1.0)) * c.a;\n";
	if (variant & masked)
		text += "\tc *= texture2D(u_nodeMask, v_place.xy / v_place.z).a;\n";
	// Distance from each side times its slope: 0.05 inside at slope 10 gives 0.5. Near a corner
	// two such factors multiply.
	if (variant & soft)
		text += "\tvec4 inside = vec4(v_place.xy / v_place.z - u_softSides.xy, u_softSides.zw - v_place.xy / v_place.z);\n"
				"\tinside = clamp(inside * u_softSlopes, 0.0, 1.0);\n\tc *= inside.x * inside.y * inside.z * inside.w;\n";
	return text + (variant & counted ? "\tgl_FragColor = vec4(0.14, 0.05, 0.016, 1.0);\n}\n" : "\tgl_FragColor = c;\n}\n");
}

} // namespace engine::shaders
