// One background turns into another: the sprite's own picture comes, _FromTex goes. _From and _To are where the two lie in
// their textures (lower left corner, way to the upper right one); _Way is a row of the table in backgrounds.cpp.
uniform sampler2D _FromTex;
uniform vec4 _From;
uniform vec4 _To;
uniform float _Way;
uniform float _Seconds;

vec4 old(vec2 p) { return texture2D(_FromTex, _From.xy + clamp(p, 0.0, 1.0) * _From.zw); }
vec4 fresh(vec2 p) { return texture2D(u_texture, _To.xy + clamp(p, 0.0, 1.0) * _To.zw); }
float chance(vec2 p) { return fract(sin(dot(p, vec2(41.3, 289.1))) * 43758.5); }
float clouds(vec2 p) // soft patches, 0 to 1
{
	vec2 cell = floor(p), in_ = smoothstep(0.0, 1.0, fract(p));
	float low = mix(chance(cell), chance(cell + vec2(1.0, 0.0)), in_.x);
	float high = mix(chance(cell + vec2(0.0, 1.0)), chance(cell + vec2(1.0, 1.0)), in_.x);
	return mix(low, high, in_.y);
}

void main()
{
	vec2 p = (v_texCoord - _To.xy) / _To.zw, out_ = p - 0.5;
	float t = clamp(u_age / _Seconds, 0.0, 1.0), swell = sin(t * 3.14159), far = length(out_);
	vec4 c;
	if (_Way < 1.5) { // everything swims
		vec2 swims = vec2(sin(p.y * 14.0 + t * 9.0), cos(p.x * 11.0 - t * 7.0)) * 0.09 * swell;
		c = mix(old(p + swims), fresh(p - swims), smoothstep(0.2, 0.8, t));
	} else if (_Way < 2.5) { // as in a dream: up and down, and a little brighter
		vec2 sways = vec2(0.0, sin(p.x * 9.0 + t * 6.0) * 0.035 * swell);
		c = mix(old(p + sways), fresh(p + sways), t) * (1.0 + 0.15 * swell);
	} else if (_Way < 3.5) { // rings on water
		vec2 rings = far > 0.0 ? out_ / far * sin(far * 50.0 - t * 24.0) * 0.025 * swell : vec2(0.0);
		c = mix(old(p + rings), fresh(p + rings), smoothstep(0.3, 0.9, t));
	} else if (_Way < 4.5) { // burns away in patches with a glowing edge
		float rest = clouds(p * 7.0) * 0.7 + clouds(p * 19.0) * 0.3 - t * 1.2 + 0.1;
		c = rest > 0.0 ? old(p) : fresh(p);
		c.rgb += vec3(1.0, 0.45, 0.1) * smoothstep(0.07, 0.0, abs(rest)) * step(0.01, t) * step(t, 0.99);
	} else if (_Way < 5.5) { // into the picture, and out into the next
		c = mix(old(0.5 + out_ * (1.0 - 0.75 * smoothstep(0.0, 0.8, t))), fresh(p), smoothstep(0.55, 1.0, t));
	} else if (_Way < 6.5) { // torn into strips
		float strip = chance(vec2(floor(p.y * 26.0), floor(t * 14.0))) - 0.5;
		vec2 torn = p + vec2(strip * 0.28 * swell, 0.0);
		c = t + strip * 0.5 * swell > 0.5 ? fresh(torn) : old(torn);
		c.r = mix(c.r, (t > 0.5 ? fresh(torn + 0.02) : old(torn + 0.02)).r, swell);
	} else if (_Way < 7.5) { // a round window opens
		c = mix(fresh(p), old(p), smoothstep(-0.04, 0.04, far - t * 0.8 + 0.04));
	} else if (_Way < 8.5) { // from left to right
		c = mix(fresh(p), old(p), smoothstep(-0.08, 0.08, p.x - t * 1.2 + 0.1));
	} else { // light eats the film
		float light = smoothstep(0.35, 0.75, clouds(p * 3.0 + t * 2.0) * swell + swell * 0.35);
		c = mix(old(p), fresh(p), smoothstep(0.4, 0.6, t));
		c.rgb = mix(c.rgb, vec3(1.0, 0.85, 0.55), light);
	}
	gl_FragColor = clamp(c, 0.0, 1.0) * v_color;
}
