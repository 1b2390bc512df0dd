#pragma once
// The log of what a person does, who reads "journal": calls on scripting objects, one a line, to be played again.
//   $1 = / ZALVOPart.get_Constraints()
//   $2 = $1 ZALVOConstraints.AddMonoEltCst(0, $3)
//   /"Sketch.1" ZALVOSketch.put_Name("Outline")
// $n is the result of an earlier line, / the top feature, /"A"/"B" a feature by the names below it, "document" their
// document. Those of another document than the first one are named from there: @"Other.QORPart"/"A", or with the folder
// of its file, @"Large/Other.QORPart"/"A", where several are called so. A line that ends in " !" failed when it was
// recorded. Who edits the text may indent lines, and write remarks after #.
#include <functional>
#include <map>
#include <string>

#include "scripting/QORBaseDispatch.h"
#include "scripting/QORICallTrac2.h"
#include "system/lists.h"

namespace qor {

class ExecutionLog {
 public:
  // With an empty log. Names begin from the document of that object, else from that of the first call. The other one is
  // shown in the window where that happens, when playing as well: what is seen in it goes before all else that is open.
  static void Start(const QORBaseUnknown_var& home = nullptr, const QORBaseUnknown_var& shown = nullptr);
  static void Stop();
  static bool IsRecording();
  static std::string Text();

  // What people did by hand and no call of the text tells: the names of what they made, changed or deleted.
  static QORListValQORUnicodeString GetMissing();

  // Whether somebody is about to change that object by hand while calls are recorded. Where scripts have a call for it,
  // it is made in place of the change, so that the log has it. It comes back here, and is not heard again.
  static bool Hears(const QORBaseUnknown_var& object);

  // Whoever changes the object while one lives writes that into the log himself.
  struct Silence {
    explicit Silence(const QORBaseUnknown_var& object);
    ~Silence();
    Silence(const Silence&) = delete;
  };

  // Plays a text on the features below the top one. Answers what went wrong, with the number of the line: something the
  // text names is missing, or a call succeeded or failed other than recorded. Empty: it all went as recorded.
  static std::string Replay(const std::string& text, const QORBaseUnknown_var& top,
                            const QORBaseUnknown_var& shown = nullptr);
};

// Plays single lines. Each may use what the earlier ones gave.
class LogPlayer {
 public:
  // What went wrong, else nothing.
  std::string Play(const std::string& line, const QORBaseUnknown_var& top, const QORBaseUnknown_var& shown = nullptr);

  const Variant& GetResult() const { return result; }  // of the last line

 private:
  std::map<long, QORBaseUnknown_var> results;
  Variant result;
};

// A value as lines have it, with the names that are given to objects.
std::string WriteValue(const VARIANT& value, const std::function<std::string(QORBaseUnknown*)>& nameOf);

struct Operation;
struct OperationTable;

// One call through Invoke. Its objects are named before it runs, since it may rename or delete them; calls that it
// makes itself are not logged.
class LoggedCall {
 public:
  LoggedCall(QORBaseDispatch* receiver, const OperationTable&, const Operation&, const VARIANT* inputs);
  LoggedCall(const LoggedCall&) = delete;
  ~LoggedCall();
  void End(HRESULT status, const Variant& result);

 private:
  long entry = 0;  // 0: not logged
};

}  // namespace qor
