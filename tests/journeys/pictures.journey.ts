/*
 * Follows pictures through the app's cropping and viewing, and measures what comes out. The photo
 * is drawn inside the page, brought to Node as bytes and handed back through the file chooser,
 * once with and once without `OffscreenCanvas`. The signature is drawn with the mouse, and the
 * size of the resulting image shows how it was cropped.
 */
import { expect, test } from 'vitest';
import { openApp } from './browser';

test.each(['newer browsers', 'browsers of 2021'])(
  'a large portrait photo is cropped to the licence and authenticates the car: %s',
  async age => {
    const page = await openApp({ as: 'owner' });
    // A picture of 12 megapixels, drawn by the browser.
    const photo = await page.evaluate(async () => {
      const canvas = new OffscreenCanvas(3000, 4000);
      const pen = canvas.getContext('2d')!;
      // The 400 tiles of 150 by 200 pixels form 20 columns and 20 rows, which fill the 3000 by
      // 4000 canvas exactly. Tile 21, for example, lies at x 150 and y 200.
      for (let i = 0; i < 400; i++) {
        pen.fillStyle = `hsl(${i * 7} 70% 50%)`;
        pen.fillRect((i % 20) * 150, Math.floor(i / 20) * 200, 150, 200);
      }
      const content = new Uint8Array(
        await (await canvas.convertToBlob({ type: 'image/jpeg', quality: 0.95 })).arrayBuffer(),
      );
      // A plain array of numbers survives the way from the page to Node, where `Buffer.from` turns
      // it back into bytes.
      return Array.from(content);
    });
    const file = { name: 'licence.jpg', mimeType: 'image/jpeg', buffer: Buffer.from(photo) };

    await page.evaluate(() => {
      // Keeps whatever else is stored under this key and replaces only the permissions, before the
      // reload below reads the storage anew.
      const phone = JSON.parse(localStorage.getItem('phone') ?? '{}') as object;
      localStorage.setItem('phone', JSON.stringify({ ...phone, permissions: { camera: true } }));
    });
    // The photo above needs `OffscreenCanvas`, so it is removed only now, from the reload on.
    if (age === 'browsers of 2021')
      await page.addInitScript(() => {
        Reflect.deleteProperty(globalThis, 'OffscreenCanvas');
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
      // Waits until the photo is loaded and shrunk to a scale below 1. While the image is missing
      // the expression is undefined, which keeps the wait going.
      await page.waitForFunction(() =>
        document.querySelector<HTMLImageElement>('.clip img')?.style.transform.includes('scale(0.'),
      );
      await page.getByRole('button', { name: '确定' }).tap();
      // The cropping view has to be gone before the next slot can be tapped.
      await page.locator('.clip').waitFor({ state: 'detached' });
    }
    const shape = await page
      .locator('.photo-slot img')
      .first()
      .evaluate((image: HTMLImageElement) => image.naturalWidth / image.naturalHeight);
    // One digit of precision allows a difference below 0.05 from 1.54. The uncropped photo, with
    // 3000 / 4000 = 0.75, would fail.
    expect(shape).toBeCloseTo(20 / 13, 1);
    await page.getByText('开始认证车辆').tap();
    await page.getByText('车辆认证成功').waitFor();
  },
);

test('a signature is cropped to its strokes, and the photo viewer fills the phone screen', async () => {
  const page = await openApp({
    as: 'owner',
    contextOptions: { viewport: { width: 1000, height: 900 }, hasTouch: false, isMobile: false },
  });
  const open = async (name: string) => {
    await page.getByLabel('名称').fill(name);
    await page.getByRole('button', { name: '打开', exact: true }).click();
  };
  await open('srb-uplode-img-exhibition');
  await page.getByRole('button', { name: '第3张照片' }).click();
  await page.getByText('3 / 9').waitFor();
  const photos = await page
    .locator('.van-image-preview')
    .evaluate(element => [getComputedStyle(element).backgroundColor, element.clientWidth, element.clientHeight]);
  // The window is 1000 by 900 here, so 390 by 844 shows that the viewer keeps to the phone's
  // screen.
  expect(photos).toEqual(['rgba(0, 0, 0, 0)', 390, 844]);
  await page.keyboard.press('Escape');

  await open('vtl-aggrement');
  await page.getByRole('button', { name: '立即签名' }).click();
  // `hover` waits until the canvas is still.
  await page.locator('canvas').hover();
  // Read only after the canvas has come to rest, because the stroke below is placed relative to
  // it.
  const board = (await page.locator('canvas').boundingBox())!;
  await page.mouse.move(board.x + 60, board.y + 200);
  await page.mouse.down();
  await page.mouse.move(board.x + 260, board.y + 260, { steps: 5 });
  await page.mouse.up();
  await page.getByRole('button', { name: '确定', exact: true }).click();
  const size = await page.getByAltText('乙方签名').evaluate(async (image: HTMLImageElement) => {
    // Before an image is decoded its natural size may still be 0.
    await image.decode();
    return [image.naturalWidth, image.naturalHeight];
  });
  // The stroke spans 200 by 60 pixels, and the cropped picture is 24 pixels larger in each
  // direction.
  expect(size).toEqual([224, 84]);
});
