import { expect, test, vi } from 'vitest';
import { getDemoUser } from '../world';
import { policyHandlers } from './policies';

const getFees = () =>
  (policyHandlers['Bx/bxMoneyLog']({ bxGuid: 'p1' }, { user: getDemoUser('owner') }) as { list: object[] }).list;

test('past daily fees stay the same, and each new day adds one', () => {
  const now = Date.now();
  const before = getFees();
  vi.setSystemTime(now + 3_600_000);
  expect(getFees()).toEqual(before);
  vi.setSystemTime(now + 86_400_000);
  expect(getFees().slice(1, -1)).toEqual(before.slice(0, -2));
});
