/*
 * Renders message and progress controls through show and compares their DOM, accessibility texts
 * and logged warnings with what their settings call for. Each test begins with startPage and an
 * empty warnings array, which collects the text of each logged warning, so a test can assert
 * silence as well as a complaint. Where a setter changes the rendered structure, the test awaits
 * nextRendering before it reads the DOM again. Replaced functions such as the box measurement and
 * the theme lookup are restored after each test, so no fixed size or theme reaches the next one.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import Log from '../../../src/kaw/base/Log.ts';
import { BusyIndicator } from '../../../src/kaw/m/BusyIndicator.ts';
import { IllustratedMessage } from '../../../src/kaw/m/IllustratedMessage.ts';
import IllustratedMessageType from '../../../src/kaw/m/IllustratedMessageType.ts';
import IllustrationPool from '../../../src/kaw/m/IllustrationPool.ts';
import { Link } from '../../../src/kaw/m/Link.ts';
import { MessageStrip } from '../../../src/kaw/m/MessageStrip.ts';
import { ProgressIndicator } from '../../../src/kaw/m/ProgressIndicator.ts';
import type { Settings } from '../../../src/kaw/ui/base/declared.ts';
import Theming from '../../../src/kaw/ui/core/Theming.ts';
import Geometry from '../../../src/kaw/ui/dom/Geometry.ts';
import { JSONModel } from '../../../src/kaw/ui/model/json/JSONModel.ts';
import { press } from '../../support/gestures.ts';
import { platform } from '../../support/platform.ts';
import { byId, nextRendering, show, startPage } from '../../support/testControls.ts';

let warnings: string[];

beforeEach(() => {
  startPage();
  warnings = [];
  // Takes the place of the real logger, so nothing is printed. Just the first argument is kept,
  // and void drops the new length that push returns.
  vi.spyOn(Log, 'warning').mockImplementation((text) => void warnings.push(text));
});
afterEach(() => vi.restoreAllMocks());

describe('IllustratedMessage', () => {
  // Reads the reference anew at each call, because a changed type or source swaps the picture. The
  // slice removes the leading # of the href.
  const symbolId = () => byId('m').querySelector('use')!.getAttribute('href')!.slice(1);
  // A reference alone proves little: the symbol it points to must also be in the page and have
  // content, otherwise the message would show an empty area.
  const isDrawn = () =>
    byId(symbolId())?.localName === 'symbol' && byId(symbolId()).children.length > 0;

  // The network answers are in place before the set is registered, so a request sent during
  // registration already finds them. A file that is not listed has no answer here, which is how a
  // test makes a set with gaps.
  function registerSet(setFamily: string, metadata: object, files: string[]): void {
    platform.network.answer(`/${setFamily}/metadata.json`, { json: metadata });
    for (const file of files) {
      platform.network.answer(`/${setFamily}/${file}.svg`, '<svg viewBox="0 0 1 1"><g/></svg>');
    }
    IllustrationPool.registerIllustrationSet({ setFamily, setURI: `/${setFamily}` });
  }

  // Each row gives settings, the measured box and the picture expected for them. Width picks the
  // size: 0 gives Spot, 250 Dot, 500 Dialog, 651 Scene. With vertical responsiveness a height of
  // 120 brings the 651 wide box down to Dot, while a height of 0 does not count and leaves 500 at
  // Dialog. An explicit illustrationSize beats the measurement, a source without a set name means
  // kawIllus, and the last two rows show types that are drawn with the picture of another name.
  it.each<[Settings<IllustratedMessage>, [number, number], string]>([
    [{}, [0, 0], 'Spot-NoData'],
    [{ illustrationType: 'kawIllus-NoEntries' }, [250, 900], 'Dot-NoEntries'],
    [{ illustrationType: 'kawIllus-ErrorScreen' }, [651, 120], 'Scene-ErrorScreen'],
    [{ enableVerticalResponsiveness: true }, [651, 120], 'Dot-NoData'],
    [{ enableVerticalResponsiveness: true }, [500, 0], 'Dialog-NoData'],
    [
      { src: 'kaw-illustration://AddColumn', illustrationSize: 'Dialog' },
      [100, 100],
      'Dialog-AddColumn',
    ],
    [{ src: 'kaw-illustration://kawIllus/SimpleError' }, [100, 100], 'Dot-SimpleError'],
    [{ illustrationType: 'kawIllus-UnableToLoad' }, [500, 500], 'Dialog-ErrorScreen'],
    [{ illustrationType: 'kawIllus-SuccessScreen' }, [0, 0], 'Spot-SimpleCheckMark'],
  ])('%j in %j draws %s', async (settings, [width, height], expected) => {
    // Must be replaced before show, since the picture is chosen from the box while the message is
    // being set up.
    vi.spyOn(Geometry, 'boxOf').mockReturnValue({ x: 0, y: 0, width, height });
    await show(new IllustratedMessage('m', settings));
    expect([symbolId(), isDrawn(), warnings]).toEqual([`kawIllus-${expected}`, true, []]);
  });

  it('has a picture for every type of the standard set', async () => {
    const message = new IllustratedMessage('m');
    await show(message);
    for (const type of Object.values(IllustratedMessageType)) {
      message.setIllustrationType(type);
      await nextRendering();
      // The type is passed as the message of the assertion, so a failure in this loop names the
      // picture that is missing.
      expect([isDrawn(), warnings], type).toEqual([true, []]);
    }
  });

  it('has the texts of its type unless it has its own, or is to have none', async () => {
    const message = new IllustratedMessage('m', {
      description: '<em>Later</em>',
      enableFormattedText: true,
    });
    await show(message);
    // The title is the default of the type and the description is the message's own, joined into
    // one sentence without its markup.
    expect(message.getAccessibilityInfo().description).toBe('No data. Later');
    expect(byId(byId('m-illustration').getAttribute('aria-labelledby')!).textContent).toBe(
      'No data',
    );

    // An empty description would normally bring back the default text. With the defaults switched
    // off too, there is no caption left, and the illustration must not refer to one, so just the
    // added label id remains.
    message
      .setDescription('')
      .setEnableDefaultTitleAndDescription(false)
      .addIllustrationAriaLabelledBy('other');
    await nextRendering();
    expect([
      byId('m').querySelector('figcaption'),
      byId('m-illustration').getAttribute('aria-labelledby'),
    ]).toEqual([null, 'other']);
  });

  it('keeps its picture for a source that is no illustration', async () => {
    const message = new IllustratedMessage('m');
    await show(message);
    message.setSrc('https://example.org/a.svg');
    await nextRendering();
    // The picture from before the bad source stays, and exactly one warning tells of it.
    expect([symbolId(), warnings]).toEqual([
      'kawIllus-Spot-NoData',
      [expect.stringMatching(/^Invalid pattern/)],
    ]);
  });

  it('falls back to larger pictures, and gives up once', async () => {
    registerSet('sparse', {}, ['sparse-Scene-Tools']);
    const message = new IllustratedMessage('m', { illustrationType: 'sparse-Tools' });
    await show(message);
    // Spot is wanted, but the set has just a Scene file, so the search goes up through the sizes
    // and logs two warnings on its way. The splice empties the array, so that the next step counts
    // from zero.
    expect([symbolId(), isDrawn(), warnings.splice(0).length]).toEqual([
      'sparse-Scene-Tools',
      true,
      2,
    ]);

    message.setIllustrationType('kawIllus-Unknown');
    await nextRendering();
    // An unrelated change forces another rendering. The search for the unknown type must not start
    // again, which is why a single final warning is expected after the first two.
    message.setTitle('Again');
    await nextRendering();
    expect(warnings.slice(2)).toEqual([
      'No larger fallback asset available, no SVG will be displayed.',
    ]);
  });

  it("takes the variant of the theme's collection", async () => {
    const collections = [{ prefix: 'v5/hc/', mappings: { Tools: 'Hammer' } }];
    // The one file answered lies under the prefix of the collection and has the mapped name,
    // Hammer for Tools. If theme or mapping were ignored, nothing could be drawn. The prefix
    // belongs to the path and is not part of the symbol id.
    registerSet('themed', { symbols: ['Tools'], collections }, ['v5/hc/themed-Spot-Hammer']);
    vi.spyOn(Theming, 'getTheme').mockReturnValue('kaw_pellam_hcb');
    await show(new IllustratedMessage('m', { src: 'kaw-illustration://themed/Tools' }));
    expect([symbolId(), isDrawn(), warnings]).toEqual(['themed-Spot-Hammer', true, []]);
  });
});

describe('MessageStrip', () => {
  it('shows its text as markup only where asked to, before its link', async () => {
    const strip = new MessageStrip('s', {
      text: '<em>Late</em> ',
      type: 'None',
      showIcon: true,
      link: new Link({ text: 'Why?' }),
    });
    await show(strip);
    // The type None is announced as Information, and one warning has been logged. The tags appear
    // as literal text until formatted text is enabled.
    expect([byId('s').textContent, warnings.length]).toEqual(['Information<em>Late</em> Why?', 1]);
    strip.setEnableFormattedText(true).setType('Error');
    await nextRendering();
    expect(byId('s').textContent).toBe('Error messageLate Why?');
  });

  it('closes by its button, also where nothing moves', async () => {
    const close = vi.fn();
    await show(new MessageStrip('s', { showCloseButton: true, close }));
    press(byId('s').querySelector('.kawMMsgStripCloseButton'));
    // The event is expected at once, but the strip leaves the page with the next rendering.
    expect(close).toHaveBeenCalledOnce();
    await nextRendering();
    expect(byId('s')).toBeNull();
  });
});

describe('BusyIndicator', () => {
  it('shows its dots or its icon, and its text while it has one', async () => {
    const indicator = new BusyIndicator('b', { text: 'Loading' });
    const parts = () => [...byId('b').children].map(({ id }) => id);
    await show(indicator);
    expect(parts()).toEqual(['b-busy-area', 'b-label']);
    indicator.setText('').setCustomIcon('kaw-icon://pending');
    await nextRendering();
    expect(parts()).toEqual(['b-icon']);
  });
});

describe('ProgressIndicator', () => {
  it.each([
    ['42.5', 42.5, undefined],
    [150, 100, 'is not correct! Setting the percentValue to 100'],
    [-3, 0, 'is not correct! Setting the percentValue to 0'],
    ['abc', 20, 'is not a valid number! The provided value will not be set!'],
  ])('takes %j as %d', async (value, percent, warning) => {
    const indicator = new ProgressIndicator('p', { percentValue: 20 });
    await show(indicator);
    indicator.setPercentValue(value);
    // Reads the attribute without waiting for a rendering, so the setter has to update the DOM
    // itself. The split cuts off the start of the warning up to the first closing bracket; where
    // nothing was logged, both sides are undefined.
    expect([byId('p').getAttribute('aria-valuenow'), warnings[0]?.split(') ')[1]]).toEqual([
      String(percent),
      warning,
    ]);
  });

  it.each(['', 'n/a'])('does not keep the value of the former record where data has %j', (fill) => {
    const model = new JSONModel({ fill: 40 });
    const indicator = new ProgressIndicator({ percentValue: '{/fill}', models: model });
    // The former record had 40. Data that is no number must lead to 0, or the indicator would show
    // the progress of a different record.
    model.setData({ fill });
    expect(indicator.getPercentValue()).toBe(0);
    model.setData({ fill: 60 });
    expect(indicator.getPercentValue()).toBe(60);
  });

  it('moves its bar for as long as the change is large, and is neutral while disabled', async () => {
    const indicator = new ProgressIndicator('p', {
      percentValue: 20,
      state: 'Error',
      displayValue: 'Late',
    });
    // The duration grows with the distance at 20 ms a point: from 20 to 70 is 50 points and
    // 1000ms, from 70 to 60 is 10 points and 200ms.
    const bar = () => [
      byId('p-bar').className,
      byId('p-bar').style.getPropertyValue('transition-duration'),
    ];
    await show(indicator.setPercentValue(70));
    // The display value stands in the DOM twice, hence the doubled text.
    expect([bar(), byId('p').textContent]).toEqual([
      ['kawMPIBar kawMPIBarNegative', '1000ms'],
      'LateLate',
    ]);
    indicator.setPercentValue(60).setEnabled(false);
    await nextRendering();
    // The state is still Error here; being disabled overrides its colour.
    expect(bar()).toEqual(['kawMPIBar kawMPIBarNeutral', '200ms']);
  });

  it('shows a text that is cut off in a popover, until that is closed', async () => {
    const indicator = new ProgressIndicator('p', { displayValue: 'Far behind' });
    await show(indicator);
    press('p');
    expect(byId('p-popover')).toBeNull();

    // Fakes a text wider than its element. The property sits on this very element, so it would be
    // lost if a rendering replaced the element before the press.
    Object.defineProperty(byId('p-textRight'), 'scrollWidth', { value: 999 });
    press('p');
    await nextRendering();
    expect(byId('p-popover').textContent).toContain('Far behind');
    press(indicator._getPopover().getContent()[1]);
    await nextRendering();
    expect(indicator._getPopover().isOpen()).toBe(false);
  });
});
