// One way: direction is in pixels of the resolution.
uniform vec2 resolution;
uniform vec2 direction;
void main()
{
	vec2 one = direction * 1.384615 / resolution, two = direction * 3.230769 / resolution;
	vec4 sum = texture2D(u_texture, v_texCoord) * 0.227027;
	sum += (texture2D(u_texture, v_texCoord + one) + texture2D(u_texture, v_texCoord - one)) * 0.316216;
	sum += (texture2D(u_texture, v_texCoord + two) + texture2D(u_texture, v_texCoord - two)) * 0.070270;
	gl_FragColor = sum * v_color;
}
