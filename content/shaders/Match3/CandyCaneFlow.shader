shader Match3/CandyCaneFlow
blend alpha
float _Repeat 1
float _CrossRepeat 1
float _TextureCrossMin 0
float _TextureCrossMax 1
float _FlowOffset 0
float _UseTextureAlpha 1
float _ProceduralStripe 0
float _PathPadding 0
color _StripeColorA 1 0.86 0.96 1
color _StripeColorB 0.46 0.19 0.9 1
float _StripeWidth 0.44
float _StripeSoftness 0.08
float _StripeSlope 0.72
texture _CapMaskTex
float _UseCapMask 0
texture _CapRimTex
float _UseCapRim 0
float _ClipStart 0
float _ClipEnd 1
float _ClipSoftness 0.01
float _FadeAlpha 1
float _EdgeFeather 0
fragment
vec4 Stripes(float along, float across) {
  float from_middle = abs(fract(along + across * _StripeSlope) - 0.5) * 2.0;
  float stripe = 1.0 - smoothstep(_StripeWidth - _StripeSoftness, _StripeWidth + _StripeSoftness, from_middle);
  return mix(_StripeColorA, _StripeColorB, stripe);
}

// The caps lie outside 0 to 1, so an end that is not clipped at all must let them through.
float Unclipped(float u) {
  float start = _ClipStart > 0.0 ? smoothstep(_ClipStart - _ClipSoftness, _ClipStart, u) : 1.0;
  float end = _ClipEnd < 1.0 ? 1.0 - smoothstep(_ClipEnd, _ClipEnd + _ClipSoftness, u) : 1.0;
  return start * end;
}

void main() {
  bool in_cap = v_uv1.x > -0.5;
  float along = mix(_PathPadding, 1.0 - _PathPadding, v_uv0.x) * _Repeat - _FlowOffset;
  float across = v_uv0.y * _CrossRepeat;

  // A texture's width lies across the ribbon. It is clamped, so the repeating is done here.
  vec4 color = texture(_MainTex, vec2(mix(_TextureCrossMin, _TextureCrossMax, across), fract(along)));
  color.a = mix(1.0, color.a, _UseTextureAlpha);
  color *= mix(vec4(1.0), Stripes(along, across), _ProceduralStripe);

  vec4 rim = texture(_CapRimTex, v_uv1.xy);
  float mask = texture(_CapMaskTex, v_uv1.xy).a;
  if (in_cap) {
    color.rgb = mix(color.rgb, rim.rgb, rim.a * _UseCapRim);
    color.a *= mix(1.0, mask, _UseCapMask);
  }

  // 0 on the centreline and 1 on the edge, round the caps too: their mask runs from 0.5 to 0.05 at the tip.
  float outwards = length(vec2(v_uv0.y * 2.0 - 1.0, in_cap ? (0.5 - v_uv1.y) / 0.45 : 0.0));
  float feather = max(_EdgeFeather, fwidth(outwards));
  color.a *= clamp((1.0 - outwards) / max(feather, 0.0001), 0.0, 1.0) * Unclipped(v_uv0.x) * _FadeAlpha;
  o_color = color * _Color;
}
