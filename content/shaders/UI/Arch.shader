shader UI/Arch
blend alpha
float _Lights 14
fragment
// For a RoundExtrude: a glowing band along which lights run.
void main() {
  float glow = 1.0 - abs(v_uv0.y * 2.0 - 1.0);
  float light = pow(0.5 + 0.5 * sin((v_uv0.x * _Lights - u_time) * 6.2832), 3.0) * glow;
  o_color = vec4(mix(v_color.rgb, vec3(1.0), light), v_color.a * smoothstep(0.0, 0.4, glow)) * _Color;
}
