/*
 * Callers look up the entry of a message's type and call its `open`, which passes the message on
 * unchanged as `data` of a new window.
 */
import { openInWin } from '@/widget/script/win';
import type { MessageParam, MessageType } from './requests';

/** Title, icon and page of each type of message. */
export const messageTypes: Record<MessageType, { title: string; icon: string; open: (message: MessageParam) => void }> =
  {
    parking_collision: {
      title: '停车看管',
      icon: 'shield-o',
      open: data => openInWin({ name: 'vtl-info-detail', page: 'vtl-info-detail', title: 'Vantrel消息详情', data }),
    },
    out_of_range: {
      title: '电子围栏',
      icon: 'aim',
      // The `Record` type demands an entry for each `MessageType`.
      open: data => openInWin({ name: 'vtl-beyond-dzwl', page: 'vtl-beyond-dzwl', title: '超出电子围栏', data }),
    },
  };
