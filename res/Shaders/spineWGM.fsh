// A figure of bones is seen where a mask lies in the world, as a picture is by spriteWGM: its box is left, bottom, width, height.
uniform sampler2D _Mask;
uniform vec4 _maskBox;
varying vec2 v_place;
void main()
{
	vec2 at = (v_place - _maskBox.xy) / _maskBox.zw;
	float isInside = step(0.0, at.x) * step(at.x, 1.0) * step(0.0, at.y) * step(at.y, 1.0);
	gl_FragColor = picture() * v_color * texture2D(_Mask, vec2(at.x, 1.0 - at.y)).a * isInside;
}
