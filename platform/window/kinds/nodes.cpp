#include "window/kinds/nodes.h"

#include <QColor>
#include <QPainter>
#include <QStringList>

#include "scene/images/QORPixelImage.h"
#include "scene/representations/QORColormap.h"
#include "window/icons.h"
#include "window/menus.h"

namespace qor {
QString TextOf(QORGraphNode& node) {
  QStringList lines;
  for (const auto& line : node.GetIdentificators()) lines << ToScreen(line);
  return lines.join('\n');
}

QColor GroundOf(QORGraphNode& node) {
  static const QORColormap colors;
  if (!node.GetEmphasis()) return {};
  const auto& color = colors.GetColor(node.GetColor());
  return {color.red, color.green, color.blue};
}

static QPixmap PictureOf(const QORPixelImage& image) {
  QORPixelImage copy(image);
  copy.ChangeFormat(QORPixelImage::RGBA);
  QImage rows(copy.GetPixels(), copy.GetWidth(), copy.GetHeight(), QImage::Format_RGBA8888);
  return QPixmap::fromImage(rows.mirrored());  // from the bottom up
}

QIcon IconOf(QORGraphNode& node) {
  constexpr int size = 22;
  const QORPixelImage* image = node.GetImage();
  QIcon own = image ? QIcon(PictureOf(*image)) : FindIconOrDefault(node.GetPixmap());
  if (node.GetMasks().Size() == 0) return own;
  QPixmap all(size, size);
  all.fill(Qt::transparent);
  QPainter painter(&all);
  own.paint(&painter, 0, 0, size, size);
  for (const auto& mask : node.GetMasks()) {
    auto [x, y] = node.GetMaskPlace(mask);
    FindIconOrDefault(mask, "I_DefaultMask").paint(&painter, x, y, size, size);
  }
  painter.end();
  return all;
}

QString NameOfIcon(QORGraphNode& node) {
  if (node.GetImage()) return {};
  QString name = "icon " + ToScreen(node.GetPixmap());
  for (const auto& mask : node.GetMasks()) {
    auto [x, y] = node.GetMaskPlace(mask);
    name += QString(" %1@%2,%3").arg(ToScreen(mask)).arg(x).arg(y);
  }
  return name;
}

QORGraphNode* FindNode(QORNavigBox& box, const QORGraphNode* drawn) {
  for (auto [node, level] : box.GetController()->GetRows())
    if (node == drawn) return node;
  return nullptr;
}

void ActOn(Mirror& mirror, const QORGraphNode* drawn, const std::function<void(QORNavigBox&, QORGraphNode&)>& action) {
  mirror.Act([&] {
    auto& box = static_cast<QORNavigBox&>(*mirror.shown);
    if (QORGraphNode* node = FindNode(box, drawn)) action(box, *node);
  });
}

void OpenNodeMenu(Mirror& mirror, const QORGraphNode* drawn, const QPoint& at) {
  ActOn(mirror, drawn, [](QORNavigBox& box, QORGraphNode& node) { box.UserOpenMenu(node); });
  if (mirror.shown) ShowFrameMenu(at, static_cast<QORNavigBox&>(*mirror.shown).GetContextualMenu());
}
}  // namespace qor
