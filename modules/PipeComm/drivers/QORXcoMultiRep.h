#pragma once

// Hooks for a window system and a second transport, to be overridden. As they stand they do nothing, and say so with
// the status 0 in their last argument.

class QORXcoMultiRep {
 public:
  static QORXcoMultiRep* MainXcoObject;  // the last one made anew, as long as it lives

  QORXcoMultiRep() { MainXcoObject = this; }

  QORXcoMultiRep(const QORXcoMultiRep&) {}

  QORXcoMultiRep& operator=(const QORXcoMultiRep&) { return *this; }

  virtual long AddInput(void*, int, void*, void (*)(), void*) { return -1; }

  virtual void RmvInput(long) {}

  virtual void* WidToApp(void*) { return nullptr; }

  virtual void Ttstmes(char*, int*, int* status) { *status = 0; }

  virtual void Ttreply(char*, int* status) { *status = 0; }

  virtual void Ttsend(char*, int*, int* status) { *status = 0; }

  virtual void Ttaput(char*, int*, int*, int*, char*, int*, int*, int* status) { *status = 0; }

  virtual void Ttfget(char*, int*, char*, int*, int*) {}

  virtual void Ttaget(char*, int*, int*, int*, char*, int*, int*, int*, int* status) { *status = 0; }

  virtual void Ttfput(char*, char*, int*, int* status) { *status = 0; }

  virtual void Ttfc(char*, int, char*) {}

  virtual void Ttclose(int* status) { *status = 0; }

  virtual void Ttinit(void*, int* status) { *status = 0; }

  virtual void Ttapte(char*, int* status) { *status = 0; }

  virtual void Ttexply(char*, int (*)(), int* status) { *status = 0; }

  virtual void Ttspte(char*, int* status) { *status = 0; }

  virtual void Ttexrcv(char*, int (*)(), int* status) { *status = 0; }

  virtual void Ttadmp() {}

  virtual void Ttclcmd(char*, int* status) { *status = 0; }

  virtual void Ttdeptt(char*, int* status) { *status = 0; }

  virtual void Ttdmpry() {}

  virtual void Ttdmptt() {}

  virtual void Ttemptt(char*, int*, int*, int* status) { *status = 0; }

  virtual void Ttexdmp() {}

  virtual void Ttgenv(int*) {}

  virtual void Ttlectt(char*, int*, int*, int* status) { *status = 0; }

  virtual void Ttpenv(int*) {}

  virtual void Tttrace() {}

  virtual ~QORXcoMultiRep();
};

// Ask the main object; without one they answer 0.
namespace qor::xco {
long AddInput(void* context, int descriptor, void* condition, void (*callback)(), void* data);
void RmvInput(long input);
void* WidToApp(void* widget);
}  // namespace qor::xco
