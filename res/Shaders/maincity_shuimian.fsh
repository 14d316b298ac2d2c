// The city's water: what lies in it sways, and the light runs over its waves.
uniform vec3 _Deep;
uniform vec3 _Shine;
uniform float _Wave;
uniform float _Speed;
void main()
{
	vec2 at = v_texCoord;
	float t = u_time * _Speed;
	at.x += sin(at.y * 34.0 + t * 3.0) * _Wave;
	at.y += cos(at.x * 27.0 + t * 2.3) * _Wave;
	vec4 ground = texture2D(u_texture, at);
	float wave = sin(at.x * 40.0 + t * 4.0) * sin(at.y * 52.0 - t * 3.1) + sin((at.x + at.y) * 31.0 + t * 2.0) * 0.5;
	vec3 colour = mix(ground.rgb, _Deep * ground.a, 0.45);
	colour = mix(colour, _Shine * ground.a, smoothstep(0.95, 1.35, wave) * 0.8);
	gl_FragColor = vec4(colour, ground.a) * v_color;
}
