/** Works the image editor by its tools, and looks at the pixels that come of it. */
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { boxOf, screenshot, show, useGallery } from './gallery.ts';

useGallery();

const cards = ['image-editor'];

/** What the page's scripts use of the editor. */
interface Editor {
  getWidth(): number;
  getHeight(): number;
  getImageAsBlob(format?: string): Promise<Blob>;
  getCropArea(): { x: number; y: number; width: number; height: number };
  setSrc(src: string | Blob): void;
  attachLoaded(listener: () => void): void;
  getLoaded(): boolean;
}

interface EditorWindow {
  kaw: { ui: { requireSync(name: string): { getElementById(id: string): Editor } } };
  editor: Editor;
  readPixels(source: Blob | string, filter?: string): Promise<Uint8ClampedArray>;
}

async function openEditor(width = 1000, theme?: string): Promise<Page> {
  const page = await show({ cards, width, ...(theme && { theme }) });
  await page.locator('.kawSuiteUiCommonsImageEditor canvas').waitFor({ state: 'attached' });
  await page.evaluate(() => {
    const view = window as unknown as EditorWindow;
    const { id } = document.querySelector('.kawSuiteUiCommonsImageEditor')!;
    view.editor = view.kaw.ui.requireSync('kaw/ui/core/Element').getElementById(id);
    view.readPixels = async (source, filter = 'none') => {
      const image = new Image();
      image.src = typeof source === 'string' ? source : URL.createObjectURL(source);
      await image.decode();
      const { naturalWidth: width, naturalHeight: height } = image;
      const canvas = Object.assign(document.createElement('canvas'), { width, height });
      const context = canvas.getContext('2d')!;
      context.filter = filter;
      context.drawImage(image, 0, 0);
      return context.getImageData(0, 0, width, height).data;
    };
  });
  await expect.poll(() => sizeOf(page)).toEqual([960, 640]);
  return page;
}

const sizeOf = (page: Page) =>
  page.evaluate(() => {
    const { editor } = window as unknown as EditorWindow;
    return [editor.getWidth(), editor.getHeight()];
  });

/** The largest difference between a channel of the export and what the browser's own filter gives. */
const differenceFrom = (page: Page, filter: string) =>
  page.evaluate(async (wanted) => {
    const { editor, readPixels } = window as unknown as EditorWindow;
    const exported = await readPixels(await editor.getImageAsBlob('image/png'));
    const own = await readPixels('/specimens/image-editor/harbour.jpg', wanted);
    return own.reduce((most, value, at) => Math.max(most, Math.abs(value - exported[at])), 0);
  }, filter);

const tool = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
const entry = (page: Page, name: string) =>
  page.locator('.kawSuiteUiCommonsImageEditorContainerGridItem', { hasText: name });
const apply = (page: Page) => tool(page, 'Apply').locator('visible=true').click();

async function drag(page: Page, handle: string, x: number, y: number): Promise<void> {
  const box = await boxOf(page.locator(handle).locator('visible=true'));
  const [left, top] = [box.x + box.width / 2, box.y + box.height / 2];
  await page.mouse.move(left, top);
  await page.mouse.down();
  await page.mouse.move(left + x / 2, top + y / 2);
  await page.mouse.move(left + x, top + y);
  await page.mouse.up();
}

it('exports what its filters show, each applied once, also after undo', async () => {
  const page = await openEditor();
  await tool(page, 'Filter').click();

  const filters = ['sepia', 'grayscale', 'saturate', 'invert', 'brightness', 'contrast'];
  const canvas = page.locator('.kawSuiteUiCommonsImageEditor canvas');
  for (const name of filters) {
    await entry(page, name).click();
    const shown = await canvas.evaluate((element) => element.style.filter);
    expect(shown).toContain(name);
    await apply(page);
    expect(await differenceFrom(page, shown)).toBeLessThanOrEqual(2);
    await tool(page, 'Undo').click();
    expect(await canvas.evaluate((element) => element.style.filter)).toBe('');
  }
  expect(await differenceFrom(page, 'none')).toBe(0);
});

it('cuts, turns, flips and resizes a picture, and goes back to any of its states', async () => {
  const page = await openEditor();

  await drag(page, '.kawSuiteUiCommonsImageEditorTransformHandlers .ui-resizable-s', 0, -100);
  const [, height] = await page.evaluate(() => {
    const { width, height } = document.querySelector<HTMLCanvasElement>(
      '.kawSuiteUiCommonsImageEditor canvas',
    )!;
    return [width, height];
  });
  expect(height).toBeLessThan(520);
  await apply(page);
  expect(await sizeOf(page)).toEqual([960, height]);

  await page.getByRole('option', { name: 'Rotate' }).click();
  await page.getByLabel('Angle').locator('visible=true').last().fill('90');
  await page.keyboard.press('Enter');
  await apply(page);
  expect(await sizeOf(page)).toEqual([height, 960]);

  await tool(page, 'Crop').click();
  await entry(page, 'Square').click();
  await drag(page, '.kawSuiteUiCommonsImageEditorDragHandlerContainer', 0, 40);
  await drag(page, '.kawSuiteUiCommonsImageEditorCropInnerRectangle > .ui-resizable-se', -30, -30);
  const area = await page.evaluate(() => (window as unknown as EditorWindow).editor.getCropArea());
  expect(Math.abs(area.width - area.height)).toBeLessThan(3);
  await screenshot(page, 'image-editor-crop');
  await apply(page);
  const [width] = await sizeOf(page);
  expect(Math.abs(width - area.width)).toBeLessThan(2);

  await tool(page, 'Show changes').click();
  const changes = page.getByRole('dialog');
  await changes.getByText('Changes (3)').waitFor();
  await screenshot(page, 'image-editor-history');
  await changes.getByText('Original').click();
  await expect.poll(() => sizeOf(page)).toEqual([960, 640]);
  expect(await differenceFrom(page, 'none')).toBe(0);
});
