/*
 * Gives each state of an application its wording, result page, icon and colour. Because the record
 * is keyed by `ApplicationState`, a new state won't compile until it has an entry here.
 */
import type { ApplicationState } from './requests';

interface State {
  text: string;
  title: string;
  page: 'user-apply-wait' | 'user-apply-success' | 'user-apply-fail';
  icon: 'waiting' | 'success' | 'fail';
  colour: string;
}
export const states: Record<ApplicationState, State> = {
  WAIT: {
    text: '审核中',
    title: '审核中',
    page: 'user-apply-wait',
    icon: 'waiting',
    colour: 'var(--van-warning-color)',
  },
  PASS: {
    text: '审核成功',
    title: '申请成功',
    page: 'user-apply-success',
    icon: 'success',
    colour: 'var(--van-success-color)',
  },
  FAIL: {
    text: '审核失败',
    title: '申请失败',
    page: 'user-apply-fail',
    icon: 'fail',
    colour: 'var(--van-danger-color)',
  },
};
