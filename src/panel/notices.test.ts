import { render, screen } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { store } from '@/engine/store';
import { windows } from '@/engine/windows';
import { events } from '../../standin/dashcams/devices';
import { demoGuids } from '../../standin/world';
import { waitForRequests } from '../../tests/actions';
import { startApp } from '../../tests/start-app';
import Dashcam from './sections/6-dashcam.vue';

test("the panel keeps a simulated event's notice for the dashcam's owner until the event is gone, and a tap on it opens the event", async () => {
  const user = startApp('index');
  const panel = render(Dashcam);
  await user.click(await screen.findByText('停车被撞'));
  await user.click(await screen.findByText('点开'));
  await vi.waitFor(() =>
    expect(windows.at(-1)).toMatchObject({
      name: 'vtl-info-detail',
      param: { data: { request_id: events[0]!.request_id } },
    }),
  );
  panel.unmount();
  async function expectNoNotice() {
    const { unmount } = render(Dashcam);
    await screen.findByText('停车被撞');
    await waitForRequests();
    expect(screen.queryByText('点开')).toBeNull();
    unmount();
  }
  store.set('userGuid', demoGuids.newcomer);
  await expectNoNotice();
  store.set('userGuid', demoGuids.owner);
  events.shift();
  await expectNoNotice();
});
