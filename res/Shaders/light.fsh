// A lamp at a point of the world that fades out with the distance.
uniform vec2 LightPos;
uniform vec3 LightColor;
uniform float LightRange;
varying vec2 v_place;
void main()
{
	vec4 c = picture() * v_color;
	float near = clamp(1.0 - distance(v_place, LightPos) / max(LightRange, 0.001), 0.0, 1.0);
	gl_FragColor = vec4(min(c.rgb * (0.35 + LightColor * near * near * 1.3), vec3(c.a)), c.a);
}
