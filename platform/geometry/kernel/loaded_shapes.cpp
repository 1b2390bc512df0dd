#include "geometry/kernel/loaded_shapes.h"

#include <BRep_TFace.hxx>
#include <BinTools.hxx>
#include <Precision.hxx>
#include <TopoDS_Iterator.hxx>
#include <cmath>
#include <cstring>
#include <istream>
#include <limits>
#include <sstream>
#include <unordered_map>

#include "geometry/kernel/kernel.h"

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
    constexpr double Farthest = 1e7;  // far outside of a model, yet near enough to count turns
    double far = std::abs(number);
    return far <= Farthest || far == Precision::Infinite() || far == std::numeric_limits<double>::max();
  }

  std::size_t size;
};

// Looks at each content once, however many shapes share it.
class Walk {
 public:
  bool Accepts(const TopoDS_Shape& shape) {
    if (shape.Orientation() < TopAbs_FORWARD || shape.Orientation() > TopAbs_EXTERNAL) return false;
    auto* content = &*shape.TShape();
    auto [met, isNew] = done.emplace(content, false);
    if (!isNew) return met->second;  // else it would hold itself
    auto* face = dynamic_cast<const BRep_TFace*>(content);
    if (face && face->Surface().IsNull()) return false;
    for (TopoDS_Iterator part(shape, false, false); part.More(); part.Next())
      if (!CanHold(shape, part.Value()) || !Accepts(part.Value())) return false;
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
  std::istream stream(&checked);
  TopoDS_Shape shapes;
  Shielded([&] { BinTools::Read(shapes, stream); });
  if (shapes.IsNull() || !Walk().Accepts(shapes)) RaiseOperator("Damaged geometry");
  return shapes;
}
}  // namespace qor::kernel
