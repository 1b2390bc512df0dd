#pragma once
// Shows viewpoints, one over the other, with what is highlighted. It is there, and can be picked in and grabbed,
// without a screen too.
#include <array>
#include <functional>
#include <memory>
#include <optional>

#include "NumKit/QORMathPointf.h"
#include "NumKit/plane/QORMathPoint2Df.h"
#include "features/paths/QORPathElement.h"
#include "panels/QORDlgControl.h"
#include "scene/images/QORPixelImage.h"
#include "scene/representations/QORColormap.h"
#include "scene/viewers/QORSupport.h"

class PlaneSelection;
class QOR2DIndicator;
class QOR2DViewpoint;
class QOR3DViewpoint;
class QORCSO;
class QORManipulator;
class QORMathBox;
class QORRep;
class QORRepPath;
class QORViewpoint;

namespace qor {
enum class LetGo;
struct Picked;
struct Pointed;
}  // namespace qor

class QORViewer : public QORDlgControl {
  QOR_CLASS(QORViewer, QORCommand)
  static constexpr bool CreatedByName = false;
  // Published on the viewer after each drawing.
  static constexpr char VIEWER_UPDATE[] = "QORViewerVIEWER_UPDATEEvt";

  enum Placement { Background = 0, Foreground = 1 };

  QORViewer(QORDialog* parent, const QORString& name, unsigned long style = 0, int width = 640, int height = 480);
  ~QORViewer() override;
  static QORViewer* GetCurrentViewer();  // of the current window; null without one

  void GetGraphicSize(float* width, float* height) const;
  virtual void SetGraphicSize(float width, float height);

  QORSupport* GetSupport() { return &support; }

  QORColormap* GetQORColormap() { return &colors; }

  void SetBackground(int red, int green, int blue);

  QOR3DViewpoint* GetMain3DViewpoint() const;
  QOR2DViewpoint* GetMain2DViewpoint() const;
  void SetMain3DViewpoint(const QOR3DViewpoint& look);  // looks from there

  QORViewpoint* GetMainViewpoint() const { return main; }  // the one that the mouse turns and moves

  void SetMainViewpoint(QORViewpoint* one) { main = one; }

  void AddViewpoint(QORViewpoint* one, int placement = Foreground);  // not owned
  void RemoveViewpoint(QORViewpoint* one);

  QORViewpoint* FindViewpointOf(const QORRep& rep) const;  // that shows it; null when none does

  // Into the main viewpoint of space or of the plane.
  int AddRep(QORRep* rep);
  int RemoveRep(QORRep* rep);

  // What takes the mouse over empty space; answers the former one. Not owned.
  QOR2DIndicator* SetIndicator(QOR2DIndicator* indicator, int placement = Background);

  QOR2DIndicator* GetIndicator(int placement = Background) const { return indicators[placement]; }

  void SetPreselectionMode(int on) { preselecting = on; }

  void OfferHandles(QORCSO* selection);  // on objects of planes that are selected there

  void Reframe();                       // all that is shown, in all main viewpoints
  void Reframe(const QORMathBox& box);  // in space
  void ReframeOnOverlays();             // what is highlighted in space; all when nothing is

  void FollowContent();  // until somebody moves or chooses the view, what is drawn stays in the picture
  void KeepView();       // no longer: somebody chose it

  // Paints when something changed since the last time, and with force always.
  void Draw(int force = 1);
  static void DrawAll();  // all viewers, without force
  void Touch();           // the scene changed
  void TouchOverlays();   // only what lies over it: picks are as before

  bool IsOutdated() const { return outdated; }

  // Over the finished picture, without drawing the scene again; null ends it.
  void DrawFurtive(QORRepPath* path);

  const QORPixelImage& GetImage();  // of what is shown now
  void DrawInto(QORPixelImage& image);
  qor::Picked Pick(float x, float y);  // what people see there; pixels from the lower left corner

  // Of what lies in one place, people mean what they work in. Whoever knows in which member of the active object work
  // goes on, such as a body of a part, enters a function at load that leads there.
  using WorkFinder = QORPathElement (*)(const QORPathElement& active);
  static void SetWorkFinder(WorkFinder);

  // What a person does with the mouse, at such pixels. The modifier is that of qor::Pointed. From press to release all
  // is one action: a click, a drag of what takes the mouse, drag and drop of an object, or a trap drawn over nothing.
  void MovePointer(float x, float y, int modifier = 0);
  void LeavePointer();                       // the mouse is elsewhere
  QORMathPoint2Df GetMousePosition() const;  // where it was last
  void PressButton(float x, float y, int modifier = 0);
  void ReleaseButton(float x, float y, int modifier = 0);
  void DoubleClick(float x, float y, int modifier = 0);
  void OpenMenu(float x, float y, int modifier = 0);

  // The trap that is being drawn, as left, bottom, right and top; all 0 without one.
  std::array<float, 4> GetTrap() const;
  // What lies wholly inside, also behind something else.
  std::vector<QORPathElement_var> PickWithin(const std::array<float, 4>& trap);
  // While something is dragged here from elsewhere; keys and effects are those of QORCCPDropTarget.
  unsigned DragOver(float x, float y, unsigned keys, unsigned allowed);
  void DragLeave();
  unsigned Drop(float x, float y, unsigned keys, unsigned allowed);
  // And with the view: turns about its target, by radians; goes aside, by pixels; comes nearer to what lies under the
  // mouse.
  void TurnView(float right, float up);
  void ShiftView(float right, float up);
  void ZoomView(float factor);

 private:
  struct Mouse;
  struct Pictures;
  std::vector<QORViewpoint*> GetLayers() const;  // the foremost last
  qor::Picked Pick(float x, float y, int modifier);
  qor::Picked Pick(float x, float y, const std::function<bool(const qor::Picked&)>& suits);
  qor::Picked PickBelow(const qor::Picked& above);
  unsigned AskDropTarget(float x, float y, bool drops, unsigned allowed, unsigned keys);
  void FramePlane();
  void KeepContentInSight();
  void LeaveSolid();
  void DrawItems();  // for picks
  // Whoever takes the mouse may go with any input that is told of, as drawing makes handles anew: between two inputs
  // only weak pointers hold him.
  qor::Weak<QORManipulator> FindTaker(qor::Picked& picked);
  void TakeWhatIsSeen(qor::Picked& held);
  void ChangeOver(const qor::Weak<QORManipulator>& taker, const qor::Picked& picked);
  void Drag(const qor::Picked& picked);
  void LetGo(qor::LetGo how);
  template <class N>
  void TellAbout(const qor::Picked&, const qor::Weak<QORManipulator>& taker, void (*otherwise)(const qor::Pointed&));

  QORSupport support{*this};
  QORColormap colors;
  float width, height;
  unsigned char background[3] = {128, 128, 128};
  std::unique_ptr<Pictures> pictures;
  std::unique_ptr<Mouse> mouse;
  QORViewpoint* main;
  std::vector<QORViewpoint*> viewpoints[2];  // by placement
  QOR2DIndicator* indicators[2] = {};
  int preselecting = 1;
  bool outdated = true;

  // What becomes of the view when more is drawn: it stays; what comes first fills it; all stays in sight, and large.
  enum { Stays, AwaitsFirst, Follows } framing = Stays;

  std::optional<QORMathPointf> freeEye;     // its place at the last drawing, unless a solid was around it
  std::unique_ptr<PlaneSelection> handles;  // goes first, as it shows things in the viewpoints
};
