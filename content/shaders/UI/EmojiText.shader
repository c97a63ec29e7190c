shader UI/EmojiText
blend alpha
texture _EmojiTex
fragment
// A quad with a second texture coordinate is an emoji: it keeps its own colours, and only fades with the text.
void main() {
  vec4 glyph = texture(_MainTex, v_uv0.xy) * v_color;
  vec4 emoji = texture(_EmojiTex, v_uv1.xy) * vec4(1.0, 1.0, 1.0, v_color.a);
  o_color = (v_uv1.xy == vec2(0.0) ? glyph : emoji) * _Color;
}
