/** A dashcam that is bound to the user. */
export interface DashcamDeviceRecord {
  /** Its id in the dashcam cloud. */
  eye_device_id: string;
  /** Sent with commands over the hotspot. */
  bind_token: string;
  /** 1: the ETC model, which does more. */
  etc: number;
  device_info: {
    /** The same as `eye_device_id`. */
    id: string;
    imei: string;
    /** In its MQTT topics. */
    uuid: string;
    car_id: string;
    sim_number: string;
    /** `null` without a car. */
    car_info: { car_pro: string; car_num: string; car_guid: string } | null;
  };
}

/** An event from a dashcam: a knock on the parked car, or the car left its geofence. */
export interface DashcamEventRecord {
  request_id: string;
  eye_device_id: string;
  event_type: 'parking_collision' | 'out_of_range';
  /** In seconds. `event_time` is 0 when the dashcam had no clock. */
  create_time: number;
  event_time: number;
  /** 0: no position. */
  long: number;
  lat: number;
  /** The clip of the outside camera and that of the inside one. */
  resources_list: { is_upload: number; access_signed_url: string }[];
}

/** A dashcam's settings in the cloud. Switches are on only at 1; send 2 to turn one off. */
export interface DeviceCloudSetting {
  /** The hotspot starts with the dashcam. */
  wifi_status: number;
  wifi_password: string;
  voice_status: number;
  /** Tracks are recorded. */
  stroke_status: number;
  electric_fence_status: number;
  /** -200: there is no centre yet. */
  electric_fence_long: number;
  electric_fence_lat: number;
  /** In metres. */
  electric_fence_radius: number;
}

interface OfDevice {
  eye_device_id: string;
}

declare module '../server-types' {
  interface DashcamCloud {
    'common/init'(): {
      mqtt_config: { domain_name: string; tcp_port: number };
      device_config: { report_location_duration: number };
      limit_speed: number;
    };
    'user/mqttClient'(): { client_id: string; password: string };
    'user/device'(): DashcamDeviceRecord[];
    /** Asks the dashcam for its position, which arrives as an MQTT message. */
    'Device/location'(sent: OfDevice): object;
    /** A page of events, read (1) or unread (2), newest first. With `request_id`: only that event, or `null`. */
    'device/event'(
      sent: OfDevice & ({ offset: number | string; limit: number; have_read: 1 | 2 } | { request_id: string }),
    ): ({ total?: number; rows?: DashcamEventRecord[] } & Partial<DashcamEventRecord>) | null;
    'Device/setting'(sent: OfDevice): DeviceCloudSetting;
    'PATCH Device/setting'(sent: OfDevice & Partial<DeviceCloudSetting>): object;
  }
}
