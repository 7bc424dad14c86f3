import { createApp, defineComponent, h, nextTick } from 'vue';
import { closeToWin, closeWin, openWin, startWindows } from '@/engine/windows';
import WindowStack from '@/engine/WindowStack.vue';
import win from '@/screens/shell/win.vue';
import { openInWin, pageNamed } from '@/widget/script/win';
import '@/widget/theme.css';

const ROWS = 300;
const rows = Array.from({ length: ROWS }, (_, i) => ({ id: i, name: `第${i + 1}家门店`, area: '高新区', km: (i / 10).toFixed(1) }));

const list = defineComponent({
  setup: () => () => rows.map(({ id, name, area, km }) => h('div', { key: id, class: 'card' }, [h('b', name), h('p', { class: 'muted' }, area), h('span', `${km}km`)])),
});
const markup = rows.map(({ name, area, km }) => `<div class="card"><b>${name}</b><p class="muted">${area}</p><span>${km}km</span></div>`).join('');

const page = pageNamed('list');
startWindows({ index: async () => ({ default: defineComponent({ render: () => h('p', '首页') }) }), win: async () => ({ default: win }), list: async () => ({ default: list }) });
openWin({ name: 'root', page: pageNamed('index') });
createApp(WindowStack).mount('#app');

/** The browser has built the rows and knows where each of them stands. */
const layOut = () => document.body.offsetHeight + document.querySelector('#app')!.getBoundingClientRect().height;
const rest = (ms: number) => new Promise(resolve => setTimeout(resolve, ms));

/** A tap on the button of a list, until the window's rows are laid out. */
async function openList(name: string) {
  openInWin({ name, page, title: '列表' });
  await nextTick();
  await nextTick();
  layOut();
}

function buildMarkup() {
  const place = document.createElement('div');
  place.style.cssText = 'position: absolute; inset: 0; overflow: auto';
  document.body.append(place);
  place.innerHTML = markup;
  layOut();
  place.remove();
}

Object.assign(globalThis, {
  openList,
  buildMarkup,
  async closeAll() {
    closeToWin('root');
    await rest(350);
  },
  async openMany(windows: number) {
    for (let i = 0; i < windows; i++) await openList(`list-${i}`);
    await rest(350);
  },
  async openOnTop() {
    await openList('top');
    await rest(350);
    closeWin('top');
    await rest(350);
  },
  async openAndClose(times: number) {
    for (let i = 0; i < times; i++) {
      await openList('list');
      closeToWin('root');
      if (i % 20 === 0) await rest(400);
    }
    await rest(500);
  },
});
