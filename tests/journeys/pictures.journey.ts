import { expect, test } from 'vitest';
import { openApp } from './browser';

test('a large upright photo is cut to the card and authenticates the car', async () => {
  const page = await openApp({ as: 'owner' });
  // A photo of 12 megapixels with much in it, drawn by the browser itself.
  const photo = await page.evaluate(async () => {
    const canvas = new OffscreenCanvas(3000, 4000);
    const pen = canvas.getContext('2d')!;
    for (let i = 0; i < 400; i++) {
      pen.fillStyle = `hsl(${i * 7} 70% 50%)`;
      pen.fillRect((i % 20) * 150, Math.floor(i / 20) * 200, 150, 200);
    }
    const content = new Uint8Array(await (await canvas.convertToBlob({ type: 'image/jpeg', quality: 0.95 })).arrayBuffer());
    return Array.from(content);
  });
  const file = { name: 'licence.jpg', mimeType: 'image/jpeg', buffer: Buffer.from(photo) };

  await page.evaluate(() => {
    const phone = JSON.parse(localStorage.getItem('phone') ?? '{}') as object;
    localStorage.setItem('phone', JSON.stringify({ ...phone, permissions: { camera: true } }));
  });
  await page.reload();
  await page.getByRole('button', { name: '我的' }).tap();
  await page.getByText('我的车库').tap();
  await page.locator('.window').nth(1).getByText('川B5K718').tap();
  for (const slot of ['行驶证正本', '行驶证副本']) {
    await page.getByText(slot).tap();
    const chooser = page.waitForEvent('filechooser');
    await page.getByRole('button', { name: '照片' }).tap();
    await (await chooser).setFiles(file);
    await page.waitForFunction(() => document.querySelector<HTMLImageElement>('.clip img')?.style.transform.includes('scale(0.'));
    await page.getByRole('button', { name: '确定' }).tap();
    await page.locator('.clip').waitFor({ state: 'detached' });
  }
  const shape = await page.locator('.photo-slot img').first().evaluate((image: HTMLImageElement) => image.naturalWidth / image.naturalHeight);
  expect(shape).toBeCloseTo(20 / 13, 1);
  await page.getByText('开始认证车辆').tap();
  await page.getByText('车辆认证成功').waitFor();
});
