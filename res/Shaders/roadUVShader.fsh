// The ground, whose picture passes by as its offset grows. It repeats, mirrored each time, so that no seam is seen; and its
// far end comes out of what lies behind it, within so many pictures as u_haze says.
uniform vec2 realOffset;
uniform vec4 _MainTex_ST; // scale in x and y, offset in z and w
uniform float u_haze;
void main()
{
	vec2 at = 1.0 - abs(mod(v_texCoord * _MainTex_ST.xy + _MainTex_ST.zw + realOffset, 2.0) - 1.0);
	gl_FragColor = texture2D(u_texture, at) * v_color * smoothstep(0.0, max(u_haze, 0.001), v_texCoord.y);
}
