import { expect, test, vi } from 'vitest';
import { progress } from '@/engine/dialogs';
import { see } from '../../tests/hand';
import { startApp } from '../../tests/phone';

test.each(['srb-mutual-aid-record', 'user_integral', 'yuyue-maintain-record', 'oa-wait-income-detail-month', 'remoy0', 'vtl-etc'] as const)('only the first page of %s has a loader', async page => {
  const loader = vi.spyOn(progress, 'shown', 'set');
  startApp(page);
  await see(/^(没有更多了|暂无更多)$/);
  expect(loader.mock.calls.filter(([shown]) => shown)).toHaveLength(1);
});
