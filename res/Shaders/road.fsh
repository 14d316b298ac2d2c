// A road that runs towards the viewer, u_speedY pictures a second. Its picture is mirrored each time, so that no seam is seen.
uniform sampler2D _Road;
uniform float u_speedY;
void main()
{
	vec2 at = 1.0 - abs(mod(v_texCoord - vec2(0.0, u_speedY * u_time), 2.0) - 1.0);
	gl_FragColor = texture2D(_Road, at) * v_color;
}
