// A streak: its picture and the clouds that thin it run along it, each at a speed of its own.
uniform vec2 _Main;
uniform vec2 _Alpha;
uniform vec4 _Tint;
float chance(vec2 p) { return fract(sin(dot(p, vec2(41.3, 289.1))) * 43758.5); }
float clouds(vec2 p)
{
	vec2 cell = floor(p), in_ = smoothstep(0.0, 1.0, fract(p));
	float low = mix(chance(cell), chance(cell + vec2(1.0, 0.0)), in_.x);
	float high = mix(chance(cell + vec2(0.0, 1.0)), chance(cell + vec2(1.0, 1.0)), in_.x);
	return mix(low, high, in_.y);
}
void main()
{
	vec4 c = texture2D(u_texture, vec2(fract(v_texCoord.x + _Main.x), v_texCoord.y));
	gl_FragColor = c * _Tint * v_color * (0.3 + clouds((v_texCoord + _Alpha) * vec2(7.0, 3.0)));
}
