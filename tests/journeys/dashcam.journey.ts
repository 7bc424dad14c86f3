import { stat } from 'node:fs/promises';
import type { Download } from 'playwright-core';
import { expect, test } from 'vitest';
import { openApp, callControlApi } from './browser';

test('on the hotspot of a dashcam the live video has the right colours, and a recording plays', async () => {
  const page = await openApp({ as: 'owner' });
  const top = () => page.locator('.window').last();
  const tap = (text: string | RegExp) => top().getByText(text, { exact: true }).first().tap();
  await tap('服务');
  await page.getByRole('button', { name: 'Vantrel' }).tap();
  await tap('连接设备');
  await page.getByRole('button', { name: '知道了' }).tap();
  await tap('立即连接');
  await tap(/未连接/);
  await page.getByText('VT365-001').tap();
  await top().getByText('已连接').waitFor();
  await page.goBack();
  await top().locator('b', { hasText: '已连接' }).waitFor();
  await tap('Vantrel');
  await page.getByRole('button', { name: '播放' }).tap();
  await page.getByText('点击画面停止播放').waitFor();

  // The top of the picture is always sky.
  const picture = (await page.getByRole('button', { name: '停止直播' }).screenshot()).toString('base64');
  const sky = await page.evaluate(async png => {
    const image = await createImageBitmap(await (await fetch(`data:image/png;base64,${png}`)).blob());
    const pen = new OffscreenCanvas(image.width, image.height).getContext('2d')!;
    pen.drawImage(image, 0, 0);
    return Array.from(pen.getImageData(image.width * 0.6, 10, 1, 1).data);
  }, picture);
  for (const [i, part] of [127, 189, 240].entries()) expect(Math.abs(sky[i]! - part)).toBeLessThan(10);

  await tap('我的相册');
  await tap('普通视频');
  await top().locator('.tile').first().tap();
  await page.waitForFunction(() => (document.querySelector('video')?.currentTime ?? 0) > 0.2);

  await page.goBack();
  await tap('编辑视频');
  for (const tile of [0, 1]) await top().locator('.tile').nth(tile).tap();
  const downloads: Download[] = [];
  page.on('download', download => downloads.push(download));
  await tap('下载');
  await page.getByRole('button', { name: '确定' }).tap();
  await page.getByText('已交给浏览器下载').waitFor();
  const sizes = await Promise.all(downloads.map(async download => (await stat(await download.path())).size));
  expect([sizes.length, Math.min(...sizes) > 10_000]).toEqual([2, true]);
});

test('a collision notification opens the live video, where the user can switch cameras', async () => {
  const page = await openApp({ as: 'owner' });
  const happen = (what: string) => callControlApi<{ extra: object }>('dashcams/happen', { id: 'eye-1', what });
  const { extra } = await happen('停车被撞');
  await page.evaluate(kept => sessionStorage.setItem('tapped-notice', kept), JSON.stringify(extra));
  await page.reload();
  // Longer than the looped clip.
  await page.waitForFunction(() => (document.querySelector('video')?.currentTime ?? 0) > 11);
  const stream = () => page.evaluate(() => document.querySelector('video')?.src);
  const first = await stream();
  await page.getByLabel('切换摄像头').tap();
  await page.waitForFunction(before => {
    const video = document.querySelector('video');
    return video && video.src !== before && video.currentTime > 0.5;
  }, first);
  await happen('云端直播结束');
  await page.getByRole('dialog').getByText('直播已结束').waitFor();
});
