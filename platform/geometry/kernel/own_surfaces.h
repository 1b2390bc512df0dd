#pragma once
// Faces change to surfaces of their own. The kernel makes the far end of a prism from the near one: it has the same
// surface, moved to its place. Such a face answers another surface each time somebody asks.
#include <Geom_Surface.hxx>
#include <TopoDS_Face.hxx>
#include <functional>
#include <gp_Vec2d.hxx>

namespace qor::kernel {
bool HasOwnSurface(const TopoDS_Face&);

using WayOfBorder = std::function<gp_Vec2d(const TopoDS_Shape& border)>;  // within the surface
// The same face on another surface, which lies where its own does.
TopoDS_Face PutOn(const Handle(Geom_Surface) &, const TopoDS_Face&, const WayOfBorder& = {});
}  // namespace qor::kernel
