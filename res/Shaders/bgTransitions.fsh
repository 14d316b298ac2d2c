// One background turns into another: the sprite's own picture comes, _FromTex goes. _From and _To are where the two lie in
// their textures (lower left corner, way to the upper right one), _Map a third picture that "displacement" and "luma" go by.
// Each way of turning is a program of its own, compiled with its name defined: TURN_burn.
uniform sampler2D _FromTex;
uniform vec4 _From;
uniform vec4 _To;
uniform float _Seconds;

vec4 old(vec2 p) { return texture2D(_FromTex, _From.xy + clamp(p, 0.0, 1.0) * _From.zw); }
vec4 fresh(vec2 p) { return texture2D(u_texture, _To.xy + clamp(p, 0.0, 1.0) * _To.zw); }
#if defined(TURN_displacement) || defined(TURN_luma)
uniform sampler2D _MapTex;
uniform vec4 _Map;
vec4 map(vec2 p) { return texture2D(_MapTex, _Map.xy + clamp(p, 0.0, 1.0) * _Map.zw); }
#endif

const vec4 dark = vec4(0.0, 0.0, 0.0, 1.0);
const float turn = 6.28319;
bool isIn(vec2 p) { return p.x >= 0.0 && p.x <= 1.0 && p.y >= 0.0 && p.y <= 1.0; }
vec2 spin(vec2 p, float angle) { return vec2(p.x * cos(angle) - p.y * sin(angle), p.x * sin(angle) + p.y * cos(angle)); }
vec4 part(vec2 p, float depth) { return mix(old(p), fresh(p), smoothstep(0.0, 0.02, depth)); } // fresh inside of a shape
vec4 blend(vec2 p, float t) { return mix(old(p), fresh(p), smoothstep(0.3, 0.7, t)); }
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
	float t = clamp(u_age / _Seconds, 0.0, 1.0), swell = sin(t * 3.14159), far = length(out_), angle = atan(out_.y, out_.x);
	vec4 c;
#ifdef TURN_angular // a hand goes round
	c = mix(old(p), fresh(p), step(fract(angle / turn + 0.25), t));
#endif
#ifdef TURN_bookFlip // a page turns from right to left
	float fold = cos(t * turn * 0.5), page = abs(fold) > 0.001 ? out_.x / fold : 1.0; // where the page's free edge stands
	if (page > 0.0 && page < 0.5)
		c = (fold > 0.0 ? old(vec2(0.5 + page, p.y)) : fresh(vec2(0.5 - page, p.y))) * vec4(vec3(0.7 + 0.3 * abs(fold)), 1.0);
	else
		c = out_.x > 0.0 ? fresh(p) : old(p);
#endif
#ifdef TURN_bowTie // two triangles, from above and below
	c = part(p, t * 1.04 - 0.5 + abs(out_.y) - abs(out_.x));
#endif
#ifdef TURN_burn // burns away in patches with a glowing edge
	float rest = clouds(p * 7.0) * 0.7 + clouds(p * 19.0) * 0.3 - t * 1.2 + 0.1;
	c = rest > 0.0 ? old(p) : fresh(p);
	c.rgb += vec3(1.0, 0.45, 0.1) * smoothstep(0.07, 0.0, abs(rest)) * step(0.01, t) * step(t, 0.99);
#endif
#ifdef TURN_butterfly // four wings grow
	c = part(p, t * t * 3.0 * (0.3 + 0.5 * abs(sin(angle * 2.0)) + 0.2 * out_.y) - far);
#endif
#ifdef TURN_cannabisleaf // a leaf of many fingers
	float leaf = (1.0 + 0.9 * cos(8.0 * angle)) * (1.0 + 0.1 * cos(24.0 * angle)) * (1.0 + sin(angle));
	c = part(p, t * t * leaf * 0.6 + max(t - 0.6, 0.0) * 2.0 - far);
#endif
#ifdef TURN_circleCrop // a round window closes, and opens on the next
	c = far < abs(1.0 - 2.0 * t) * 0.75 ? (t < 0.5 ? old(p) : fresh(p)) : dark;
#endif
#ifdef TURN_circleopen // a round window opens
	c = mix(fresh(p), old(p), smoothstep(-0.04, 0.04, far - t * 0.8 + 0.04));
#endif
#ifdef TURN_colorphase // red first, blue last
	c = mix(old(p), fresh(p), smoothstep(vec4(0.0, 0.2, 0.4, 0.0), vec4(0.6, 0.8, 1.0, 1.0), vec4(t)));
#endif
#ifdef TURN_colourDistance // first where the two are alike
	float apart = distance(old(p).rgb, fresh(p).rgb) / 1.74;
	c = mix(old(p), fresh(p), smoothstep(apart * 0.6, apart * 0.6 + 0.4, t));
#endif
#ifdef TURN_crazyParametricFun // everything swims
	vec2 swims = vec2(sin(p.y * 14.0 + t * 9.0), cos(p.x * 11.0 - t * 7.0)) * 0.09 * swell;
	c = mix(old(p + swims), fresh(p - swims), smoothstep(0.2, 0.8, t));
#endif
#ifdef TURN_crosshatch // strokes of a pen, from the middle
	float strokes = min(chance(vec2(floor((p.x + p.y) * 60.0), 1.0)), chance(vec2(floor((p.x - p.y) * 60.0), 2.0)));
	c = mix(old(p), fresh(p), step(strokes * 0.6 + far * 0.5 + 0.01, t));
#endif
#ifdef TURN_crosswarp // drawn out to the side
	float reach = smoothstep(0.0, 1.0, t * 2.0 + p.x - 1.0);
	c = mix(old(0.5 + out_ * (1.0 - reach)), fresh(0.5 + out_ * reach), reach);
#endif
#ifdef TURN_crossZoom // rushes towards the middle
	c = vec4(0.0);
	for (int i = 0; i < 10; i++)
		c += blend(0.5 + out_ * (1.0 - swell * 0.05 * float(i)), t) * 0.1;
#endif
#ifdef TURN_cube // two sides of a turning cube
	float edge = 1.0 - t;
	bool isOld = p.x < edge;
	float along = isOld ? p.x / edge : (p.x - edge) / max(t, 0.001), near = isOld ? along : 1.0 - along;
	vec2 side = vec2(along, 0.5 + out_.y * (1.0 + 0.5 * swell * (1.0 - near)));
	c = !isIn(side) ? dark : isOld ? old(side) : fresh(side);
#endif
#ifdef TURN_directionalEasing // pushed upwards, quick in the middle
	float high = p.y - smoothstep(0.0, 1.0, t);
	c = high >= 0.0 ? old(vec2(p.x, high)) : fresh(vec2(p.x, high + 1.0));
#endif
#ifdef TURN_directionalwarp // drawn out across
	float reach = smoothstep(0.0, 1.0, t * 2.0 - (p.x + p.y) * 0.5);
	c = mix(old(0.5 + out_ * (1.0 - reach)), fresh(0.5 + out_ * reach), reach);
#endif
#ifdef TURN_directionalwipe // from left to right
	c = mix(fresh(p), old(p), smoothstep(-0.08, 0.08, p.x - t * 1.2 + 0.1));
#endif
#ifdef TURN_displacement // the third picture's colours push
	vec2 push = (map(p).rg - 0.5) * 0.6;
	c = mix(old(p + push * t), fresh(p - push * (1.0 - t)), t);
#endif
#ifdef TURN_doorway // the old one opens like a door
	vec2 behind = 0.5 + out_ / (0.6 + 0.4 * t);
	c = abs(out_.x) > t * 0.5 ? old(p - vec2(sign(out_.x) * t * 0.5, 0.0)) : isIn(behind) ? fresh(behind) : dark;
#endif
#ifdef TURN_dreamy // as in a dream: up and down, and a little brighter
	vec2 sways = vec2(0.0, sin(p.x * 9.0 + t * 6.0) * 0.035 * swell);
	c = mix(old(p + sways), fresh(p + sways), t) * (1.0 + 0.15 * swell);
#endif
#ifdef TURN_dreamyZoom // turns and comes near
	float late = smoothstep(0.4, 1.0, t);
	c = mix(old(0.5 + spin(out_, t * 0.6) * (1.0 - 0.6 * t)), fresh(0.5 + spin(out_, (late - 1.0) * 0.6) * (0.4 + 0.6 * late)),
			smoothstep(0.4, 0.6, t));
#endif
#ifdef TURN_filmBurn // light eats the film
	float light = smoothstep(0.35, 0.75, clouds(p * 3.0 + t * 2.0) * swell + swell * 0.35);
	c = mix(old(p), fresh(p), smoothstep(0.4, 0.6, t));
	c.rgb = mix(c.rgb, vec3(1.0, 0.85, 0.55), light);
#endif
#ifdef TURN_flyeye // through many small eyes
	vec2 eye = (floor(p * 16.0) + 0.5) / 16.0 - p;
	c = blend(p + eye * swell * 3.0, t);
#endif
#ifdef TURN_glitchDisplace // blocks jump aside
	vec2 block = floor(p * vec2(8.0, 24.0));
	vec2 jumped = p + vec2((chance(block + floor(t * 12.0)) - 0.5) * 0.3 * swell, 0.0);
	c = chance(block) < t ? fresh(jumped) : old(jumped);
#endif
#ifdef TURN_glitchMemories // torn into strips
	float strip = floor(p.y * 26.0), jump = chance(vec2(strip, floor(t * 3.0))) - 0.5;
	vec2 torn = p + vec2(jump * 0.28 * swell, 0.0);
	float own = chance(vec2(strip, 99.0)) - 0.5; // each strip changes once, or it would flash
	c = t + own * 0.5 * swell > 0.5 ? fresh(torn) : old(torn);
	c.r = mix(c.r, (t > 0.5 ? fresh(torn + 0.02) : old(torn + 0.02)).r, swell);
#endif
#ifdef TURN_gridFlip // tiles turn round, each in its time
	vec2 tile = floor(p * 4.0), inTile = fract(p * 4.0) - 0.5;
	float own = clamp(t * 1.5 - chance(tile) * 0.5, 0.0, 1.0), width = max(abs(cos(own * turn * 0.5)), 0.001);
	vec2 at = (tile + 0.5 + vec2(inTile.x / width, inTile.y)) / 4.0;
	c = abs(inTile.x) > width * 0.5 ? dark : own < 0.5 ? old(at) : fresh(at);
#endif
#ifdef TURN_hexagonalize // combs that grow, and shrink again
	float size = swell * 0.07 + 0.0005;
	vec2 grid = vec2(1.0, 1.7320508), one = mod(p / size, grid) - grid * 0.5, two = mod(p / size - grid * 0.5, grid) - grid * 0.5;
	c = blend(p - (dot(one, one) < dot(two, two) ? one : two) * size, t);
#endif
#ifdef TURN_invertedPage // a sheet is rolled off, its back is pale
	vec2 way = vec2(0.8, 0.6);
	float line = 1.4 * (1.0 - t), beyond = dot(p, way) - line;
	vec2 back = p - 2.0 * beyond * way;
	c = beyond > 0.0 ? fresh(p) : isIn(back) ? mix(old(back), vec4(1.0), 0.7) : old(p);
#endif
#ifdef TURN_leftRight // leaves to the left, the next comes back from there
	vec2 at = p + vec2(1.0 - abs(1.0 - 2.0 * t), 0.0);
	c = !isIn(at) ? dark : t < 0.5 ? old(at) : fresh(at);
#endif
#ifdef TURN_luma // first where the third picture is dark
	c = part(p, t * 1.03 - map(p).r);
#endif
#ifdef TURN_morph // each colour flows to its like
	vec2 flow = (old(p).rg - fresh(p).rg) * 0.15;
	c = mix(old(p + flow * t), fresh(p - flow * (1.0 - t)), t);
#endif
#ifdef TURN_mosaic // away over a wall of pictures
	vec2 wall = out_ * (1.0 + 4.0 * swell) + 0.5 + vec2(2.0 * smoothstep(0.0, 1.0, t), 0.0), tile = floor(wall);
	bool isNext = tile == vec2(2.0, 0.0) || (tile != vec2(0.0) && chance(tile) < 0.5);
	c = t >= 1.0 || (t > 0.0 && isNext) ? fresh(t >= 1.0 ? p : fract(wall)) : old(fract(wall));
#endif
#ifdef TURN_perlin // in soft patches
	c = part(p, t * 1.05 - 0.02 - clouds(p * 6.0));
#endif
#ifdef TURN_pinwheel // eight blades
	c = mix(old(p), fresh(p), step(fract(angle / turn * 8.0), t));
#endif
#ifdef TURN_pixelize // coarse, and fine again
	float size = swell * 0.08 + 0.0005;
	c = blend((floor(p / size) + 0.5) * size, t);
#endif
#ifdef TURN_polkaDotsCurtain // dots, from the lower left corner
	c = part(p, t * t * 0.76 / (length(p) * 0.5 + 0.3) - distance(fract(p * 16.0), vec2(0.5)) - 0.01);
#endif
#ifdef TURN_powerKaleido // mirrored six times
	float fold = abs(mod(angle + t * 3.0, turn / 6.0) - turn / 12.0);
	c = blend(mix(p, 0.5 + vec2(cos(fold), sin(fold)) * far, smoothstep(0.0, 0.4, swell)), t);
#endif
#ifdef TURN_radial // a soft hand goes round
	float round_ = angle / turn + 0.5;
	c = mix(old(p), fresh(p), smoothstep(round_ * 0.8, round_ * 0.8 + 0.2, t));
#endif
#ifdef TURN_randomNoisex // grain by grain
	c = mix(old(p), fresh(p), step(chance(floor(p * 200.0)) + 0.0001, t * 1.001));
#endif
#ifdef TURN_randomsquares // square by square
	float own = chance(floor(p * 10.0)) * 0.6;
	c = mix(old(p), fresh(p), smoothstep(own, own + 0.4, t));
#endif
#ifdef TURN_ripple // rings on water
	vec2 rings = far > 0.0 ? out_ / far * sin(far * 50.0 - t * 24.0) * 0.025 * swell : vec2(0.0);
	c = mix(old(p + rings), fresh(p + rings), smoothstep(0.3, 0.9, t));
#endif
#ifdef TURN_simpleZoom // into the picture, and out into the next
	c = mix(old(0.5 + out_ * (1.0 - 0.3 * smoothstep(0.0, 0.8, t))), fresh(p), smoothstep(0.55, 1.0, t));
#endif
#ifdef TURN_squareswire // squares grow, one row after another
	vec2 inSquare = abs(fract(p * 10.0) - 0.5);
	c = mix(old(p), fresh(p), step(max(inSquare.x, inSquare.y) + 0.0001, clamp(t * 2.0 - (p.x + p.y) * 0.5, 0.0, 1.0) * 0.51));
#endif
#ifdef TURN_stereoViewer // slides in a viewer
	vec2 slide = out_ * (1.0 + 0.5 * swell) + vec2(1.2 * smoothstep(0.2, 0.8, t), 0.0) + 0.5, next = slide - vec2(1.2, 0.0);
	c = isIn(slide) ? old(slide) : isIn(next) ? fresh(next) : dark;
#endif
#ifdef TURN_swap // one goes behind the other
	vec2 aside = vec2(0.4 * swell, 0.0);
	vec2 going = 0.5 + (out_ + aside) * (1.0 + t), coming = 0.5 + (out_ - aside) * (2.0 - t);
	bool isOld = isIn(going) && (t < 0.5 || !isIn(coming));
	c = isOld ? old(going) : isIn(coming) ? fresh(coming) : dark;
#endif
#ifdef TURN_swirl // a whirl in the middle
	c = blend(0.5 + spin(out_, swell * 9.0 * max(0.0, 0.6 - far)), t);
#endif
#ifdef TURN_tangentMotionBlur // blurred by turning
	c = vec4(0.0);
	for (int i = 0; i < 9; i++)
		c += blend(0.5 + spin(out_, swell * 0.04 * (float(i) - 4.0)), t) / 9.0;
#endif
#ifdef TURN_topBottom // leaves upwards, the next comes back from there
	vec2 at = p - vec2(0.0, 1.0 - abs(1.0 - 2.0 * t));
	c = !isIn(at) ? dark : t < 0.5 ? old(at) : fresh(at);
#endif
#ifdef TURN_waterDrop // waves run out from a drop
	vec2 wave = far < t && far > 0.0 ? out_ / far * sin((far - t) * 40.0) * 0.05 * (1.0 - t) : vec2(0.0);
	c = mix(old(p + wave), fresh(p + wave), t);
#endif
	gl_FragColor = clamp(c, 0.0, 1.0) * v_color;
}
