/*
 * Describes the vector, quaternion, colour, box and matrix types and the scalar functions to
 * scripts. The templates from Struct up to SpatialVector form a ladder: each calls the one below,
 * adds members to the builder it gets back and returns it. A type enters at the rung whose members
 * it can supply and then chains what is its own. Operators are static members under the names in
 * Operator, and several overloads may share one name. RegisterMathsTypes runs the four Describe
 * functions on one registry.
 */
#include "platform/base/maths.h"
#include "platform/reflect/base_types.h"
#include "platform/reflect/describe.h"

namespace Engine {
namespace {

// The lowest rung: a constructor without arguments, equality and a text form. T must therefore be
// default constructible and have == and ToString.
template <class T>
ClassBuilder<T> Struct(TypeRegistry& types, std::string_view name) {
  // The word template is needed after each dot because the builder's type depends on T; without it
  // the < would be read as less-than.
  return types.Class<T>(name)
      .template Constructor<>()
      .template Static<[](const T& a, const T& b) { return a == b; }>(Operator::kEqual)
      .template Method<[](const T& self) { return self.ToString(); }>("ToString");
}

// Adds sums, differences and scaling. Scalar is the type of the factor: float for colours and
// float vectors, int32_t for the integer vectors.
template <class T, class Scalar>
ClassBuilder<T> Linear(TypeRegistry& types, std::string_view name) {
  // Scaling is described in both orders, so v * 2 and 2 * v each find an overload. The second
  // swaps its operands, so T needs only a product with the scalar on the right.
  return Struct<T>(types, name)
      .template Static<[](T a, T b) { return a + b; }>(Operator::kAdd)
      .template Static<[](T a, T b) { return a - b; }>(Operator::kSubtract)
      .template Static<[](T a, Scalar b) { return a * b; }>(Operator::kMultiply)
      .template Static<[](Scalar a, T b) { return b * a; }>(Operator::kMultiply);
}

// Needs x and y in V; further components are added by the caller. Division is left to FloatVector,
// so the integer vectors, which enter here, have none in scripts.
template <class V, class Scalar>
ClassBuilder<V> Vector(TypeRegistry& types, std::string_view name) {
  return Linear<V, Scalar>(types, name)
      .template Field<&V::x>("x")
      .template Field<&V::y>("y")
      .template StaticProperty<&V::Zero>("Zero")
      .template StaticProperty<&V::One>("One")
      .template Static<[](V v) { return -v; }>(Operator::kNegate);
}

template <class V>
ClassBuilder<V> FloatVector(TypeRegistry& types, std::string_view name) {
  // Magnitude, SqrMagnitude and Normalized are described as properties without a setter: scripts
  // read them like fields but cannot assign them.
  return Vector<V, float>(types, name)
      .template Property<&V::Magnitude>("Magnitude")
      .template Property<&V::SqrMagnitude>("SqrMagnitude")
      .template Property<&V::Normalized>("Normalized")
      .template Static<[](V a, float b) { return a / b; }>(Operator::kDivide)
      .template Static<&V::Dot>("Dot")
      .template Static<&V::Distance>("Distance")
      .template Static<&V::Scale>("Scale")
      .template Static<&V::Min>("Min")
      .template Static<&V::Max>("Max")
      .template Static<&V::Lerp>("Lerp")
      .template Static<&V::LerpUnclamped>("LerpUnclamped");
}

// Used for Vector2 and Vector3. Vector4 stops at FloatVector and so has no named directions,
// angles or cross product in scripts.
template <class V>
ClassBuilder<V> SpatialVector(TypeRegistry& types, std::string_view name) {
  return FloatVector<V>(types, name)
      .template StaticProperty<&V::Right>("Right")
      .template StaticProperty<&V::Left>("Left")
      .template StaticProperty<&V::Up>("Up")
      .template StaticProperty<&V::Down>("Down")
      .template Static<&V::Angle>("Angle")
      .template Static<&V::SignedAngle>("SignedAngle")
      .template Static<&V::Cross>("Cross")
      .template Static<&V::MoveTowards>("MoveTowards")
      .template Static<&V::ClampMagnitude>("ClampMagnitude");
}

Color ParseColor(std::string_view text) {
  // A failed parse comes back as an empty optional and becomes an error that quotes the text.
  // Color and Color32 both parse through here, so they accept the same texts.
  if (const auto color = Color::TryParseHtml(text)) return *color;
  throw FormatError("'" + std::string(text) + "' is no colour; write \"#RRGGBB\" or \"#RRGGBBAA\"");
}

void DescribeVectors(TypeRegistry& types) {
  // The constructor without arguments from Struct remains beside this one, so a script gives
  // either no numbers or both.
  SpatialVector<Vector2>(types, "Engine.Vector2").Constructor<float, float>();
  // Defaults belongs to the member described just before it and fills the last parameters: Vector3
  // of 1 and 2 is (1, 2, 0). Moving it away from its constructor would attach it to something
  // else.
  SpatialVector<Vector3>(types, "Engine.Vector3")
      .Constructor<float, float, float>()
      .Defaults(0.0f)
      .Field<&Vector3::z>("z")
      .StaticProperty<&Vector3::Forward>("Forward")
      .StaticProperty<&Vector3::Back>("Back")
      .Property<&Vector3::XY>("XY");
  // This constructor has no defaults, so a script gives all four numbers or none.
  FloatVector<Vector4>(types, "Engine.Vector4")
      .Constructor<float, float, float, float>()
      .Field<&Vector4::z>("z")
      .Field<&Vector4::w>("w");
  // Entering at Vector with int32_t keeps the factor whole when scaling, and leaves out lengths
  // and interpolation.
  Vector<Vector2Int, int32_t>(types, "Engine.Vector2Int").Constructor<int32_t, int32_t>();
  Vector<Vector3Int, int32_t>(types, "Engine.Vector3Int")
      .Constructor<int32_t, int32_t, int32_t>()
      .Defaults(0)
      .Field<&Vector3Int::z>("z");

  // Enters at Struct, so rotations can be compared but not added or scaled. Multiplication has two
  // overloads, told apart by whether the right operand is a Quaternion or a Vector3. Euler
  // likewise takes one Vector3 or three floats; the lambdas pick the C++ overload, because the
  // bare address of an overloaded function would be ambiguous. LookRotation may be called without
  // its last argument, which is then Vector3::Up().
  Struct<Quaternion>(types, "Engine.Quaternion")
      .Constructor<float, float, float, float>()
      .Field<&Quaternion::x>("x")
      .Field<&Quaternion::y>("y")
      .Field<&Quaternion::z>("z")
      .Field<&Quaternion::w>("w")
      .Property<&Quaternion::EulerAngles>("EulerAngles")
      .Property<&Quaternion::Normalized>("Normalized")
      .StaticProperty<&Quaternion::Identity>("Identity")
      .Method<&Quaternion::Inverse>("Inverse")
      .Static<[](Vector3 degrees) { return Quaternion::Euler(degrees); }>("Euler")
      .Static<[](float x, float y, float z) { return Quaternion::Euler(x, y, z); }>("Euler")
      .Static<&Quaternion::AngleAxis>("AngleAxis")
      .Static<&Quaternion::LookRotation>("LookRotation")
      .Defaults(Vector3::Up())
      .Static<&Quaternion::FromToRotation>("FromToRotation")
      .Static<&Quaternion::Slerp>("Slerp")
      .Static<&Quaternion::Lerp>("Lerp")
      .Static<&Quaternion::Angle>("Angle")
      .Static<[](Quaternion a, Quaternion b) { return a * b; }>(Operator::kMultiply)
      .Static<[](Quaternion a, Vector3 b) { return a * b; }>(Operator::kMultiply);
}

void DescribeColors(TypeRegistry& types) {
  // Enters at Linear, as a colour has no x and y. The last component defaults to 1, so a Color of
  // 1, 0, 0 has a = 1. The product of two colours, added at the end, joins the two scaling
  // overloads under the same operator.
  Linear<Color, float>(types, "Engine.Color")
      .Constructor<float, float, float, float>()
      .Defaults(1.0f)
      .Field<&Color::r>("r")
      .Field<&Color::g>("g")
      .Field<&Color::b>("b")
      .Field<&Color::a>("a")
      .StaticProperty<&Color::Clear>("Clear")
      .StaticProperty<&Color::White>("White")
      .StaticProperty<&Color::Black>("Black")
      .StaticProperty<&Color::Gray>("Gray")
      .StaticProperty<&Color::Red>("Red")
      .StaticProperty<&Color::Green>("Green")
      .StaticProperty<&Color::Blue>("Blue")
      .StaticProperty<&Color::Yellow>("Yellow")
      .StaticProperty<&Color::Cyan>("Cyan")
      .StaticProperty<&Color::Magenta>("Magenta")
      .Method<&Color::WithAlpha>("WithAlpha")
      .Method<&Color::ToHex>("ToHex")
      .Static<&ParseColor>("Parse")
      .Static<&Color::FromHsv>("FromHsv")
      .Static<&Color::Lerp>("Lerp")
      .Static<[](Color a, Color b) { return a * b; }>(Operator::kMultiply);

  // Components are bytes from 0 to 255, so the default of 255 is the largest value of a. There is
  // no arithmetic at this rung; a script that wants to calculate goes through ToColor and back
  // through From, and Parse also makes a Color first.
  Struct<Color32>(types, "Engine.Color32")
      .Constructor<uint8_t, uint8_t, uint8_t, uint8_t>()
      .Defaults(255)
      .Field<&Color32::r>("r")
      .Field<&Color32::g>("g")
      .Field<&Color32::b>("b")
      .Field<&Color32::a>("a")
      .Method<&Color32::ToColor>("ToColor")
      .Static<&Color32::From>("From")
      .Static<[](std::string_view text) { return Color32::From(ParseColor(text)); }>("Parse");
}

// The index is a template argument because Property binds a plain function for each column and has
// no run-time index to pass. The column is returned by value, so a script that changes a component
// of it must assign the whole column back to alter the matrix.
template <size_t kIndex>
Vector4 GetColumn(const Matrix4& matrix) {
  return matrix.columns[kIndex];
}

// Takes the matrix by non-const reference, so that the assignment reaches the object itself and
// not a copy.
template <size_t kIndex>
void SetColumn(Matrix4& matrix, Vector4 column) {
  matrix.columns[kIndex] = column;
}

void DescribeBoxes(TypeRegistry& types) {
  // Only x, y, width and height can be assigned; the edges, corners, size and center are
  // properties without a setter.
  Struct<Rect>(types, "Engine.Rect")
      .Constructor<float, float, float, float>()
      .Field<&Rect::x>("x")
      .Field<&Rect::y>("y")
      .Field<&Rect::width>("width")
      .Field<&Rect::height>("height")
      .Property<&Rect::XMin>("XMin")
      .Property<&Rect::YMin>("YMin")
      .Property<&Rect::XMax>("XMax")
      .Property<&Rect::YMax>("YMax")
      .Property<&Rect::Min>("Min")
      .Property<&Rect::Max>("Max")
      .Property<&Rect::Size>("Size")
      .Property<&Rect::Center>("Center")
      .Method<&Rect::Contains>("Contains")
      .Method<&Rect::Overlaps>("Overlaps");

  // Factory lets a static function stand in for a constructor: the arguments are those of
  // FromSize, not the stored center and extents.
  Struct<Bounds>(types, "Engine.Bounds")
      .Factory<&Bounds::FromSize>()
      .Field<&Bounds::center>("center")
      .Field<&Bounds::extents>("extents")
      .Property<&Bounds::Min>("Min")
      .Property<&Bounds::Max>("Max")
      .Property<&Bounds::Size>("Size")
      .Method<&Bounds::Contains>("Contains")
      .Method<&Bounds::Intersects>("Intersects");

  // Skips Struct, so neither equality nor ToString is described for matrices.
  types.Class<Matrix4>("Engine.Matrix4")
      .Constructor<>()
      .Property<&GetColumn<0>, &SetColumn<0>>("Column0")
      .Property<&GetColumn<1>, &SetColumn<1>>("Column1")
      .Property<&GetColumn<2>, &SetColumn<2>>("Column2")
      .Property<&GetColumn<3>, &SetColumn<3>>("Column3")
      .Static<&Matrix4::Trs>("Trs")
      .Method<&Matrix4::Inverse>("Inverse")
      .Method<&Matrix4::MultiplyPoint>("MultiplyPoint")
      .Method<&Matrix4::MultiplyVector>("MultiplyVector")
      .Static<[](const Matrix4& a, const Matrix4& b) { return a * b; }>(Operator::kMultiply);
}

void DescribeScalars(TypeRegistry& types) {
  // Clamp is described for int64_t and for float under one name, so whole numbers can stay whole:
  // 7 held between 0 and 5 gives the integer 5, while 0.5 needs the float overload. The template
  // arguments are spelled out because a template has no address until they are fixed.
  types.StaticClass("Engine.Mathf")
      .Field<&Mathf::kPi>("PI")
      .Field<&Mathf::kDeg2Rad>("Deg2Rad")
      .Field<&Mathf::kRad2Deg>("Rad2Deg")
      .Field<&Mathf::kInfinity>("Infinity")
      .Field<&Mathf::kEpsilon>("Epsilon")
      .Static<&Mathf::Abs>("Abs")
      .Static<&Mathf::Sqrt>("Sqrt")
      .Static<&Mathf::Min>("Min")
      .Static<&Mathf::Max>("Max")
      .Static<&Mathf::Sign>("Sign")
      .Static<&Mathf::Clamp<int64_t>>("Clamp")
      .Static<&Mathf::Clamp<float>>("Clamp")
      .Static<&Mathf::Clamp01>("Clamp01")
      .Static<&Mathf::Lerp>("Lerp")
      .Static<&Mathf::LerpUnclamped>("LerpUnclamped")
      .Static<&Mathf::InverseLerp>("InverseLerp")
      .Static<&Mathf::LerpAngle>("LerpAngle")
      .Static<&Mathf::DeltaAngle>("DeltaAngle")
      .Static<&Mathf::MoveTowards>("MoveTowards")
      .Static<&Mathf::SmoothStep>("SmoothStep")
      .Static<&Mathf::Approximately>("Approximately")
      .Static<&Mathf::Round>("Round")
      .Static<&Mathf::RoundToInt>("RoundToInt")
      .Static<&Mathf::FloorToInt>("FloorToInt")
      .Static<&Mathf::CeilToInt>("CeilToInt")
      .Static<&Mathf::Repeat>("Repeat")
      .Static<&Mathf::PingPong>("PingPong");
}

}  // namespace

void RegisterMathsTypes(TypeRegistry& types) {
  DescribeVectors(types);
  DescribeColors(types);
  DescribeBoxes(types);
  DescribeScalars(types);
}

}  // namespace Engine
