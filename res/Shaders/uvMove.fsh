// The texture runs through the picture, offset whole pictures a second.
uniform vec2 offset;
void main() { gl_FragColor = texture2D(u_texture, fract(v_texCoord + offset * u_time)) * v_color; }
