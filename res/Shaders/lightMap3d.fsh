// A thing in space in the light of a picture of a lit ball: each side is as bright as the ball's side that looks the same way.
uniform sampler2D _LightMap;
varying vec3 v_place;
varying vec3 v_normal;
void main()
{
	vec3 light = texture2D(_LightMap, normalize(v_normal).xy * vec2(0.49, -0.49) + 0.5).rgb;
	vec4 texel = picture() * v_color;
	gl_FragColor = vec4(texel.rgb * light, texel.a);
}
