import { keepPageContext } from '@/engine/page-context';
import { phone } from '@/engine/phone';
import { store } from '@/engine/store';
import { hasPartner } from '../partners';
import { _showToast } from '../tk';
import { type RequestOptions, sendRequest } from '../url';
import type { DeviceActRequest, DeviceCommand, DeviceCommandReply, DeviceRefusal } from './device-commands';

export type * from './device-commands';

/** Whether no reply came. The dashcam may have carried out the command all the same. */
export const isReplyLost = ({ error_code }: { error_code?: number }) => error_code === undefined;

/** Returns the text that asks the user to join the dashcam's Wi-Fi, or one saying that browsers can't connect to it. */
export const askToConnect = (request: string) => (hasPartner('hotspot') ? request : '手机浏览器不能直接连接记录仪');
export const NOT_CONNECTED_TEXT = askToConnect('请连接设备wifi');

/** URL of a path on the dashcam's hotspot, through our host: "/file/image?id=3", or "/device/" for commands. */
export const toHotspotUrl = (path: string) => `/hotspot/${encodeURIComponent(phone.wifi || '-')}${path}`;

/** WebSocket URL of the dashcam's live picture. */
export const getLiveVideoUrl = (port: number) =>
  `/live?${new URLSearchParams({ wifi: phone.wifi, port: String(port) })}`;

/** Commands sent with a bind request's token, not the dashcam's. */
const BIND_COMMANDS: DeviceCommand[] = ['code', 'bind'];
const isForOtherDashcam = ({ act, token }: { act: DeviceCommand; token?: string }) =>
  Boolean(token) && !BIND_COMMANDS.includes(act) && store.get('imeitoken') !== token;

/** Fields that stay text; some dashcams mix up text and numbers. */
const TEXT_FIELDS = ['imei', 'imsi', 'version', 'error_msg'];
function fixTypes(reply: object) {
  for (const [name, value] of Object.entries(reply) as [string, unknown][]) {
    if (TEXT_FIELDS.includes(name)) Object.assign(reply, { [name]: String(value) });
    else if (typeof value === 'string' && /^-?\d+$/.test(value)) Object.assign(reply, { [name]: Number(value) });
  }
}

const INFO_TIMEOUT_SECONDS = 5;
const TIMEOUT_SECONDS = 60;

/**
 * Sends a command to the dashcam whose hotspot the phone uses, if the token is that dashcam's. Resolves with any
 * result: `{}` if no reply came.
 */
export async function _vtlj_Api<Name extends DeviceCommand>(
  command: DeviceActRequest<Name>,
  options: Omit<RequestOptions, 'method'> = {},
): Promise<DeviceCommandReply<Name>> {
  if (isForOtherDashcam(command))
    return keepPageContext(Promise.resolve({ error_code: 400, error_msg: NOT_CONNECTED_TEXT }));
  const { reply } = await sendRequest<DeviceCommandReply<Name>>(
    command.act,
    {
      url: toHotspotUrl('/device/'),
      json: command,
      headers: { 'Content-Type': 'application/json' },
      timeoutSeconds: command.act === 'info' ? INFO_TIMEOUT_SECONDS : TIMEOUT_SECONDS,
      worksOffline: true,
    },
    options,
    { failureText: NOT_CONNECTED_TEXT },
  );
  if (reply) fixTypes(reply);
  return reply ?? {};
}

/** Shows why the dashcam refused a command. */
export const showDeviceRefusal = ({ error_msg }: DeviceRefusal) => _showToast(error_msg || NOT_CONNECTED_TEXT);
