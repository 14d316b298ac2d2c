// A thing in space in the light of one lamp, whose place is seen from the eye. What is fainter than u_alpha isn't drawn.
uniform sampler2D _Noise;
uniform float u_alpha;
uniform vec3 lightAmbient;
uniform vec3 lightDiffuse;
uniform vec3 lightPos;
varying vec3 v_place;
varying vec3 v_normal;
void main()
{
	vec4 texel = texture2D(_Noise, v_texCoord);
	if (texel.a < u_alpha)
		discard;
	float towards = max(dot(normalize(v_normal), normalize(lightPos - v_place)), 0.0);
	gl_FragColor = vec4(min((lightAmbient + lightDiffuse * towards) * texel.rgb, vec3(1.0)), texel.a) * v_color;
}
