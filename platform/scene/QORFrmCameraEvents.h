#pragma once

// Published on the current layout, with the camera as data.

struct QORFrmCameraEvents {
  static constexpr char CAMERA_SELECTED[] = "QORFrmCameraEventsCAMERA_SELECTEDEvt";
  static constexpr char CAMERA_ACTIVATED[] = "QORFrmCameraEventsCAMERA_ACTIVATEDEvt";
  static constexpr char CAMERA_MODIFIED[] = "QORFrmCameraEventsCAMERA_MODIFIEDEvt";
  static constexpr char CAMERA_DELETED[] = "QORFrmCameraEventsCAMERA_DELETEDEvt";
  static constexpr char CAMERA_RENAMED[] = "QORFrmCameraEventsCAMERA_RENAMEDEvt";
  static constexpr char CAMERA_CREATED[] = "QORFrmCameraEventsCAMERA_CREATEDEvt";
};
