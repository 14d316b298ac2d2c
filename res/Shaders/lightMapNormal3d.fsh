// A thing in space whose bumps stand in a picture: red leans to the east, green to the north, blue looks straight out.
uniform sampler2D _NormalMap;
uniform vec3 lightAmbient;
uniform vec3 lightDiffuse;
varying vec3 v_toLight;
varying vec3 v_toViewer;
void main()
{
	vec3 normal = normalize(texture2D(_NormalMap, v_texCoord).rgb * 2.0 - 1.0), light = normalize(v_toLight);
	vec4 texel = picture() * v_color;
	float shine = pow(max(dot(reflect(-light, normal), normalize(v_toViewer)), 0.0), 16.0) * 0.3;
	vec3 lit = (lightAmbient + lightDiffuse * max(dot(normal, light), 0.0)) * texel.rgb + lightDiffuse * shine * texel.a;
	gl_FragColor = vec4(min(lit, vec3(texel.a)), texel.a);
}
