/*
 * Checks how content is saved as a file, by clicking a temporary link or, where links have no
 * download property, by opening a window. The stub for createObjectURL collects the blobs in
 * files, from which bytes reads the last one. Fake timers hold back delayed work until a test runs
 * it.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import File from '../../../../../src/kaw/ui/core/util/File.ts';

let files: Blob[];

/** The bytes of the file that was saved last. */
const bytes = async () => [...new Uint8Array(await files.at(-1)!.arrayBuffer())];
const BYTE_ORDER_MARK = [0xef, 0xbb, 0xbf];

beforeEach(() => {
  files = [];
  vi.useFakeTimers();
  // push answers the new length, so the first file gets the URL blob:1.
  vi.spyOn(URL, 'createObjectURL').mockImplementation((file) => `blob:${files.push(file as Blob)}`);
  vi.spyOn(URL, 'revokeObjectURL').mockImplementation(() => {});
});
afterEach(() => vi.useRealTimers());

describe('a download by a link', () => {
  it('leaves nothing behind', async () => {
    const clicked: string[] = [];
    const click = vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(function (
      this: HTMLAnchorElement,
    ) {
      // The state is recorded during the click, when the link has to be in the document but
      // hidden.
      clicked.push(`${this.download} ${this.href} ${this.isConnected} ${this.style.display}`);
    });
    File.save('a', 'my.report', 'txt', 'text/plain');
    click.mockRestore();

    expect(clicked).toEqual(['my.report.txt blob:1 true none']);
    expect(document.querySelector('a')).toBeNull();
    expect(await bytes()).toEqual([0x61]);
    // The object URL is released by a timer, not right after the click.
    vi.runAllTimers();
    expect(URL.revokeObjectURL).toHaveBeenCalledWith('blob:1');
  });

  it.each([
    ['csv', 'utf-8', undefined, true],
    ['csv', 'utf-8', false, false],
    ['txt', 'utf-8', undefined, false],
    ['txt', 'utf-8', true, true],
    ['csv', 'utf-16', true, false],
  ])('of %s in %s with the flag %s is marked: %s', async (extension, charset, flag, isMarked) => {
    vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(() => {});
    File.save('a', 'file', extension, 'text/csv', charset, flag);
    // Without a flag only csv in utf-8 is marked. A flag overrides that for utf-8, while utf-16
    // stays unmarked even with true.
    expect(await bytes()).toEqual([...(isMarked ? BYTE_ORDER_MARK : []), 0x61]);
  });
});

describe('where links cannot download', () => {
  const download = Object.getOwnPropertyDescriptor(HTMLAnchorElement.prototype, 'download')!;
  beforeEach(() => {
    delete (HTMLAnchorElement.prototype as any).download;
  });
  afterEach(() => Object.defineProperty(HTMLAnchorElement.prototype, 'download', download));

  it('a window shows the whole text, or the file object', () => {
    // The opener is set beforehand, so that null afterwards shows it was cut off by the call.
    const opened = { opener: window };
    const open = vi.spyOn(window, 'open').mockReturnValue(opened as any);

    File.save('50 % #1\nä', 'file', 'txt', 'text/plain', 'utf-8');
    // An unencoded # would start a fragment and cut off the text, so it appears as %23 and the
    // percent sign as %25.
    expect(open).toHaveBeenLastCalledWith('data:text/plain;charset=utf-8,50%20%25%20%231%0A%C3%A4');
    expect(opened.opener).toBeNull();

    File.save(new Blob(['a']), 'file', 'png', 'image/png');
    expect(open).toHaveBeenLastCalledWith('blob:1');
  });

  it('tells when no window could be opened', () => {
    vi.spyOn(window, 'open').mockReturnValue(null);
    expect(() => File.save('a', 'file', 'txt', 'text/plain')).toThrow(
      'Could not download the file, please deactivate your pop-up blocker.',
    );
  });
});
