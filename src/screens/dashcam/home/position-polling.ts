import type { ShallowRef } from 'vue';
import { sendEvent } from '@/engine/events';
import { usePage } from '@/engine/page';
import { store } from '@/engine/store';
import { useRepeatWhileShown } from '@/widget/script/come-back';
import type { DashcamDeviceRecord } from '@/widget/script/dashcam/requests';
import { _getVtlApi } from '@/widget/script/url';

const DEFAULT_INTERVAL_MS = 6000;
const REPORT_TIMEOUT_MS = 3000;

const getIntervalMs = () => Number(store.get('location_duration')) * 1000 || DEFAULT_INTERVAL_MS;
/** Asks for the position. It arrives with the event `report_location`. */
const requestPosition = (eye_device_id: string) =>
  void _getVtlApi('Device/location', { eye_device_id }, { loader: false, isSilent: true });

/** Asks for a dashcam's position at the page's start, and repeatedly while the user sees the page. */
export function useRepeatedPosition(eye_device_id: string) {
  requestPosition(eye_device_id);
  useRepeatWhileShown()(getIntervalMs(), () => requestPosition(eye_device_id));
}

/** Keeps the dashcam's position on the home's map up to date. */
export function usePositionPolling(dashcam: ShallowRef<DashcamDeviceRecord | undefined>) {
  const page = usePage();
  const repeatWhileShown = useRepeatWhileShown();
  let stopPolling = () => {};
  function pollPosition() {
    stopPolling();
    const request = () => {
      if (dashcam.value) requestPosition(dashcam.value.eye_device_id);
    };
    request();
    stopPolling = repeatWhileShown(getIntervalMs(), request);
  }

  let reportCount = 0;
  page.listen('report_location', report => {
    if (report.type !== dashcam.value?.device_info.uuid) return;
    reportCount++;
    sendEvent('locationchange', report);
  });

  /**
   * Updates a parked car's position, which may have changed while the phone was asleep or offline. Moving cars report
   * by themselves.
   */
  async function updateParkedPosition() {
    if (!dashcam.value) return;
    const { eye_device_id, device_info } = dashcam.value;
    const oldReportCount = reportCount;
    pollPosition();
    await page.pause(REPORT_TIMEOUT_MS);
    if (reportCount !== oldReportCount) return;
    const reply = await _getVtlApi('Device/lastParking', { eye_device_id }, { loader: false, isSilent: true });
    if (dashcam.value?.eye_device_id !== eye_device_id) return;
    const lastParking = reply?.code === 200 ? reply.data : undefined;
    if (lastParking && Number(lastParking.long))
      sendEvent('vtl-lastpark', {
        type: 'acc',
        uuid: device_info.uuid,
        lon: Number(lastParking.long),
        lat: Number(lastParking.lat),
      });
  }
  for (const event of ['resume', 'online']) page.listen(event, updateParkedPosition);

  return { pollPosition, stopPolling: () => stopPolling() };
}
