#include "window/kinds/nodes.h"

#include <QColor>
#include <QStringList>

#include "scene/representations/QORColormap.h"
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

void ActOn(Mirror& mirror, const QORGraphNode* drawn, const std::function<void(QORNavigBox&, QORGraphNode&)>& action) {
  mirror.Act([&] {
    auto& box = static_cast<QORNavigBox&>(*mirror.shown);
    for (auto [node, level] : box.GetController()->GetRows())
      if (node == drawn) return action(box, *node);
  });
}

void OpenNodeMenu(Mirror& mirror, const QORGraphNode* drawn, const QPoint& at) {
  ActOn(mirror, drawn, [](QORNavigBox& box, QORGraphNode& node) { box.UserOpenMenu(node); });
  if (mirror.shown) ShowFrameMenu(at, static_cast<QORNavigBox&>(*mirror.shown).GetContextualMenu());
}
}  // namespace qor
