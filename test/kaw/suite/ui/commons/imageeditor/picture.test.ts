/** What an image editor computes. Its pixels are tested in a browser. */
import { expect, it, onTestFinished, vi } from 'vitest';
import { CropCustomShapeHistoryItem } from '../../../../../../src/kaw/suite/ui/commons/imageeditor/CropCustomShapeHistoryItem.ts';
import { CropRectangleHistoryItem } from '../../../../../../src/kaw/suite/ui/commons/imageeditor/CropRectangleHistoryItem.ts';
import { FlipHistoryItem } from '../../../../../../src/kaw/suite/ui/commons/imageeditor/FlipHistoryItem.ts';
import { ImageEditor } from '../../../../../../src/kaw/suite/ui/commons/imageeditor/ImageEditor.ts';
import canvasSize from '../../../../../../src/kaw/suite/ui/commons/imageeditor/picture/canvasSize.ts';
import readExifOrientation from '../../../../../../src/kaw/suite/ui/commons/imageeditor/source/readExifOrientation.ts';
import cropLimits from '../../../../../../src/kaw/suite/ui/commons/imageeditor/viewport/cropLimits.ts';
import darkness from '../../../../../../src/kaw/suite/ui/commons/imageeditor/viewport/darkness.ts';
import zoomLevels from '../../../../../../src/kaw/suite/ui/commons/imageeditor/viewport/zoomLevels.ts';
import Device from '../../../../../../src/kaw/ui/Device.ts';
import { platform } from '../../../../../support/platform.ts';

const text = (value: string) => Array.from(value, (char) => char.charCodeAt(0));

/** An EXIF segment whose only entry has this tag and value. */
function exif({ tag = [1, 0x12], value = 6, isLittle = false }): number[] {
  // Numbers inside the EXIF data change their byte order, but the length of the segment does not,
  // since it belongs to the JPEG around it. That length, 34, counts its own two bytes and leaves
  // out the two of the marker, 36 bytes in all.
  const order = (bytes: number[]) => (isLittle ? bytes.toReversed() : bytes);
  return [
    ...[0xff, 0xe1, 0, 34, ...text('Exif'), 0, 0],
    ...[...text(isLittle ? 'II' : 'MM'), ...order([0, 42]), ...order([0, 0, 0, 8])],
    ...[...order([0, 1]), ...order(tag), ...order([0, 3]), ...order([0, 0, 0, 1])],
    ...[...order([0, value]), 0, 0, 0, 0, 0, 0],
  ];
}

const JPEG = [0xff, 0xd8];
/**
 * Its length of 10 is two bytes for itself and eight for the text. The reader has to skip by it to
 * reach the segment behind.
 */
const COMMENT = [0xff, 0xfe, 0, 10, ...text('comments')];

// Besides the orientation itself there are three other results: 0 for EXIF data without one, -1
// for a JPEG in which no EXIF data is found, and -2 for data that breaks off or is no JPEG.
it.each<[string, number[], number]>([
  ['that comes first', [...JPEG, ...exif({})], 6],
  ['that comes after another segment', [...JPEG, ...COMMENT, ...exif({ value: 3 })], 3],
  ['with its low bytes first', [...JPEG, ...exif({ value: 8, isLittle: true })], 8],
  ['without an orientation', [...JPEG, ...exif({ tag: [1, 0x13] })], 0],
  ['of another kind', [...JPEG, 0xff, 0xe1, 0, 10, ...text('http://x')], -1],
  ['that is too short to be any', [...JPEG, 0xff, 0xe0, 0, 8, 0, 0, 0, 0, 0, 0], -1],
  ['that is cut off', [...JPEG, ...exif({}).slice(0, 24)], -2],
  ['in a PNG', [0x89, ...text('PNG')], -2],
])('reads the orientation from EXIF data %s', (_name, bytes, expected) => {
  expect(readExifOrientation(new Uint8Array(bytes).buffer)).toBe(expected);
});

it('keeps the proportions of a picture that is too large', () => {
  const size = { width: 3001, height: 2000 };
  // A quarter of the pixels means half of each side. The width becomes 1500 from 1500.5, and the
  // height follows from that rounded width: 1500 * 2000 / 3001 is 999.67, cut to 999. The smaller
  // picture fits and keeps its size.
  vi.spyOn(canvasSize.LIMITS, 'MAX_CANVAS_SIZE', 'get').mockReturnValue((3001 * 2000) / 4);
  expect(canvasSize.limit(size)).toEqual({ width: 1500, height: 999 });
  expect(canvasSize.limit({ width: 40, height: 30 })).toEqual({ width: 40, height: 30 });
});

it.each([
  ['an iPad that calls itself a desktop', true, 4729],
  ['a desktop', false, 8000],
])('keeps a photo as large as %s can hold', (_name, touch, width) => {
  // Both cases report the same Macintosh browser, and touch alone tells them apart. On the tablet
  // the photo shrinks to about 4729 x 3546, some 16.8 million pixels, while the desktop keeps its
  // 48 million.
  Device._setCustomNavigator({ userAgent: 'Macintosh', platform: 'MacIntel' }, touch);
  // Registered before the expectation, so the browser's own description is restored even when that
  // fails.
  onTestFinished(() => Device._setCustomNavigator());
  expect(canvasSize.limit({ width: 8000, height: 6000 }).width).toBe(width);
});

// An area that is too far out is moved before it is cut: 900 + 200 exceeds the width of 1000, so x
// becomes 800 and the size stays. In the last case the width is cut to 1000 and the height raised
// from 5 to the least allowed, 20.
it.each([
  ['right and below', [900, 450, 200, 100], [800, 400, 200, 100]],
  ['left and above', [-10, -5, 100, 100], [0, 0, 100, 100]],
  ['by its size', [10, 10, 1200, 5], [0, 10, 1000, 20]],
])('moves a crop area into the picture that leaves it: %s', (_name, area, expected) => {
  const picture = { width: 1000, height: 500 };
  const [x, y, width, height] = area;
  const bounds = cropLimits.boundsOf(picture, { width: 20, height: 20 });
  // The values are compared as a list, so the result must name its properties in the order x, y,
  // width, height.
  expect(Object.values(cropLimits.fit({ x, y, width, height }, picture, bounds))).toEqual(expected);
});

it('gives a crop area with a locked ratio only sizes that it can have', () => {
  const least = { width: 20, height: 20 };
  // The ratio is width to height. A least width of 20 therefore needs a height of 40, and the full
  // height of 500 allows no more than 250 across.
  expect(cropLimits.boundsOf({ width: 1000, height: 500 }, least, 1 / 2)).toEqual({
    least: { width: 20, height: 40 },
    most: { width: 250, height: 500 },
  });
});

it('measures how dark a part of the picture is', () => {
  // Four numbers make a pixel, the last being its opacity. A fully transparent one counts as light
  // although its colour is black, and an empty list gives 0, not the NaN of an average over
  // nothing.
  const [black, white, clear] = [
    [0, 0, 0, 255],
    [255, 255, 255, 255],
    [0, 0, 0, 0],
  ];
  const measured = [black, white, clear, [...black, ...white], []].map((pixels) =>
    darkness(new Uint8ClampedArray(pixels)),
  );
  expect(measured).toEqual([1, 0, 0, 0.5, 0]);
});

it('steps from any zoom to the next level, and stays at either end', () => {
  const { MILESTONES, above, below, normalise } = zoomLevels;
  const last = MILESTONES.at(-1)!;
  // Between two levels the nearest one on that side is taken: 110 goes up to 125 and down to 100.
  // From a level itself the step goes to its neighbour, and at the ends the value stays.
  expect([above(110), above(100), above(last), below(110), below(100), below(5)]).toEqual([
    125,
    125,
    last,
    100,
    75,
    5,
  ]);
  // Levels are kept to two decimals and never drop below 1.
  expect([133.333, -5].map(normalise)).toEqual([133.33, 1]);
});

it('takes edits of one kind and one size for the same', () => {
  const values = { x: 1, y: 2, width: 30, height: 20, oldWidth: 60, oldHeight: 60 };
  const crop = new CropRectangleHistoryItem(values);
  const flip = new FlipHistoryItem({ vertical: true, horizontal: false });

  // Position and the former size do not count, but a width of 31 against 30 does. Equal values in
  // another class of edit are not the same, and a flip does not even equal itself, since a second
  // flip is an edit of its own.
  expect([
    crop.compare(new CropRectangleHistoryItem({ ...values, x: 5, oldWidth: 70 })),
    crop.compare(new CropRectangleHistoryItem({ ...values, width: 31 })),
    crop.compare(new CropCustomShapeHistoryItem(values)),
    flip.compare(flip),
  ]).toEqual([true, false, false, false]);
});

it('says so where the document can not draw', async () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  const error = vi.fn();
  const editor = new ImageEditor({ src: 'dog.png', error }).placeAt('content');
  await platform.flush();

  // The failure is told in three ways, each checked here: one error event, one line in the log and
  // a text in the page. Edits attempted afterwards throw, and the message names the method.
  expect(error).toHaveBeenCalledOnce();
  expect(log.mock.calls.map(String)).toEqual([expect.stringContaining('the document can draw')]);
  expect(editor.getDomRef()!.textContent).toContain('There is no image to edit');
  expect(() => editor.setSize(10, 10)).toThrow('setSize');
});

it('takes the address of an expression that needs no data', () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  // The expression refers to no model, so its value is there as soon as the editor is constructed,
  // without rendering or a flush.
  const editor = new ImageEditor({ src: "{= 'dog' + '.png' }" });
  expect(editor.getSrc()).toBe('dog.png');
  editor.destroy();
});
