#pragma once
// Typed settings over one repository. A derived class holds the fields as members and enters them in Init; an option
// page binds widgets to them.
#include <algorithm>
#include <array>
#include <map>

#include "system/settings.h"

class QORSettingsRepo : public qor::Object {
  QOR_CLASS(QORSettingsRepo, QORBaseUnknown)

 public:
  // Between a field and the widget that shows it.
  class WriteBack {
   public:
    virtual ~WriteBack() = default;
    virtual void writeBack() = 0;     // from the widget into the field
    virtual void RefreshFrame() = 0;  // from the field into the widget
  };

  class Rep {
   public:
    virtual void RefreshFrame();
    virtual void writeBack();
    virtual int copy(const Rep& other) = 0;  // of the same class
    virtual int write(QORSettingRepository* repository) const = 0;
    virtual int read(QORSettingRepository* repository) = 0;  // 1 when the repository has it

    const QORUnicodeString& name() const { return key; }

    void setName(const QORUnicodeString& given) { key = given; }

    WriteBack* GetDaemon() const { return daemon; }

    void setDaemon(WriteBack* given) { daemon = given; }  // not owned

    void ResetDaemon() { daemon = nullptr; }

   protected:
    Rep() = default;
    Rep(const Rep&) = default;
    Rep& operator=(const Rep&) = default;
    ~Rep() = default;

   private:
    QORUnicodeString key;
    WriteBack* daemon = nullptr;
  };

  // Some numbers under one key.
  template <class T, int Count>
  class Numbers : public Rep {
   public:
    int copy(const Rep& other) override {
      values = static_cast<const Numbers&>(other).values;
      return 0;
    }

    int write(QORSettingRepository* repository) const override {
      return repository->WriteSetting(name().ConvertToChar(), values.data(), Count);
    }

    int read(QORSettingRepository* repository) override {
      auto stored = values;
      if (repository->ReadSetting(name().ConvertToChar(), stored.data(), Count) != Count) return 0;
      values = stored;
      return 1;
    }

    std::array<T, Count> values;

   protected:
    explicit Numbers(const std::array<T, Count>& values) : values(values) {}
  };

  class Int : public Numbers<int, 1> {
   public:
    explicit Int(int value = 0) : Numbers({value}) {}

    operator int&() { return values[0]; }

    operator int() const { return values[0]; }
  };

  class Boolean : public Numbers<int, 1> {
   public:
    explicit Boolean(int value = 0) : Numbers({value == 1}) {}

    operator int&() { return values[0]; }

    operator int() const { return values[0]; }
  };

  class Real : public Numbers<double, 1> {
   public:
    explicit Real(double value = 0) : Numbers({value}) {}

    operator double&() { return values[0]; }

    operator double() const { return values[0]; }
  };

  class Color : public Numbers<int, 3> {  // 0 to 255
   public:
    explicit Color(int red = 0, int green = 0, int blue = 0) : Numbers({red, green, blue}) {}
  };

  explicit QORSettingsRepo(const char* repositoryName);

  virtual void Init() {}

  QORSettingRepository* GetRepository() const { return repository; }

  // The field gets the stored value, else the initial one.
  void InitField(const QORUnicodeString& key, Rep& field, const Rep& initial);
  Rep* Look(const QORUnicodeString& key) const;  // null when there is no such field

  void Commit();    // what the widgets show, into the repository; it is not saved
  void Rollback();  // to its last save
  void Save();
  void ResetDaemon();

 private:
  void Write();
  QORSettingRepository* repository;
  std::map<QORUnicodeString, Rep*> fields;  // members of the derived class
};
