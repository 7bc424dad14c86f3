import { createApp, defineComponent, h, nextTick } from 'vue';
import AppScreen from '@/engine/AppScreen.vue';
import { closeWinsAbove, closeWin, openWin, resetWindows } from '@/engine/windows';
import win from '@/screens/shell/win.vue';
import { openInWin, toPageName } from '@/widget/script/win';
import '@/widget/theme.css';

const ROWS = 300;
const rows = Array.from({ length: ROWS }, (_, i) => ({
  id: i,
  name: `第${i + 1}家门店`,
  area: '高新区',
  km: (i / 10).toFixed(1),
}));

const list = defineComponent({
  setup: () => () =>
    rows.map(({ id, name, area, km }) =>
      h('div', { key: id, class: 'card' }, [h('b', name), h('p', { class: 'muted' }, area), h('span', `${km}km`)]),
    ),
});
const markup = rows
  .map(({ name, area, km }) => `<div class="card"><b>${name}</b><p class="muted">${area}</p><span>${km}km</span></div>`)
  .join('');

const page = toPageName('list');
resetWindows({
  index: async () => ({ default: defineComponent({ render: () => h('p', '首页') }) }),
  win: async () => ({ default: win }),
  list: async () => ({ default: list }),
});
openWin({ name: 'root', page: toPageName('index') });
createApp(AppScreen).mount('#app');

/** Forces the browser to calculate the layout. */
const forceLayout = () => document.body.offsetHeight + document.querySelector('#app')!.getBoundingClientRect().height;
const wait = (ms: number) => new Promise(resolve => setTimeout(resolve, ms));

/** Opens a list window, and waits for its layout. */
async function openList(name: string) {
  openInWin({ name, page, title: '列表' });
  await nextTick();
  await nextTick();
  forceLayout();
}

function buildMarkup() {
  const container = document.createElement('div');
  container.style.cssText = 'position: absolute; inset: 0; overflow: auto';
  document.body.append(container);
  container.innerHTML = markup;
  forceLayout();
  container.remove();
}

Object.assign(globalThis, {
  openList,
  buildMarkup,
  async closeAll() {
    closeWinsAbove('root');
    await wait(350);
  },
  async openMany(windows: number) {
    for (let i = 0; i < windows; i++) await openList(`list-${i}`);
    await wait(350);
  },
  async openOnTop() {
    await openList('top');
    await wait(350);
    closeWin('top');
    await wait(350);
  },
  async openAndClose(times: number) {
    for (let i = 0; i < times; i++) {
      await openList('list');
      closeWinsAbove('root');
      if (i % 20 === 0) await wait(400);
    }
    // The last ones are still closing, on a busy machine for long.
    while (document.querySelectorAll('.window').length > 1) await wait(50);
    await wait(500);
  },
});
