/*
 * Checks pictures at three levels: the control on a rendered page, the helper that decides whether
 * to reuse or replace a picture control, and the function that puts a version parameter into an
 * address. A path that a test has not announced to the network counts as a failed load.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import Log from '../../../src/kaw/base/Log.ts';
import { Image } from '../../../src/kaw/m/Image.ts';
import ImageHelper from '../../../src/kaw/m/ImageHelper.ts';
import getCacheBustedUrl from '../../../src/kaw/m/imageUtils/getCacheBustedUrl.ts';
import { Text } from '../../../src/kaw/m/Text.ts';
import { platform } from '../../support/platform.ts';
import { byId, nextRendering, show, startPage } from '../../support/testControls.ts';

beforeEach(startPage);
afterEach(() => vi.restoreAllMocks());

describe('Image', () => {
  it.each(['Image', 'Background'] as const)(
    'tells once what came of each source: %s',
    async (mode) => {
      platform.network.answer('/there.png', 'picture');
      const heard: string[] = [];
      const image = new Image({
        mode,
        src: '/there.png',
        load: () => heard.push('load'),
        error: () => heard.push('error'),
      });
      await show(image);
      // A new width renders the image again with the same source, which must not report a second
      // load.
      image.setWidth('1px');
      await nextRendering();
      image.setSrc('/gone.png');
      await nextRendering();
      expect(heard).toEqual(['load', 'error']);
    },
  );

  it('lets no value add styles of its own', async () => {
    // The value would close the url() and begin a declaration of its own if it went into the style
    // as plain text.
    const src = 'a.png"); position: fixed; x: url("';
    await show(new Image('i', { mode: 'Background', src, backgroundSize: 'cover; top: 0' }));
    expect([byId('i').style.position, byId('i').style.top]).toEqual(['', '']);
  });
});

describe('ImageHelper', () => {
  it('keeps a control for as long as its source stays', () => {
    const parent = new Text();
    const src = 'kaw-icon://add';
    const icon = ImageHelper.getImageControl('i', null, parent, { src, tooltip: 'one' }, [
      'a',
      'b',
    ]);
    // The two class lists overlap in "a", which must stay, so removing has to come before adding.
    // The braces in the tooltip are kept as text and not taken for a binding.
    const same = ImageHelper.getImageControl(
      'i',
      icon,
      parent,
      { src, tooltip: '{two}' },
      ['a'],
      ['a', 'b'],
    );
    expect(same).toBe(icon);
    expect([icon.getTooltip(), icon.aCustomStyleClasses]).toEqual(['{two}', ['a']]);

    const image = ImageHelper.getImageControl('i', icon, parent, {
      src: '{a}.png',
      useIconTooltip: false,
    });
    expect([icon.isDestroyed(), image.isA('kaw.m.Image'), image.getSrc()]).toEqual([
      true,
      true,
      '{a}.png',
    ]);
    expect(image.getParent()).toBe(parent);
  });
});

describe('getCacheBustedUrl', () => {
  // A relative path is resolved against the page, an existing v is replaced where it stands, and
  // data and blob addresses stay as they are. What cannot be parsed comes back unchanged, with one
  // logged error.
  it.each([
    ['img/a.png', 'https://cards.example/img/a.png?v=2'],
    ['https://x.example/a?v=1&w=3', 'https://x.example/a?v=2&w=3'],
    ['data:image/png;base64,AAAA', 'data:image/png;base64,AAAA'],
    ['blob:https://cards.example/1', 'blob:https://cards.example/1'],
    ['https://', 'https://'],
  ])('%s → %s', (sUrl, expected) => {
    const error = vi.spyOn(Log, 'error').mockImplementation(() => {});
    expect(getCacheBustedUrl({ sUrl, sParamName: 'v', sParamValue: '2' })).toBe(expected);
    expect(error).toHaveBeenCalledTimes(sUrl === 'https://' ? 1 : 0);
  });
});
