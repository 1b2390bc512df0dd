#pragma once

// Whether the session is being recorded or played from a record.
class QORRecord {
 public:
  static QORRecord* GetMain();

  int IsCapture() const { return 0; }

  int IsReplay() const { return replay; }

  void SetReplay(int on) { replay = on; }  // a script asks for it

 private:
  int replay = 0;
};
