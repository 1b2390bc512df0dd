// Commands that draw figures over a view by one drag, and the one that wipes them all away.
#include "TagCore/NoUndo.h"
#include "TagCore/interfaces/QORIPersistent2DMarker.h"
#include "TagCore/model/catalog.h"
#include "TagCore/plane/MarkerCanvas.h"
#include "TagCore/plane/figures.h"
#include "commands/dialogs/QORStateCommand.h"
#include "commands/headers/QORCommandHeader.h"
#include "commands/workshops/factory.h"

namespace {
constexpr unsigned long long Behavior = 64;

class MarkerDrawing : public QORStateCommand {
 public:
  explicit MarkerDrawing(QOR2DMarkerType type) : QORStateCommand("", Behavior, QORCommandShared), type(type) {
    QORMarkerInitCatalog();
    if (QORIPersistent2DMarker_var storage = markers::GetEditedDocument()) storage->GetMarkerContainer();
  }

  void BuildGraph() override {
    canvas = MarkerCanvas::Make(this);
    if (!canvas) return RequestDelayedDestruction();
    QORManipulator* mouse = canvas->GetIndicator();
    AddAnalyseNotificationCB(mouse, QORManipulator::GetQORBeginManipulate(), &MarkerDrawing::Begin);
    AddAnalyseNotificationCB(mouse, QORManipulator::GetQORManipulate(), &MarkerDrawing::Move);
    AddAnalyseNotificationCB(mouse, QORManipulator::GetQOREndManipulate(), &MarkerDrawing::End);

    auto* agent = new QORDialogAgent("MarkerAgent", 0);
    agent->AcceptOnNotify(this, &done);
    QORDialogState* draw = GetInitialState("State0");
    draw->AddDialogAgent(agent);
    AddTransition(draw, nullptr, IsOutputSetCondition(agent));
  }

  int Cancel(QORCommand* from, QORNotification* notification) override {
    canvas = nullptr;
    return QORStateCommand::Cancel(from, notification);
  }

  const char* GetResourceFilename(int level) override {  // all ask for the same drag
    return level ? QORStateCommand::GetResourceFilename(level - 1) : "QORMarkerDrawing";
  }

 protected:
  virtual void Follow(const QORMathPoint2Df& place) {  // figures of two points: the second follows the mouse
    points.resize(1);
    points.push_back(place);
  }

  std::vector<QORMathPoint2Df> points;

 private:
  void Begin(QORCommand* mouse, QORNotification* notification, void*) {
    points = {MarkerCanvas::PlaceOf(mouse, notification)};
  }

  void Move(QORCommand* mouse, QORNotification* notification, void*) {
    Follow(MarkerCanvas::PlaceOf(mouse, notification));
    canvas->Show(markers::MakeFigure(type, points));
  }

  // A click alone draws nothing. Who gives a figure up draws another one.
  void End(QORCommand*, QORNotification*, void*) {
    canvas->Show(nullptr);
    if (canvas->GetIndicator()->IsGivenUp()) return;
    if (points.size() > 1) canvas->Add(type, points);
    SendNotification(this, &done);
  }

  const QOR2DMarkerType type;
  std::unique_ptr<MarkerCanvas> canvas;
  QORNotification done;  // the command tells itself that it is over
};
}  // namespace

#define DRAWS(CLASS, TYPE)                      \
  class CLASS : public MarkerDrawing {          \
    QOR_CLASS(CLASS, QORStateCommand)           \
    CLASS() : MarkerDrawing(TYPE) {}            \
  };                                            \
  QOR_REGISTER(CLASS, Implementation, "Marker") \
  QOR_COMMAND(CLASS)
DRAWS(QORMarkerCircleCmd, QOR2DMarkerCircle)
DRAWS(QORMarkerRectangleCmd, QOR2DMarkerRectangle)
DRAWS(QORMarkerArrowCmd, QOR2DMarkerArrow)

class QORMarkerLineCmd : public MarkerDrawing {
  QOR_CLASS(QORMarkerLineCmd, QORStateCommand)

  QORMarkerLineCmd() : MarkerDrawing(QOR2DMarkerLine) {}

 private:
  markers::NoUndo whileItLives;
};
QOR_REGISTER(QORMarkerLineCmd, Implementation, "Marker")
QOR_COMMAND(QORMarkerLineCmd)

class QORMarkerPenCmd : public MarkerDrawing {
  QOR_CLASS(QORMarkerPenCmd, QORStateCommand)

  QORMarkerPenCmd() : MarkerDrawing(QOR2DMarkerPen) {}

 protected:
  void Follow(const QORMathPoint2Df& place) override { points.push_back(place); }
};
QOR_REGISTER(QORMarkerPenCmd, Implementation, "Marker")
QOR_COMMAND(QORMarkerPenCmd)

class QORMarkerDeleteCmd : public QORStateCommand {
  QOR_CLASS(QORMarkerDeleteCmd, QORStateCommand)

  QORMarkerDeleteCmd() : QORStateCommand("", Behavior, QORCommandShared) {}

  void BuildGraph() override {
    if (QORMarkerController* controller = markers::FindControllerInFront()) controller->DeleteMarkers(nullptr);
    if (QORCommandHeader* header = QORCommandHeader::GetHeaderFromList("QORMarkerDelete")) header->StopCommand();
    RequestDelayedDestruction();
  }

  const char* GetResourceFilename(int level) override {
    return level ? QORStateCommand::GetResourceFilename(level - 1) : "QORMarkerDeleteCmd";
  }
};
QOR_REGISTER(QORMarkerDeleteCmd, Implementation, "Marker")
QOR_COMMAND(QORMarkerDeleteCmd)
