// Ripples of their own for each axis.
uniform float timeFactorU;
uniform float texFactorU;
uniform float ampFactorU;
uniform float timeFactorV;
uniform float texFactorV;
uniform float ampFactorV;
void main()
{
	vec2 at = v_texCoord;
	at.x += sin(u_time * timeFactorU + at.x * texFactorU) * ampFactorU;
	at.y += cos(u_time * timeFactorV + at.y * texFactorV) * ampFactorV;
	gl_FragColor = texture2D(u_texture, at) * v_color;
}
