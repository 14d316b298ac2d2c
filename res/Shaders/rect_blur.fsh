// Darkens by black_param, and shows the result where a nine-slice mask lies on the screen.
uniform sampler2D mask_tex;
uniform vec4 mask_bound_box; // in the world
uniform vec4 grid_bound_box; // what stretches, in pixels of the mask from its upper left corner
uniform vec2 grid_size;      // of the mask in pixels
uniform float black_param;
varying vec2 v_place;
float slice(float at, float length, float from, float size, float whole)
{
	float rest = whole - from - size;
	if (at < from)
		return at / whole;
	if (at > length - rest)
		return (whole - (length - at)) / whole;
	return (from + (at - from) / max(length - from - rest, 0.001) * size) / whole;
}
void main()
{
	vec4 c = picture() * v_color;
	float alpha = 1.0;
	if (mask_bound_box.z > 0.0) {
		vec2 at = v_place - mask_bound_box.xy;
		at.y = mask_bound_box.w - at.y;
		vec2 uv = vec2(slice(at.x, mask_bound_box.z, grid_bound_box.x, grid_bound_box.z, grid_size.x),
			slice(at.y, mask_bound_box.w, grid_bound_box.y, grid_bound_box.w, grid_size.y));
		alpha = uv == clamp(uv, 0.0, 1.0) ? texture2D(mask_tex, uv).a : 0.0;
	}
	gl_FragColor = vec4(c.rgb * black_param, c.a) * alpha;
}
