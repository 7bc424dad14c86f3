/*
 * Checks the due-day boundary through the handler alone: a car registered two years before the
 * check date gets state 1 on that day and 2 one day later.
 */
import { expect, test } from 'vitest';
import { inspectionHandlers } from './inspection';
import { getDateText } from './times';

test.each([
  ['today', 0, 1],
  ['yesterday', 1, 2],
])('an inspection that was due %s has the state %s', (_, daysAgo, state) => {
  const checkDate = getDateText(daysAgo);
  expect(
    inspectionHandlers['Cartrial/checkInfo']({
      registerDate: getDateText(730 + daysAgo),
      checkDate,
      carNumber: '川A00001',
    }),
  ).toMatchObject({ data: { state } });
});
