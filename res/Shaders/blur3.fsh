// Around each point, or one way where a direction is given. Many passes add up to the blur of a backdrop.
uniform float _BlurSize;
uniform vec2 _MainTex_TexelSize;
uniform vec2 direction;
void main()
{
	vec2 unit = _MainTex_TexelSize * _BlurSize;
	vec4 sum = texture2D(u_texture, v_texCoord) * 2.0;
	if (direction != vec2(0.0)) {
		vec2 along = _MainTex_TexelSize * direction * 2.0;
		sum += texture2D(u_texture, v_texCoord + along) + texture2D(u_texture, v_texCoord - along);
		gl_FragColor = sum * 0.25 * v_color;
		return;
	}
	sum += texture2D(u_texture, v_texCoord + vec2(0.7, 0.7) * unit) + texture2D(u_texture, v_texCoord + vec2(-0.7, 0.7) * unit);
	sum += texture2D(u_texture, v_texCoord + vec2(0.7, -0.7) * unit) + texture2D(u_texture, v_texCoord + vec2(-0.7, -0.7) * unit);
	sum += texture2D(u_texture, v_texCoord + vec2(1.0, 0.0) * unit) + texture2D(u_texture, v_texCoord - vec2(1.0, 0.0) * unit);
	sum += texture2D(u_texture, v_texCoord + vec2(0.0, 1.0) * unit) + texture2D(u_texture, v_texCoord - vec2(0.0, 1.0) * unit);
	gl_FragColor = sum * 0.1 * v_color;
}
