// Around each point in all directions.
uniform vec2 resolution;
uniform float blurRadius;
void main()
{
	vec4 sum = vec4(0.0);
	vec2 unit = max(blurRadius, 1.0) / 3.0 / resolution;
	for (int y = -3; y <= 3; y++)
		for (int x = -3; x <= 3; x++)
			sum += texture2D(u_texture, v_texCoord + vec2(float(x), float(y)) * unit) * (4.0 - abs(float(x))) * (4.0 - abs(float(y)));
	gl_FragColor = sum / 256.0 * v_color;
}
