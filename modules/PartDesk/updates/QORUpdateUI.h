#pragma once
// What an update shows of itself: the tree of features that failed, and imports that could not be synchronised.
#include "PartDesk/updates/QORMuiErrorTree.h"

class QORError;

class QORUpdateUI : public qor::Object {
  QOR_CLASS(QORUpdateUI, QORBaseUnknown)

  enum ErrorMode { Messages = 1, PartReports = 2 };  // where failures of synchronisation are kept

  int SetSynchronise(const int* on) { return Set(synchronises, on); }

  int SetStop(const int* on) { return Set(stops, on); }  // at the first failure

  int SetErrorMode(const int* mode) { return Set(errorMode, mode); }

  void AddObject(const QORBaseUnknown_var& import) { objects.Append(import); }

  int AddError(QORError* error);

  int FlattenErrors(QORListValQORBaseUnknown_var& failed, QORListValQORUnicodeString& labels,
                    const QORMuiInterfaceFilter* filter) const {
    errors.DumpTree();
    return errors.FlattenWithLabels(failed, labels, filter);
  }

  HRESULT UpdateLinks();  // S_OK when all imports could be synchronised
  HRESULT Report();       // tells the user; S_OK when there was something to tell

 private:
  static int Set(int& option, const int* given) {
    option = *given;
    return 0;
  }

  void Keep(const QORBaseUnknown_var& import, const QORUnicodeString& message);

  QORMuiErrorTree errors;
  QORListValQORBaseUnknown_var objects, failedParts;
  QORListValQORUnicodeString messages;
  int synchronises = 0, stops = 0, errorMode = Messages;
};
