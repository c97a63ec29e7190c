shader UI/Layered
blend alpha
texture _ShapeTex
fragment
// For a LayeredImage: the colours of its colour sprite in the shape of its own, whose texture must be _ShapeTex.
void main() {
  o_color = texture(_MainTex, v_uv0.xy) * texture(_ShapeTex, v_uv0.zw) * v_color * _Color;
}
