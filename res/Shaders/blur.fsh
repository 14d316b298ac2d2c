// Around each point in all directions, so many points to each side.
uniform vec2 resolution;
uniform float blurRadius;
uniform float sampleNum;
void main()
{
	vec4 sum = vec4(0.0);
	float most = clamp(floor(sampleNum), 1.0, 8.0), whole = (most + 1.0) * (most + 1.0);
	vec2 unit = max(blurRadius, 1.0) / most / resolution;
	for (int y = -8; y <= 8; y++)
		for (int x = -8; x <= 8; x++) {
			vec2 share = max(most + 1.0 - abs(vec2(float(x), float(y))), 0.0);
			if (share.x * share.y > 0.0)
				sum += texture2D(u_texture, v_texCoord + vec2(float(x), float(y)) * unit) * share.x * share.y;
		}
	gl_FragColor = sum / (whole * whole) * v_color;
}
