// The same upwards, at a speed that travels in the opacity, so that all marches are drawn in one call.
void main() { gl_FragColor = texture2D(u_texture, vec2(v_texCoord.x, fract(v_texCoord.y + v_color.a * 4.0 * u_time))) * vec4(v_color.rgb, 1.0); }
