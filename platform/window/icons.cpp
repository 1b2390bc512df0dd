#include "window/icons.h"

#include <QIconEngine>
#include <QPainter>
#include <sstream>

#include "system/drawings.h"

namespace qor {
static constexpr int Field = 22;

static void DrawShape(QPainter& painter, const std::string& shape, const QColor& color, const QPolygonF& points) {
  bool line = shape == "line" || shape == "ring";
  painter.setPen(line ? QPen(color, 1.6, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin) : QPen(Qt::NoPen));
  painter.setBrush(line ? QBrush(Qt::NoBrush) : QBrush(color));
  if (shape == "fill") {
    painter.drawPolygon(points);
  } else if (shape == "line") {
    painter.drawPolyline(points);
  } else if (points.size() == 2) {  // the radius was read as the start of a second point
    painter.drawEllipse(points[0], points[1].x(), points[1].x());
  }
}

static void Draw(QPainter& painter, const std::string& drawing) {
  std::istringstream words(drawing);
  for (std::string shape, color; words >> shape >> color; words.clear()) {
    std::vector<double> numbers;
    for (double number; words >> std::ws && (std::isdigit(words.peek()) || words.peek() == '.') && words >> number;)
      numbers.push_back(number);
    if (numbers.size() % 2) numbers.push_back(0);
    QPolygonF points;
    for (size_t i = 0; i < numbers.size(); i += 2) points << QPointF(numbers[i], numbers[i + 1]);
    DrawShape(painter, shape, QColor(QString::fromStdString(color)), points);
  }
}

namespace {
// Draws anew for each size, so that icons are sharp on every screen.
struct DrawnIcon : QIconEngine {
  explicit DrawnIcon(const std::string& drawing) : drawing(drawing) {}

  QIconEngine* clone() const override { return new DrawnIcon(*this); }

  void paint(QPainter* painter, const QRect& place, QIcon::Mode mode, QIcon::State) override {
    painter->save();
    painter->setRenderHint(QPainter::Antialiasing);
    painter->translate(place.topLeft());
    painter->scale(place.width() / double(Field), place.height() / double(Field));
    if (mode == QIcon::Disabled) painter->setOpacity(0.3);
    Draw(*painter, drawing);
    painter->restore();
  }

  QPixmap pixmap(const QSize& size, QIcon::Mode mode, QIcon::State state) override {
    QPixmap picture(size);
    picture.fill(Qt::transparent);
    QPainter painter(&picture);
    paint(&painter, QRect({}, size), mode, state);
    return picture;
  }

  std::string drawing;
};
}  // namespace

QIcon FindIcon(const QORUnicodeString& name) {
  std::string text = name.ToUtf8();
  const std::string* drawing = FindDrawing(text);
  return drawing ? QIcon(new DrawnIcon(*drawing)) : QIcon();
}

QIcon FindIconOrDefault(const QORUnicodeString& name, const char* otherwise) {
  if (name.IsEmpty()) return {};
  QIcon own = FindIcon(name);
  return own.isNull() ? FindIcon(otherwise) : own;
}
}  // namespace qor
