import { render, screen } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { dialog } from '@/engine/dialogs';
import { trackingNumber } from '../../../standin/shipments';
import QrCode from './QrCode.vue';
import ShipmentTrack from './ShipmentTrack.vue';

test.each([
  ['on its way', trackingNumber(1), '【成都市】快件已离开成都转运中心，发往下一站'],
  ['just handed over', 'SF1234567890', '暂无物流信息，请稍后再查'],
  ['unknown', '', '暂无物流信息~'],
])('a shipment that is %s shows what the courier knows', async (_, code, newest) => {
  render(ShipmentTrack, { props: { com: '顺丰速运', code, heading: true } });
  await screen.findByText(newest);
  expect(screen.queryByText('95338') !== null).toBe(code !== '');
  const steps = document.querySelectorAll('.van-step');
  if (steps.length) expect(steps[0]!.textContent).toContain(newest);
});

test('a code tells when it can be seen, for its latest text, and when it can not be made', async () => {
  const onReady = vi.fn(), onFailed = vi.fn();
  const { rerender } = render(QrCode, { props: { text: '', onReady, onFailed } });
  await rerender({ text: 'first' });
  await rerender({ text: 'second' });
  const picture = await screen.findByAltText<HTMLImageElement>('二维码');
  await vi.waitFor(() => expect(onReady).toHaveBeenCalledOnce());
  const before = picture.src;
  const LONGEST = 2953;
  await rerender({ text: 'x'.repeat(LONGEST + 1) });
  await vi.waitFor(() => expect(dialog.value?.text).toBe('二维码生成失败'));
  expect(onFailed).toHaveBeenCalledOnce();
  expect(before).toMatch(/^data:image\/svg/);
});
