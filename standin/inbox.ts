import { getTimeText } from './times';
import { demoGuids, createResettableRows } from './world';

/** 1: system message, 2: recommendation. */
type MessageType = '1' | '2';
interface Message {
  user: string;
  type: MessageType;
  msg: string;
  time: string;
  read: boolean;
}

export const inbox = createResettableRows<Message>(() => [
  {
    user: demoGuids.owner,
    type: '1',
    msg: '您的爱车 川A8Z66K 保险将于30天后到期，现在续保可享优惠。',
    time: getTimeText(1),
    read: false,
  },
  { user: demoGuids.owner, type: '1', msg: '您的提现申请已到账，请查收。', time: getTimeText(9), read: true },
  {
    user: demoGuids.owner,
    type: '2',
    msg: '夏日洗车节开始啦，精致洗车低至19.9元。',
    time: getTimeText(2),
    read: false,
  },
  { user: demoGuids.owner, type: '2', msg: '附近新开了一家合作门店，到店有礼。', time: getTimeText(5), read: false },
]);

/** Sends the user a system message. */
export const sendToInbox = (userGuid: string, msg: string) =>
  inbox.unshift({ user: userGuid, type: '1', msg, time: getTimeText(), read: false });
