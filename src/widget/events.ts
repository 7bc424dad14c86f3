import type { BoundCarChoice } from './script/dashcam';
import type { MqttMatchValue } from './script/dashcam/mqtt';
import type { DashcamDeviceRecord, DeviceCloudSetting } from './script/dashcam/requests';

/** Degrees. */
interface At { lon: number; lat: number }
/** A stream of the dashcam cloud. */
interface StreamName { app_name: string; stream_name: string }

declare module '@/engine/events' {
  interface Events {
    /** `key1` is the user's guid. */
    loginggo: { key1?: string };
    /** The login was ended from outside; `content` tells why. */
    loginOut: { content?: string };
    changeCity: { cityName: string };
    /** The car was given away or deleted. */
    CHANGE_CAR: { carGuid: string };
    /** How the payment app ended: "9000" is paid. */
    ALIPAY: { key1: string };
    WXPAY: { key1: string };

    /** The user's dashcams, as the cloud has told them. */
    eyedatalist: { data?: DashcamDeviceRecord[] };
    /** The phone is on this dashcam's hotspot. */
    changeSB: { imei: string };
    bindaddcar: BoundCarChoice;
    /** What a page waits for from the broker. */
    mqttmesstype: MqttMatchValue;
    /** Where a dashcam is; `type` is its uuid. */
    report_location: At & { type: string };
    live_start: StreamName & { status: 1; protocol: 'flv' };
    /** 1: the stream has ended, 2: the user has left it. */
    live_close: { type: 1 | 2 };
    /** A setting was changed, also on another phone. */
    sync_setting: { uuid: string; data?: Partial<DeviceCloudSetting> };
    /** This dashcam has a new message. */
    refrsh_list: { eye_device_id: string };
    /** Another dashcam is shown, or with the type `acc` one was parked. */
    'vtl-lastpark': Partial<At> & { id?: string; uuid?: string; type?: 'acc'; acc?: 'no_acc' };
    /** 1: the live view was left, 2: the app rests. */
    close_kd: { type: 1 | 2 };
    indexuuid: { uuid: string };
  }
}
