#pragma once
// A widget: dialog, frame, button, list or editor, and the parent of others. It is plain state in memory: programs set
// it and notify nobody unless they say so; users act on it through the functions whose names begin with "User"; a
// window on a screen only repaints it.
#include <functional>
#include <optional>
#include <set>
#include <utility>
#include <vector>

#include "commands/dialogs/QORCommand.h"
#include "panels/notifications.h"

// A place in the grid of the parent. Justification on two opposite sides stretches the widget.
struct QORDlgCell {
  enum Justification {
    Left = 2,
    Right = 4,
    Top = 8,
    Bottom = 16,
    Across = Left | Right,
    Whole = Across | Top | Bottom
  };

  int row = 0, column = 0, rowSpan = 1, columnSpan = 1, justification = Left | Top;
  bool operator==(const QORDlgCell&) const = default;
};

class QORDialog : public QORCommand {
 public:
  using Widgets = std::vector<QORDialog*>;

  // The parent is also its father among the commands, until it gets another one.
  explicit QORDialog(QORDialog* parent, const QORString& name = "", unsigned long style = 0);
  QORDialog(const QORDialog&);  // a sister without widgets of its own

  QORDialog& operator=(const QORDialog&) { return *this; }

  ~QORDialog() override;  // deletes its widgets, whatever their fathers

  QORDialog* GetParent() const { return parent; }

  const Widgets& GetWidgets() const { return widgets; }  // in the order built

  unsigned long GetStyle() const { return style; }

  // "A/C" or "A/B#2/C" below this widget: levels may be left out, #2 is the second of that name as built. Null when
  // there is none.
  QORDialog* Find(const QORString& path) const;
  // The same among all widgets there are; one that is shown comes first, in the window in front.
  static QORDialog* FindAnywhere(const QORString& path);

  static Widgets GetAll() { return WithAllBelow(TopWidgets()); }

  // Of one that stands for something else from now on. It is found by its new name, and has the texts of that.
  void SetName(const QORString& given) {
    QORCommand::SetName(given);
    Touch();
  }

  // What was set counts; without it the resources, and for the title at last the name.
  void SetTitle(const QORUnicodeString& given) { Change(title, given); }

  QORUnicodeString GetTitle() const;
  bool HasTitle() const;                  // a text or an icon, not only its name
  std::string WhereTitleBelongs() const;  // for whoever forgot it

  void SetIconName(const QORUnicodeString& given) { Change(iconName, given); }

  QORUnicodeString GetIconName() const;

  void SetShortHelp(const QORUnicodeString& given) { Change(shortHelp, given); }

  QORUnicodeString GetShortHelp() const;

  // Texts of this widget and of all below it are looked for in the catalog under "prefix.name.key", those of this
  // widget also under "prefix.key". The widgets around come next; each brings the files that GetResourceFilename names,
  // where the same keys stand without prefix.
  void AddResourcePath(const QORString& catalog, const QORString& prefix);
  QORUnicodeString GetResourceValueFromKey(const QORString& key, const QORUnicodeString& defaultText = "",
                                           const QORUnicodeString* parameters = nullptr, int count = 0) const;

  QORUnicodeString GetResourceFromKey(const QORString& key, const QORUnicodeString& defaultText = "") const {
    return GetResourceValueFromKey(key, defaultText);
  }

  // Both also hold for the widgets below, but not for windows that open from there: IsShown and IsSensitive tell.
  enum { Sensitive = 8, Insensitive = 16, Shown = 2, Hidden = 4 };

  void SetSensitivity(int given) { Change(sensitivity, given); }

  virtual int GetSensitivity() const { return sensitivity; }

  void SetVisibility(int given) { Change(visibility, given); }

  int GetVisibility() const { return visibility; }

  virtual bool IsShown() const;
  bool IsSensitive() const;

  bool IsOwnDocumentShown() const;  // the one that the command around it works on; true when it works on none

  virtual bool IsWindow() const { return false; }

  virtual bool HasPlace() const { return !IsWindow(); }  // in the grid of its parent

  int BelongsToFather() const override { return !parent || IsWindow(); }

  // What a person reads in it: its text, "1" when checked, the selected lines.
  virtual QORUnicodeString GetShownValue() const { return GetTitle(); }

  // Among which UserChoose chooses.
  virtual std::vector<QORUnicodeString> GetChoices() const { return {}; }

  // What users do. Each is an input of its own, after which the widget may be gone. 1 when it was done; 0 when the
  // widget is hidden, insensitive or of another kind.
  int UserPress();                                // a click on a button or item, Enter, a double click, opening a menu
  int UserType(const QORUnicodeString& text);     // the whole entry, once it ended
  int UserCheck(int on);                          // leaves the widget in this state
  int UserChoose(const std::vector<int>& lines);  // lines or a tab page

  // ---- layout, for windows on a screen only

  void SetCell(const QORDlgCell& given) { cell = given; }  // at once when it is made: it stays there

  void SetRowResizable(int row, int on = 1);  // of the grid in this widget
  void SetColumnResizable(int column, int on = 1);

  const std::set<int>& GetResizableRows() const { return resizableRows; }

  const std::set<int>& GetResizableColumns() const { return resizableColumns; }

  // Attachments of widgets below this one. A horizontal tab is a line at one height, a vertical tab at one distance
  // from the left. What lies on the tab is a side of the widget; 3 and 4 mean the same.
  enum Side { NearSide = 1, FarSide = 3, FarSideToo = 4, MiddleSide = 5 };

  void SetHorizontalAttachment(int tab, int side, const Widgets& which) { Attach(true, tab, side, which); }

  void SetVerticalAttachment(int tab, int side, const Widgets& which) { Attach(false, tab, side, which); }

  void RemoveHorizontalAttachment(int tab, const Widgets& which) { Detach(true, tab, which); }

  void RemoveVerticalAttachment(int tab, const Widgets& which) { Detach(false, tab, which); }

  void AttachFourSides(QORDialog* widget);

  // All widgets that this one shows, and the grid cells that their cells and attachments come to.
  std::vector<std::pair<QORDialog*, QORDlgCell>> GetLayout() const;

  void SetRectPosition(int x, int y) { Change(position, std::pair(x, y)); }

  void SetRectDimensions(int width, int height) { Change(size, std::pair(width, height)); }

  std::pair<int, int> GetRectPosition() const { return position; }

  std::pair<int, int> GetRectDimensions() const { return size; }  // 0: as needed

  void SetDefaultOrientation(int given) { orientation = given; }

  int GetDefaultOrientation() const { return orientation; }

  void SetPowerInputLink(int) {}  // there is no such line

  // Grows with each change of any widget; a window repaints those whose number is newer than its last look.
  static long GetLastRevision() { return lastRevision; }

  long GetRevision() const { return revision; }

 protected:
  // 1 when the widget is of a kind that takes this.
  virtual int TakePress() { return 0; }

  virtual int TakeText(const QORUnicodeString&) { return 0; }

  virtual int TakeCheck(int) { return 0; }

  virtual int TakeLines(const std::vector<int>&) { return 0; }

  void ShowOwnDocument() const;  // brings the window to the front in which the command around it began

  template <class N>
  void Tell() {
    SendNotification(this, new N);
  }

  void Touch() { revision = ++lastRevision; }

  template <class T, class V>
  void Change(T& value, const V& given) {
    value = given;
    Touch();
  }

 private:
  struct ResourcePath {
    QORString catalog, prefix;
  };

  struct Attachment {
    bool horizontal;
    int tab, side;
    QORDialog* widget;
  };

  struct Message {
    std::string catalog, key;
  };

  static Widgets& TopWidgets();                 // without parent
  static Widgets WithAllBelow(const Widgets&);  // in the order built
  static Widgets FindAmong(const Widgets&, const std::string& path);

  int Act(const std::function<int()>& take);
  std::optional<Message> FindMessage(const std::string& key) const;
  QORUnicodeString GetText(const std::optional<QORUnicodeString>& own, const char* key) const;
  void Attach(bool horizontal, int tab, int side, const Widgets&);
  void Detach(bool horizontal, int tab, const Widgets&);
  std::optional<QORDlgCell> PlaceByTabs(const QORDialog* widget) const;

  static long lastRevision;
  long revision = 0;
  const long built = lastRevision + 1;  // tells who came first
  QORDialog* parent;
  Widgets widgets;
  unsigned long style;
  std::optional<QORUnicodeString> title, iconName, shortHelp;
  std::vector<ResourcePath> paths;
  int sensitivity = Sensitive, visibility = Shown;

  std::optional<QORDlgCell> cell;
  std::set<int> resizableRows, resizableColumns;
  std::vector<Attachment> attachments;  // of widgets below
  bool fourSides = false;
  std::pair<int, int> position{0, 0}, size{0, 0};
  int orientation = 0;
};
