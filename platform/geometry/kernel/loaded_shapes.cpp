#include "geometry/kernel/loaded_shapes.h"

#include <BRep_TFace.hxx>
#include <BinTools.hxx>
#include <Precision.hxx>
#include <TopAbs.hxx>
#include <TopoDS_Iterator.hxx>
#include <algorithm>
#include <array>
#include <cmath>
#include <cstring>
#include <istream>
#include <limits>
#include <sstream>
#include <unordered_map>

#include "geometry/kernel/kernel.h"
#include "system/numbers.h"

namespace qor::kernel {
namespace {
// Whatever the kernel reads in eight bytes is a measure, and in four a count or a position in the file's own lists.
class CheckedBytes : public std::stringbuf {
 public:
  explicit CheckedBytes(std::string_view bytes)
      : std::stringbuf(std::string(bytes), std::ios::in), size(bytes.size()) {}

 protected:
  std::streamsize xsgetn(char* to, std::streamsize count) override {
    std::streamsize got = std::stringbuf::xsgetn(to, count);
    bool isWrong = (got == sizeof(double) && !IsMeasure(As<double>(to))) ||
                   (got == sizeof(int) && std::abs(std::int64_t(As<int>(to))) > std::int64_t(size));
    return isWrong ? 0 : got;
  }

 private:
  template <class Number>
  static Number As(const char* bytes) {
    Number number;
    std::memcpy(&number, bytes, sizeof number);
    return number;
  }

  // Unlimited curves have ends of two kinds.
  static bool IsMeasure(double number) {
    double far = std::abs(number);
    return far <= Farthest || far == Precision::Infinite() || far == std::numeric_limits<double>::max();
  }

  std::size_t size;
};

// The kernel looks orientations up in a table, also those that it does not have. It tells only what comes out, so each
// part must answer to every orientation of the whole as one of the four does.
class OrientedParts {
 public:
  explicit OrientedParts(const TopoDS_Shape& whole) {
    for (auto orientation : Orientations) parts[orientation].Initialize(whole.Oriented(orientation), true, false);
  }

  bool More() const { return parts[TopAbs_FORWARD].More(); }

  void Next() {
    for (auto& part : parts) part.Next();
  }

  const TopoDS_Shape& Value() const { return parts[TopAbs_FORWARD].Value(); }

  bool IsOriented() const {
    auto own = Value().Orientation();
    return own >= TopAbs_FORWARD && own <= TopAbs_EXTERNAL && std::ranges::all_of(Orientations, [&](auto whole) {
             return parts[whole].Value().Orientation() == TopAbs::Compose(whole, own);
           });
  }

 private:
  static constexpr std::array Orientations{TopAbs_FORWARD, TopAbs_REVERSED, TopAbs_INTERNAL, TopAbs_EXTERNAL};

  std::array<TopoDS_Iterator, Orientations.size()> parts;  // by the orientation of the whole
};

// Looks at each content once, however many shapes share it.
class Walk {
 public:
  bool Accepts(const TopoDS_Shape& shape) {
    auto* content = &*shape.TShape();
    auto [met, isNew] = done.try_emplace(content, false);
    if (!isNew) return met->second;  // else it would hold itself
    auto* face = dynamic_cast<const BRep_TFace*>(content);
    if (face && face->Surface().IsNull()) return false;
    for (OrientedParts part(shape); part.More(); part.Next())
      if (!part.IsOriented() || !CanHold(shape, part.Value()) || !Accepts(part.Value())) return false;
    return done[content] = true;
  }

 private:
  // Compounds hold everything, others what has fewer dimensions.
  static bool CanHold(const TopoDS_Shape& shape, const TopoDS_Shape& part) {
    return !part.IsNull() && (shape.ShapeType() == TopAbs_COMPOUND || part.ShapeType() > shape.ShapeType());
  }

  std::unordered_map<const TopoDS_TShape*, bool> done;
};
}  // namespace

TopoDS_Shape ReadShapes(std::string_view bytes) {
  CheckedBytes checked(bytes);
  qor::EnglishStream<std::istream> stream(&checked);
  TopoDS_Shape shapes;
  bool isWhole = false;
  Shielded([&] {
    BinTools::Read(shapes, stream);
    isWhole = !shapes.IsNull() && Walk().Accepts(shapes);
  });
  if (!isWhole) RaiseOperator("Damaged geometry");
  return shapes;
}
}  // namespace qor::kernel
