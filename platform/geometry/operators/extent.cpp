#include "geometry/extent.h"

#include <BRepBndLib.hxx>
#include <TopLoc_Location.hxx>

#include "geometry/kernel/kernel.h"

QORMathBox qor::ExtentOf(const QORGeometry_var& bodyOrCell, const QORMathTransformation& axes) {
  return kernel::Run([&] {
    Bnd_Box box;
    TopoDS_Shape seen = kernel::ShapeOf(bodyOrCell).Moved(TopLoc_Location(kernel::Kernel(axes.Inverse())));
    BRepBndLib::AddOptimal(seen, box, false, false);
    return kernel::Math(box);
  });
}
