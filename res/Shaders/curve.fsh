uniform vec4 line_color;
void main() { gl_FragColor = picture() * v_color * vec4(line_color.rgb * line_color.a, line_color.a); }
