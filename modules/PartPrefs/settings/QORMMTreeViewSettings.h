#pragma once
// What the specification tree shows of a part; 1 for shown.
#include "system/settings.h"

class QORMMTreeViewSettings : public QORSettingRepository {
 public:
  static QORMMTreeViewSettings* GetTreeViewSettings();

  int GetVisuRef() const;  // reference elements other than the three planes
  int GetVisuTool() const;
  int GetVisuConstraint() const;
  int GetVisuParameter() const;
  int GetVisuRelation() const;
  int GetCollapseSketch() const;  // 1: without what is in them
  int GetVisuLocalTool() const;
  int GetVisuExternal() const;
  // Neither saves nor tells anybody.
  void SetVisuRef(int value);
  void SetVisuTool(int value);
  void SetVisuConstraint(int value);
  void SetVisuParameter(int value);
  void SetVisuRelation(int value);
  void SetCollapseSketch(int value);
  void SetVisuLocalTool(int value);
  void SetVisuExternal(int value);

  // The names of the events that an editor dispatches on the settings after it changed one of these.
  static const char* VisuRef();
  static const char* VisuTool();
  static const char* VisuConstraint();
  static const char* VisuParameter();
  static const char* VisuRelation();
  static const char* VisuLocalTool();
  static const char* VisuExternal();
  static const char* CollapseSketch();

 private:
  QORMMTreeViewSettings();
};
