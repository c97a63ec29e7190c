// What the generated accessors share.
//
// The accessor `X` of a table reads a buffer in place, and is valid while that buffer is unchanged. It comes from
// `X::GetRootAsX(bytes)`, which verifies the bytes as object_form.h describes, or from another accessor. Its static
// functions build a table by hand; the builder allows one open table or vector at a time, so children come first:
//
//   Formats::Builder builder;
//   builder.Finish(LoginReq::CreateLoginReq(builder, builder.CreateString(device_id)));
//   const Engine::Bytes payload = Formats::FinishedBytes(builder);
#pragma once

#include <span>
#include <vector>

#include "formats/runtime/object_form.h"
#include "formats/runtime/pack.h"
#include "formats/runtime/unpack.h"
#include "formats/runtime/verify.h"

namespace Formats {

class AccessorBase {
 public:
  explicit AccessorBase(TableView view) : view_(view) {}

 protected:
  template <class X>
  static std::optional<X> Wrap(std::optional<TableView> view) {
    return view ? std::optional<X>(X(*view)) : std::nullopt;
  }

  static std::optional<std::string> Copy(std::optional<std::string_view> bytes) {
    return std::optional<std::string>(bytes);
  }

  template <class T>
  static std::optional<std::vector<T>> CopyAs(std::optional<std::string_view> bytes) {
    if (!bytes) return std::nullopt;
    std::vector<T> elements(bytes->size() / sizeof(T));
    if (!elements.empty()) std::memcpy(elements.data(), bytes->data(), bytes->size());
    return elements;
  }

  TableView view_;
};

template <class X, class XT>
class Accessor : public AccessorBase {
 public:
  using AccessorBase::AccessorBase;

  std::shared_ptr<XT> UnPack() const {
    auto object = std::make_shared<XT>();
    UnPackTo(*object);
    return object;
  }
  void UnPackTo(XT& object) const { UnpackTable(XT::kLayout, view_, &object); }

  // A null object gives the null offset, which leaves out the field that would hold it.
  static Offset<X> Pack(Builder& builder, const XT* object) { return PackTable(builder, XT::kLayout, object).o; }

 protected:
  static X VerifiedRoot(std::string_view bytes) { return X(VerifyRoot(XT::kLayout, bytes)); }
};

}  // namespace Formats
