#pragma once
// A window on an editor. It has a viewer only when somebody gives it one; the usual window makes a tree and a viewer.
#include <vector>

#include "commands/dialogs/QORCommand.h"

class QORDialog;
class QORFrmEditor;
class QORNavigBox;
class QORViewer;

// An entry that a window adds to a menu of the frame while it is current.
struct QORFrmWindowCommand {
  QORFrmWindowCommand(const QORString& header, const QORUnicodeString& title, const QORString& menu,
                      const QORString& position = "", int flag = 0)
      : header(header), title(title), menu(menu), position(position), flag(flag) {}

  // The window does this when it becomes current, and when it no longer is.
  void AddToMenu() const;
  void RemoveFromMenu() const;

  QORString header;
  QORUnicodeString title;
  QORString menu, position;  // the entry behind which it stands; at the end without one
  int flag;                  // stored
};

class QORFrmWindow : public QORCommand {
  QOR_CLASS(QORFrmWindow, QORCommand)
  static constexpr bool CreatedByName = false;

  // Published on the current layout, with the window as data.
  static constexpr char WINDOW_ACTIVATED[] = "QORFrmWindowWINDOW_ACTIVATEDEvt";
  static constexpr char WINDOW_DEACTIVATED[] = "QORFrmWindowWINDOW_DEACTIVATEDEvt";
  static constexpr char WINDOW_CLOSED[] = "QORFrmWindowWINDOW_CLOSEDEvt";
  static constexpr char VIEWER_ACTIVATED[] = "QORFrmWindowVIEWER_ACTIVATEDEvt";

  QORFrmWindow(const QORString& name, QORFrmEditor* editor);
  ~QORFrmWindow() override;

  QORFrmEditor* GetEditor() const { return editor; }

  void SetBaseName(const QORUnicodeString& given) { baseName = given; }

  const QORUnicodeString& GetBaseName() const { return baseName; }

  // As the user knows it: base name or document, which of its windows this is, and a star when it has unsaved changes.
  QORUnicodeString GetTitle() const;

  QORDialog* GetViewerFrame();  // parent of what the window shows
  QORViewer* GetViewer();       // the current one
  void SetViewer(QORViewer*);
  void SetViewerSelectable(QORViewer*);
  void UnsetViewerSelectable(QORViewer*);
  QORNavigBox* GetNavigBox();

  virtual QORFrmWindow* DuplicateWindow();
  virtual void DeleteWindow();  // leaves the layout and is destroyed at the end of the turn

  virtual void AddCommand() {}  // the window becomes current

  virtual void RemoveCommand() {}

  virtual int ExecuteCommand(const QORString& header);

  virtual void CleanUp() {}

  virtual bool ShowsModel() const { return false; }  // in a tree and a viewer of its own, made when somebody asks

  // Entered at load by the libraries that make the parts of a window.
  struct Makers {
    QORDialog* (*frame)(QORFrmWindow*) = nullptr;
    QORViewer* (*viewer)(QORFrmWindow*) = nullptr;
    QORNavigBox* (*tree)(QORFrmWindow*) = nullptr;
  };

  static Makers& GetMakers();

 private:
  QORFrmEditor* editor;
  QORUnicodeString baseName;
  QORDialog* frame = nullptr;
  QORViewer* viewer = nullptr;
  std::vector<QORViewer*> selectable;
  QORNavigBox* tree = nullptr;
};

// The usual window: a tree beside a 3D viewer that shows an object.
class QORFrmGraphAnd3DWindow : public QORFrmWindow {
  QOR_CLASS(QORFrmGraphAnd3DWindow, QORFrmWindow)
  static constexpr bool CreatedByName = false;
  QORFrmGraphAnd3DWindow(const QORString& name, QORBaseUnknown* shown, QORFrmEditor* editor, int = 0, int = 0,
                         int = -1);

  QORBaseUnknown* GetShownObject() const { return shown; }

  QORFrmWindow* DuplicateWindow() override;

  bool ShowsModel() const override { return true; }

 private:
  QORBaseUnknown_var shown;
};
