#pragma once
// Takes pictures of the current viewer, or of a part of the screen that the user chooses. What he chose last can be
// taken again without asking him, as a recording does for each frame; all grabbers share it.
#include <memory>

#include "ReelCore/QORMMediaXGrabImage.h"
#include "commands/frame/QORApplication.h"
#include "scene/images/QORPixelImage.h"
#include "scene/viewers/QORViewer.h"

enum GrabMode { GrabViewer = 0, GrabWindow = 2, GrabActiveWindow = 3, GrabArea = 4, GrabFullScreen = 5 };

class QORMMediaXGrab {
 public:
  QORMMediaXGrab() : QORMMediaXGrab(QORApplication::MainApplication(), nullptr) {}

  QORMMediaXGrab(QORInteractiveApplication* application, QORViewer* viewer)
      : application(application), viewer(viewer) {}

  virtual ~QORMMediaXGrab() = default;
  QORMMediaXGrab(const QORMMediaXGrab&) = delete;

  GrabMode GetGrabMode() const { return mode; }

  void SetGrabMode(GrabMode given) { mode = given; }

  void SetCurrentViewer(QORViewer* given) {
    if (given) viewer = given;
  }

  // What takes a picture answers 1 when there is one. These ask the user where need be.
  int XGrab(GrabMode);
  int XGrabWindow();
  int XGrabActiveWindow();
  int XGrabAreaRectangle();
  int XGrabFullScreen();
  int XGrabCurrentViewer();

  // And these take again what was chosen last; the first in the mode that is set.
  int XGrabFromLastSelection();
  int XGrabWindowFromLastSelection();
  int XGrabActiveWindowFromLastSelection();
  int XGrabAreaRectangleFromLastSelection();
  int XGrabFullScreenFromLastSelection();

  // New images for the caller, or null: the last picture, and a fresh one.
  QORPixelImage* GetXGrabPixelImage();
  QORPixelImage* GetImageGrabFromLastSelection();

  int GetXGrabAreaSize(int& width, int& height);  // 1 when both are positive

  // Marks on the screen what is grabbed, or takes the mark away. 0 when nothing was chosen.
  int SetXGrabAreaVisible();
  int SetXGrabAreaHiden();

  // Both turn the pixels into red, green, blue (and opacity) without padding, and answer the picture's new data.
  static unsigned char* ConvertToRGBA(QORMMediaXGrabImage& picture);
  static unsigned char* ConvertToRGB(QORMMediaXGrabImage& picture);

 private:
  int GrabScreen(int (*grab)(GrabMode), GrabMode kind);

  qor::Weak<QORInteractiveApplication> application;
  GrabMode mode = GrabViewer;
  qor::Weak<QORViewer> viewer;
  std::unique_ptr<QORPixelImage> stored;  // the last picture of the viewer
};
