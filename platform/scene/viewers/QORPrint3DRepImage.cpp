#include "scene/viewers/QORPrint3DRepImage.h"

#include "scene/render/PixelRender.h"

QORPrint3DRepImage::QORPrint3DRepImage(QORRep* rep, int width, int height) : width(width), height(height) {
  viewpoint.AddRep(rep);
}

QORPixelImage* QORPrint3DRepImage::RenderFormat(int format, int) {
  auto* image =
      new QORPixelImage(width, height, format == QORPixelImage::RGB ? QORPixelImage::RGB : QORPixelImage::RGBA);
  std::fill_n(image->GetPixels(), std::size_t(width) * std::size_t(height) * std::size_t(image->GetBytesPerPixel()),
              static_cast<unsigned char>(255));
  qor::Raster raster(width, height);
  QORColormap colors;
  qor::PictureRender render(viewpoint, raster, *image, colors);
  render.Draw([&] { render.DrawRep(viewpoint.GetRoot()); });
  return image;
}
