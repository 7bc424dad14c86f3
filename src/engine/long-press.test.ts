import { fireEvent, render, screen } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { defineComponent, h, withDirectives } from 'vue';
import { vLongPress } from './long-press';

test('a long press fires once and is no tap, and a press that moves does nothing', async () => {
  vi.useFakeTimers();
  const done: string[] = [];
  render(
    defineComponent(
      () => () =>
        withDirectives(h('li', { onClick: () => done.push('tap') }, '轨迹'), [[vLongPress, () => done.push('held')]]),
    ),
  );
  const row = screen.getByText('轨迹');
  const press = async (ms: number, moved = 0) => {
    await fireEvent.pointerDown(row, { isPrimary: true, clientX: 50, clientY: 50 });
    if (moved) await fireEvent.pointerMove(row, { isPrimary: true, clientX: 50, clientY: 50 + moved });
    vi.advanceTimersByTime(ms);
    await fireEvent.pointerUp(row);
    if (!moved) await fireEvent.click(row);
    return done.splice(0);
  };
  expect(await press(2000)).toEqual(['held']);
  expect(await press(100)).toEqual(['tap']);
  expect(await press(2000, 30)).toEqual([]);
  expect(await press(100)).toEqual(['tap']);
});
