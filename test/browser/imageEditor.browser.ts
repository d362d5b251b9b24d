/** Works the image editor by its tools, and looks at the pixels that come of it. */
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import type { JSONModel } from '../../src/kaw/ui/model/json/JSONModel.ts';
import { boxOf, holdsFocus, screenshot, show, swipe, useGallery } from './gallery.ts';
import { openById, showPage, showView } from './view.ts';

// Registers the server, the browser and the check for page errors for the whole file, so it must
// run at the top level, before the tests.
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
  getFileName(): string;
  openSaveDialog(fileName?: string, format?: string): void;
  setMode(mode: string): Editor;
  setCropAreaByRatio(width: number, height: number): Editor;
  applyVisibleCrop(): void;
  setKeepResizeAspectRatio(isKept: boolean): Editor;
  setSize(width: number, height: number): Editor;
  setWidth(width: number): Editor;
  rotate(degrees: number): Editor;
  getModel(): JSONModel;
  bindElement(path: string): void;
}

/**
 * Functions given to `page.evaluate` run in the browser and see none of the test's variables. The
 * editor and the pixel reader therefore lie on the page's window, where later calls pick them up.
 */
interface EditorWindow {
  kaw: { ui: { requireSync(name: string): { getElementById(id: string): Editor } } };
  editor: Editor;
  readPixels(source: Blob | string, filter?: string): Promise<Uint8ClampedArray>;
}

/**
 * Waits for the canvas, puts the editor's control and `readPixels` on the window, and returns only
 * when the picture has its size. Tests may then work with 960 by 640 without waiting on their own.
 */
async function openEditor(width = 1000, theme?: string): Promise<Page> {
  const page = await show({ cards, width, ...(theme && { theme }) });
  await page.locator('.kawSuiteUiCommonsImageEditor canvas').waitFor({ state: 'attached' });
  await page.evaluate(() => {
    const view = window as unknown as EditorWindow;
    const { id } = document.querySelector('.kawSuiteUiCommonsImageEditor')!;
    view.editor = view.kaw.ui.requireSync('kaw/ui/core/Element').getElementById(id);
    // Draws the source at its natural size and gives four bytes per pixel, red, green, blue and
    // alpha, row by row. Blobs go through an object URL, strings are taken as addresses.
    view.readPixels = async (source, filter = 'none') => {
      const image = new Image();
      image.src = typeof source === 'string' ? source : URL.createObjectURL(source);
      await image.decode();
      const { naturalWidth: width, naturalHeight: height } = image;
      const canvas = Object.assign(document.createElement('canvas'), { width, height });
      const context = canvas.getContext('2d')!;
      // The filter has to be set before drawing, since a canvas applies it only to what is drawn
      // afterwards.
      context.filter = filter;
      context.drawImage(image, 0, 0);
      return context.getImageData(0, 0, width, height).data;
    };
  });
  // The canvas can be there before its picture is loaded, so the size is polled. The crops and
  // turns below start from these numbers.
  await expect.poll(() => sizeOf(page)).toEqual([960, 640]);
  return page;
}

/**
 * In pixels of the picture as the editor reports them, not in pixels of the window as `boxOf`
 * gives them.
 */
const sizeOf = (page: Page) =>
  page.evaluate(() => {
    const { editor } = window as unknown as EditorWindow;
    return [editor.getWidth(), editor.getHeight()];
  });

/** The largest difference between a channel of the export and what the browser's own filter gives. */
const differenceFrom = (page: Page, filter: string) =>
  page.evaluate(async (wanted) => {
    const { editor, readPixels } = window as unknown as EditorWindow;
    // PNG keeps each channel as it is, so a difference comes from the filter and not from
    // compression.
    const exported = await readPixels(await editor.getImageAsBlob('image/png'));
    const own = await readPixels('/specimens/image-editor/harbour.jpg', wanted);
    // Both arrays must describe pictures of the same size. Where the export is shorter, the
    // subtraction gives NaN, which stays the result and passes neither of the comparisons used
    // here.
    return own.reduce((most, value, at) => Math.max(most, Math.abs(value - exported[at])), 0);
  }, filter);

const tool = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
/**
 * `hasText` ignores case and takes parts of a text, so both "sepia" and "Sepia" find the same
 * entry.
 */
const entry = (page: Page, name: string) =>
  page.locator('.kawSuiteUiCommonsImageEditorContainerGridItem', { hasText: name });
/**
 * A click demands a single match, and a hidden button of the same name would count as a second
 * one. Hence the restriction to what is visible.
 */
const apply = (page: Page) => tool(page, 'Apply').locator('visible=true').click();

/**
 * Takes the handle at its middle and moves it by x and y pixels of the window, with a stop half
 * way so that the page sees more than one move. A handle 20 wide at 100 that is dragged by -40 is
 * pressed at 110, passes 90 and is released at 70.
 */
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
  const filter = () => canvas.evaluate((element) => element.style.filter);
  for (const name of filters) {
    await entry(page, name).click();
    await expect.poll(filter).toContain(name);
    // Read before Apply, because this is the filter that the exported pixels are compared with.
    const shown = await filter();
    await apply(page);
    // Allows each channel to be off by up to 2 of 255, as the export and the browser's filter
    // needn't round alike. A filter that was applied twice would go far beyond that for most
    // pictures.
    expect(await differenceFrom(page, shown)).toBeLessThanOrEqual(2);
    await tool(page, 'Undo').click();
    // A disabled Undo tells that the first state is back, so the next filter starts from the
    // untouched picture and not on top of this one.
    await expect.poll(() => tool(page, 'Undo').isDisabled()).toBe(true);
    expect(await filter()).toBe('');
  }
  // After six filters and as many undos the export must equal the source in every channel, with no
  // tolerance.
  expect(await differenceFrom(page, 'none')).toBe(0);
});

it('opens its filters with none in force, and leads the focus there once', async () => {
  const page = await openEditor();
  await tool(page, 'Filter').click();
  await expect.poll(() => holdsFocus(entry(page, 'Sepia'))).toBe(true);
  // No entry is marked as chosen, and so the strength below has nothing to act on and must be
  // disabled.
  expect(await page.locator('.kawMLIBSelected').allTextContents()).toEqual([]);
  expect(await page.getByRole('spinbutton', { name: 'Strength' }).isDisabled()).toBe(true);

  const elsewhere = page.getByRole('link', { name: 'Dark' });
  await elsewhere.focus();
  // The narrow window makes the editor switch to its mobile layout and render again. That must not
  // pull the focus a second time, away from the link where the user has gone meanwhile.
  await page.setViewportSize({ width: 500, height: 800 });
  await page.locator('[id$="mobileApplyButton"]').waitFor(); // all is rendered anew
  expect(await holdsFocus(elsewhere)).toBe(true);
});

it('cuts, turns, flips and resizes a picture, and goes back to any of its states', async () => {
  const page = await openEditor();

  await drag(page, '.kawSuiteUiCommonsImageEditorTransformHandlers .ui-resizable-s', 0, -100);
  // The canvas's own height, in its pixels. It is kept to check that Apply leaves exactly what was
  // shown before.
  const [, height] = await page.evaluate(() => {
    const { width, height } = document.querySelector<HTMLCanvasElement>(
      '.kawSuiteUiCommonsImageEditor canvas',
    )!;
    return [width, height];
  });
  // Shown at full size, the picture would lose 100 of its 640 rows and keep 540. A height below
  // 520 tells that the way of the mouse is scaled up to pixels of the picture.
  expect(height).toBeLessThan(520);
  await apply(page);
  expect(await sizeOf(page)).toEqual([960, height]);

  await page.getByRole('option', { name: 'Rotate' }).click();
  await page.getByLabel('Angle').locator('visible=true').last().click();
  await page.keyboard.type('90');
  await page.keyboard.press('Enter');
  await apply(page);
  // A quarter turn swaps the sides: what was 960 wide is now 960 high.
  expect(await sizeOf(page)).toEqual([height, 960]);

  await tool(page, 'Crop').click();
  await entry(page, 'Square').click();
  await drag(page, '.kawSuiteUiCommonsImageEditorDragHandlerContainer', 0, 40);
  await drag(page, '.kawSuiteUiCommonsImageEditorCropInnerRectangle > .ui-resizable-se', -30, -30);
  const area = await page.evaluate(() => (window as unknown as EditorWindow).editor.getCropArea());
  // Shrinking at the corner must keep the chosen ratio; the small allowance is for rounding.
  expect(Math.abs(area.width - area.height)).toBeLessThan(3);
  await screenshot(page, 'image-editor-crop');
  await apply(page);
  const [width] = await sizeOf(page);
  // The crop area counts in pixels of the picture, so its width must come back as the width of the
  // result.
  expect(Math.abs(width - area.width)).toBeLessThan(2);

  await tool(page, 'Show changes').click();
  const changes = page.getByRole('dialog');
  // Three, because Apply was pressed three times: after the resize, the turn and the crop.
  await changes.getByText('Changes (3)').waitFor();
  await screenshot(page, 'image-editor-history');
  await changes.getByText('Original').click();
  await expect.poll(() => sizeOf(page)).toEqual([960, 640]);
  // Going back must restore the source itself. Equal sizes alone wouldn't show that the pixels are
  // unharmed.
  expect(await differenceFrom(page, 'none')).toBe(0);
});

it('is cut by a finger, also on a tablet that calls itself a desktop', async () => {
  // The page is opened without a touch screen or a mobile user agent, so nothing but the touch
  // events themselves can tell the editor of a finger.
  const page = await openEditor();
  await tool(page, 'Crop').click();
  const frame = page.locator('.kawSuiteUiCommonsImageEditorCropInnerRectangle');
  const handle = page.locator('.kawSuiteUiCommonsImageEditorDragHandlerContainer');
  // Positions that are measured before the frame is laid out would send the finger to the wrong
  // place.
  await expect.poll(async () => (await boxOf(frame)).height).toBeGreaterThan(0);
  const { x, y, width, height } = await boxOf(handle);
  const { top } = await boxOf(frame);

  await swipe(page, { x: x + width / 2, y: y + height / 2 }, { y: 20 });
  await expect.poll(async () => Math.round((await boxOf(frame)).top - top)).toBe(20);

  // beside the handles it scrolls the page
  await page.addStyleTag({ content: 'body { padding-bottom: 1000px }' });
  // Starts two handle widths to the left of the handle. The finger moves up by 200, which scrolls
  // the page down, and the padding added above gives it room to scroll.
  await swipe(page, { x: x - 2 * width, y: y + height / 2 }, { y: -200 });
  await expect.poll(() => page.evaluate(() => scrollY)).toBeGreaterThan(0);
});

it.each([0.75, 1.5])(
  'keeps what is dragged at the mouse on a page that is zoomed %d times',
  async (zoom) => {
    // The window grows with the zoom, to 750 or 1500 pixels, so that the zoomed page has 1000
    // pixels of its own in either case.
    const page = await openEditor(1000 * zoom);
    await page.evaluate((factor) => {
      document.body.style.zoom = String(factor);
    }, zoom);
    const frame = '.kawSuiteUiCommonsImageEditorCropInnerRectangle';
    const edges = async () => {
      const { left, top, right, bottom } = await boxOf(page.locator(frame));
      return [left, top, right, bottom].map(Math.round);
    };
    await tool(page, 'Crop').click();
    await entry(page, 'Square').click();

    // the picture fits itself into the zoomed page a moment later
    let former = '';
    // The left side is read before the assignment on the right, so each call compares the former
    // edges with the new ones and keeps the new. The first call compares with no edges at all and
    // fails; two equal readings half a second apart end the wait.
    const isSteady = async () => former === (former = String(await edges()));
    await expect.poll(isSteady, { interval: 500 }).toBe(true);
    const [left, top, right, bottom] = await edges();
    await drag(page, '.kawSuiteUiCommonsImageEditorDragHandlerContainer', 30, 20);
    // All four edges move by the same way as the mouse, in pixels of the window whatever the zoom:
    // the frame is shifted, not resized.
    expect(await edges()).toEqual([left + 30, top + 20, right + 30, bottom + 20]);
    await drag(page, `${frame} > .ui-resizable-e`, -40, 0);
    // The right edge was first moved by 30 and is now pulled back by 40, which leaves it 10 left
    // of where it began.
    expect((await edges())[2]).toBe(right - 10);
    // as far as the picture goes
    await drag(page, '.kawSuiteUiCommonsImageEditorDragHandlerContainer', 900, 0);
    const canvas = await boxOf(page.locator('.kawSuiteUiCommonsImageEditor canvas'));
    // 900 pixels is further than the picture reaches, so the frame must stop at the picture's
    // right edge.
    expect(Math.abs((await edges())[2] - canvas.right)).toBeLessThan(3);
  },
);

it('keeps a picture whose application edits it in one go', async () => {
  const page = await openEditor();
  const sizes = await page.evaluate(() => {
    const { editor } = window as unknown as EditorWindow;
    // Nothing is awaited between these calls, so each has to find the result of the one before it
    // already in place.
    editor.setMode('CropRectangle').setCropAreaByRatio(1, 1).applyVisibleCrop();
    const cropped = [editor.getWidth(), editor.getHeight()];
    editor.setKeepResizeAspectRatio(true).setSize(900, 2).setWidth(100);
    return [cropped, [editor.getWidth(), editor.getHeight()]];
  });
  // The square crop is 512, four fifths of the height of 640. Then 900 by 2 is brought to a width
  // of 100 with its ratio kept: the height would be 100 * 2 / 900, about 0.2, and is held at 1,
  // since a picture without rows can't exist.
  expect(sizes).toEqual([
    [512, 512],
    [100, 1],
  ]);
});

it('saves a photo that was turned a little with white corners, and a drawing with clear ones', async () => {
  const page = await openEditor();
  const corners = await page.evaluate(async () => {
    const { editor, readPixels } = window as unknown as EditorWindow;
    editor.rotate(10);
    // Without a format the export has opaque corners, with PNG clear ones. Both are taken from the
    // same turned picture.
    const formats = [undefined, 'image/png'];
    const pictures = formats.map(async (each) => readPixels(await editor.getImageAsBlob(each)));
    // The first four bytes are the pixel at the top left, which a turn by 10 degrees leaves
    // uncovered.
    return (await Promise.all(pictures)).map((pixels) => [...pixels.slice(0, 4)]);
  });
  expect(corners).toEqual([
    [255, 255, 255, 255],
    [0, 0, 0, 0],
  ]);
});

it('zooms about the pointer with the wheel, and lets the mouse move what is seen', async () => {
  const page = await openEditor();
  const frame = await boxOf(page.locator('.kawSuiteUiCommonsImageEditor'));
  const [x, y] = [frame.x + 400, frame.y + 250];
  const canvas = page.locator('.kawSuiteUiCommonsImageEditor canvas');
  /** The point of the picture below the pointer, as a share of its size. */
  const pointed = async () => {
    const { left, top, width, height } = await boxOf(canvas);
    return [(x - left) / width, (y - top) / height];
  };
  // Zooming about the pointer means that this share stays the same while the canvas grows. It is
  // taken before the first turn of the wheel.
  const [shareX, shareY] = await pointed();

  await page.mouse.move(x, y);
  await page.keyboard.down('Control');
  for (let turn = 0; turn < 4; turn++) {
    await page.mouse.wheel(0, 100);
  }
  await page.keyboard.up('Control');
  await page.getByText('150 %').waitFor();
  // as far as there is anything to scroll
  expect((await pointed())[0]).toBeCloseTo(shareX, 1);
  // One decimal lets the share be off by less than 0.05.
  expect((await pointed())[1]).toBeCloseTo(shareY, 1);

  const before = await boxOf(canvas);
  await page.mouse.down();
  await page.mouse.move(x - 50, y - 30);
  await page.mouse.up();
  // The button is up again, so this way back must not move the picture. The distance measured
  // below would be zero if it did.
  await page.mouse.move(x, y);
  const after = await boxOf(canvas);
  expect([after.left - before.left, after.top - before.top]).toEqual([-50, -30]);
});

it('shows only the latest of two sources, and saves it in the format that was asked for', async () => {
  const page = await openEditor();
  const name = await page.evaluate(async () => {
    const { editor } = window as unknown as EditorWindow;
    const canvas = Object.assign(document.createElement('canvas'), { width: 40, height: 30 });
    const small = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve));
    editor.setSrc(small!);
    // The listener is attached before the second source is set, so its event can't be missed. Were
    // it called for the small picture, the name and size below would give that away.
    await new Promise<void>((resolve) => {
      editor.attachLoaded(resolve);
      editor.setSrc('/specimens/image-editor/harbour.jpg?again');
    });
    return editor.getFileName();
  });
  expect([name, await sizeOf(page)]).toEqual(['harbour.jpg', [960, 640]]);

  // The ending follows the format of the export and not the name of the source: `harbour.jpg` is
  // saved as `harbour.jpeg`.
  for (const [format, file] of [
    [undefined, 'harbour.jpeg'],
    ['image/png', 'harbour.png'],
  ]) {
    // The wait has to begin before the dialog is opened, or the download could start unnoticed.
    const download = page.waitForEvent('download');
    await page.evaluate(
      (wanted) => (window as unknown as EditorWindow).editor.openSaveDialog(undefined, wanted),
      format,
    );
    expect((await download).suggestedFilename()).toBe(file);
  }

  // a picture without a name doesn't take over that of the former one
  const download = page.waitForEvent('download');
  await page.evaluate(async () => {
    const { editor } = window as unknown as EditorWindow;
    const photo = await editor.getImageAsBlob();
    await new Promise<void>((resolve) => {
      editor.attachLoaded(resolve);
      editor.setSrc(photo);
    });
    editor.openSaveDialog();
  });
  expect((await download).suggestedFilename()).toBe('image.jpeg');
});

it('keeps what was edited when its model is refreshed, but not for another record', async () => {
  const page = await showPage();
  const src = '/specimens/image-editor/harbour.jpg';
  // Both records name the same source, so its value alone can't tell the editor that the record
  // has changed.
  await showView(
    page,
    `<e:ImageEditor xmlns:e="kaw.suite.ui.commons.imageeditor" id="editor" binding="{/0}" src="{src}" />`,
    [{ src }, { src }],
  );
  await page.evaluate(() => {
    const view = window as unknown as EditorWindow;
    view.editor = view.kaw.ui.requireSync('kaw/ui/core/Element').getElementById('view--editor');
  });
  await expect.poll(() => sizeOf(page)).toEqual([960, 640]);

  await page.evaluate(() => {
    const { editor } = window as unknown as EditorWindow;
    // The refresh follows the turn directly and brings the same source again. The turned sides of
    // 640 by 960 must survive it.
    editor.rotate(90).getModel().refresh();
  });
  expect(await sizeOf(page)).toEqual([640, 960]);
  // Another record is another picture to the user, although its address is equal. The turn must be
  // gone.
  await page.evaluate(() => (window as unknown as EditorWindow).editor.bindElement('/1'));
  await expect.poll(() => sizeOf(page)).toEqual([960, 640]);
});

it('fits its picture when it opens in a dialog', async () => {
  const page = await showPage();
  await showView(
    page,
    `<Text text="Photo" /><Dialog id="dialog" contentWidth="700px" contentHeight="460px">
      <VBox height="420px" xmlns:e="kaw.suite.ui.commons.imageeditor">
        <e:ImageEditorContainer><e:ImageEditor src="{/src}" /></e:ImageEditorContainer>
      </VBox>
    </Dialog>`,
    { src: '/specimens/image-editor/harbour.jpg' },
  );
  await openById(page, 'dialog');
  const room = page.locator('.kawSuiteUiCommonsImageEditor');
  // The width that the picture leaves free in the editor. Both boxes are measured anew at each
  // poll, as the dialog may still be opening.
  const spare = async () =>
    (await boxOf(room)).width - (await boxOf(room.locator('canvas').first())).width;
  await expect.poll(spare).toBeLessThan(2);
});

it('is as high as its dialog', async () => {
  const page = await showPage();
  await showView(
    page,
    `<Text text="Photo" /><Dialog id="dialog" contentWidth="700px" contentHeight="460px">
      <e:ImageEditorContainer xmlns:e="kaw.suite.ui.commons.imageeditor">
        <e:ImageEditor src="{/src}" />
      </e:ImageEditorContainer>
    </Dialog>`,
    { src: '/specimens/image-editor/harbour.jpg' },
  );
  await openById(page, 'dialog');
  const editor = page.locator('.kawSuiteUiCommonsImageEditorContainer');
  // No height is set on the container here, so the 460 pixels must come down from the dialog's
  // content.
  await expect.poll(async () => (await boxOf(editor)).height).toBe(460);
});

it('covers no button below its box', async () => {
  const page = await showPage();
  await page.setViewportSize({ width: 1200, height: 800 });
  await showView(
    page,
    `<VBox height="480px" xmlns:e="kaw.suite.ui.commons.imageeditor">
      <e:ImageEditorContainer>
        <e:layoutData><FlexItemData growFactor="1" /></e:layoutData>
        <e:ImageEditor src="{/src}" />
      </e:ImageEditorContainer>
    </VBox>
    <Button text="Save" />`,
    { src: '/specimens/image-editor/harbour.jpg' },
  );
  const editor = page.locator('.kawSuiteUiCommonsImageEditorContainer');
  // The zoom shown tells that the picture has been fitted into its box. Measured earlier, an
  // editor still without its picture could pass.
  await editor.getByText('25 %').waitFor();
  const { top } = await boxOf(page.getByRole('button', { name: 'Save' }));
  expect((await boxOf(editor)).bottom).toBeLessThanOrEqual(top);
});
