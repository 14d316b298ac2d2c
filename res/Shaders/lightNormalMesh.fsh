// A thing in space in the light of the sun, of a lamp and of a spotlight, as the eye sees them. One without a colour is out.
uniform vec3 lightAmbient;
uniform vec3 sunDirection;
uniform vec3 sunColor;
uniform vec3 lampPos;
uniform vec3 lampColor;
uniform float lampRange;
uniform vec3 spotPos;
uniform vec3 spotDirection;
uniform vec3 spotColor;
uniform float spotCosine; // of half its angle
varying vec3 v_place;
varying vec3 v_normal;
void main()
{
	vec3 normal = normalize(v_normal), lit = lightAmbient;
	if (dot(sunColor, sunColor) > 0.0)
		lit += sunColor * max(dot(normal, -normalize(sunDirection)), 0.0);
	if (dot(lampColor, lampColor) > 0.0) {
		vec3 way = lampPos - v_place;
		lit += lampColor * max(dot(normal, normalize(way)), 0.0) * max(1.0 - length(way) / lampRange, 0.0);
	}
	if (dot(spotColor, spotColor) > 0.0) {
		vec3 way = normalize(spotPos - v_place);
		lit += spotColor * max(dot(normal, way), 0.0) * step(spotCosine, dot(-way, normalize(spotDirection)));
	}
	vec4 texel = picture() * v_color;
	gl_FragColor = vec4(min(lit * texel.rgb, vec3(texel.a)), texel.a);
}
