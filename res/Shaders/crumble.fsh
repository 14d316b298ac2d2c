// The picture crumbles in spots that grow and glow at their edges, until nothing is left at an amount of 1.
uniform float u_amount;
uniform vec3 u_glow;

float grain(vec2 cell)
{
	return fract(sin(dot(cell, vec2(12.9898, 78.233))) * 43758.5453);
}

float spots(vec2 at)
{
	vec2 cell = floor(at), part = fract(at);
	part = part * part * (3.0 - 2.0 * part);
	return mix(mix(grain(cell), grain(cell + vec2(1.0, 0.0)), part.x),
			   mix(grain(cell + vec2(0.0, 1.0)), grain(cell + vec2(1.0, 1.0)), part.x), part.y);
}

void main()
{
	vec4 c = picture() * v_color;
	float rest = 0.7 * spots(gl_FragCoord.xy / 17.0) + 0.3 * spots(gl_FragCoord.xy / 6.0) - u_amount;
	if (rest < 0.0)
		discard;
	c.rgb = mix(u_glow * c.a, c.rgb, clamp(rest / 0.14, 0.0, 1.0));
	gl_FragColor = c;
}
