#pragma once
// The look of a node: plain values that a window draws.
#include "system/component.h"
#include "system/lists.h"
#include "system/text.h"

class QORDlgContextualMenu;
class QORINavigContainer;
class QORPixelImage;

class QORIGraphNode : public QORBaseUnknown {
  QOR_INTERFACE(QORIGraphNode, QORBaseUnknown, "26df9e2e-9c65-5b36-9a33-babeda4f2d53", "Tree")
  // The icon, by its name or as an image of 22 × 22 pixels (copied): the last one given counts.
  virtual void SetPixmap(const QORUnicodeString& name) = 0;
  virtual QORUnicodeString GetPixmap() = 0;
  virtual void SetImage(const QORPixelImage& image) = 0;
  virtual const QORPixelImage* GetImage() = 0;  // borrowed, null without
  // Small icons over it, each name once.
  virtual void AddMask(const QORUnicodeString& name, int x = 0, int y = 0) = 0;
  virtual void RemoveMasks() = 0;
  virtual QORListValQORUnicodeString GetMasks() = 0;

  virtual void SetCurrent(int current) = 0;  // the object where work goes on
  virtual int GetCurrent() = 0;
  virtual void SetEmphasis(int on) = 0;  // drawn with a ground of the colour
  virtual int GetEmphasis() = 0;
  virtual void SetColor(int index) = 0;
  virtual int GetColor() = 0;
  virtual void ResetDecoration() = 0;  // neither masks nor emphasis

  virtual void SetIdentificators(const QORListValQORUnicodeString& lines) = 0;  // until the next reading
  virtual QORListValQORUnicodeString GetIdentificators() = 0;
  virtual QORDlgContextualMenu* GetContextualMenu() = 0;  // borrowed; null without a window
  virtual QORINavigContainer* GetGraphContainer() = 0;    // null once the node has left the tree
  virtual int IsLocked() = 0;                             // no tree of this program locks nodes: 0
};
QOR_HANDLE(QORIGraphNode)
