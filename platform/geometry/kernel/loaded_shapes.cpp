#include "geometry/kernel/loaded_shapes.h"

#include <BRep_TFace.hxx>
#include <BinTools.hxx>
#include <Precision.hxx>
#include <TopAbs.hxx>
#include <TopoDS_Iterator.hxx>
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

// Looks at each content once, however many shapes share it.
class Walk {
 public:
  bool Accepts(const TopoDS_Shape& shape) {
    auto* content = &*shape.TShape();
    auto [met, isNew] = done.emplace(content, false);
    if (!isNew) return met->second;  // else it would hold itself
    auto* face = dynamic_cast<const BRep_TFace*>(content);
    if (face && face->Surface().IsNull()) return false;
    if (!HasOrientedParts(shape)) return false;
    for (TopoDS_Iterator part(shape, false, false); part.More(); part.Next())
      if (!CanHold(shape, part.Value()) || !Accepts(part.Value())) return false;
    return done[content] = true;
  }

 private:
  // The kernel looks orientations up in a table, also those that it does not have. It tells only what comes out, so
  // each part must answer to every orientation of the whole as one of the four does.
  static bool HasOrientedParts(const TopoDS_Shape& shape) {
    for (auto whole : {TopAbs_FORWARD, TopAbs_REVERSED, TopAbs_INTERNAL, TopAbs_EXTERNAL}) {
      TopoDS_Iterator own(shape.Oriented(TopAbs_FORWARD), true, false), part(shape.Oriented(whole), true, false);
      for (; part.More(); part.Next(), own.Next()) {
        auto orientation = own.Value().Orientation();
        if (orientation < TopAbs_FORWARD || orientation > TopAbs_EXTERNAL) return false;
        if (part.Value().Orientation() != TopAbs::Compose(whole, orientation)) return false;
      }
    }
    return true;
  }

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
