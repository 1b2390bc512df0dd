#pragma once

// Whether a command that defines a feature is running; displays take less care of attributes then.
class QORMMUIEditMode {
 public:
  enum Mode { Normal = 1, Defining };

  static QORMMUIEditMode* Get();     // made at the first call
  static void SetCurrent(int mode);  // nothing before the first Get

  int GetMode() const { return mode; }

  void SetMode(int value) { mode = value; }

 private:
  int mode = Normal;
};
