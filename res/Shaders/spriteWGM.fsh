// Seen where a mask lies in the world: its box is left, bottom, width, height.
uniform sampler2D _Mask;
uniform vec4 _maskBox;
uniform sampler2D mask_texture; // a picture's alpha, where it lies in a texture of its own
uniform float _isUsePkm;
varying vec2 v_place;
vec4 whole()
{
	vec4 c = picture();
	return _isUsePkm > 0.5 ? vec4(c.rgb, 1.0) * texture2D(mask_texture, v_texCoord).r : c;
}
void main()
{
	vec2 at = (v_place - _maskBox.xy) / _maskBox.zw;
	float isInside = step(0.0, at.x) * step(at.x, 1.0) * step(0.0, at.y) * step(at.y, 1.0);
	gl_FragColor = whole() * v_color * texture2D(_Mask, vec2(at.x, 1.0 - at.y)).a * isInside;
}
