#pragma once

// Names of the nodes that gather what belongs together; they are the keys of their titles too.

struct QORMMUIStringManager {
  static constexpr const char* Parameters = "Parameters";
  static constexpr const char* ReferenceElements = "ReferenceElements";
  static constexpr const char* Constraints = "Constraints";
};
