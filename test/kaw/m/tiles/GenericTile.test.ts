/*
 * Checks GenericTile, and ActionTile at the end, in four groups: how lines are shared out, how
 * states look, which presses are answered and which texts are read out. Most tests get their tile
 * from tiles.show(), which gives it the id t and the header Sales, and look up its parts by ids
 * that begin with it. After a setter they await the next rendering before they read the DOM; a
 * resize is read at once. tiles.record() logs each press as its action followed by the id of its
 * source.
 */
import { describe, expect, it, vi } from 'vitest';
import Log from '../../../../src/kaw/base/Log.ts';
import { ActionTile } from '../../../../src/kaw/m/ActionTile.ts';
import { Button } from '../../../../src/kaw/m/Button.ts';
import { FeedContent } from '../../../../src/kaw/m/FeedContent.ts';
import { FormattedText } from '../../../../src/kaw/m/FormattedText.ts';
import type { GenericTile } from '../../../../src/kaw/m/GenericTile.ts';
import { GenericTileBadge } from '../../../../src/kaw/m/GenericTileBadge.ts';
import { ImageContent } from '../../../../src/kaw/m/ImageContent.ts';
import { Link } from '../../../../src/kaw/m/Link.ts';
import { LinkTileContent } from '../../../../src/kaw/m/LinkTileContent.ts';
import URLHelper from '../../../../src/kaw/m/library/URLHelper.ts';
import { NumericContent } from '../../../../src/kaw/m/NumericContent.ts';
import { TileContent } from '../../../../src/kaw/m/TileContent.ts';
import type { Settings } from '../../../../src/kaw/ui/base/declared.ts';
import type { Control } from '../../../../src/kaw/ui/core/Control.ts';
import { DragInfo } from '../../../../src/kaw/ui/core/dnd/DragInfo.ts';
import ElementRegistry from '../../../../src/kaw/ui/core/ElementRegistry.ts';
import Parameters from '../../../../src/kaw/ui/core/theming/Parameters.ts';
import { JSONModel } from '../../../../src/kaw/ui/model/json/JSONModel.ts';
import { key, keyDown, keyUp, mouse, press, tap } from '../../../support/gestures.ts';
import { platform } from '../../../support/platform.ts';
import { byId, nextRendering, show } from '../../../support/testControls.ts';
import tiles from './tiles.ts';

type Tile = Settings<GenericTile>;

const ICON = { mode: 'IconMode', tileIcon: 'kaw-icon://add', backgroundColor: 'red' } as const;
/**
 * Both constants are spread into settings, so a key that follows them wins: ICON with the frame
 * type Auto, for example, is not flat.
 */
const FLAT_ICON = { ...ICON, frameType: 'TwoByHalf' } as const;

/**
 * The fixed id lets the tests find the footer as c-footer-text. It also means that a page can hold
 * only one such content at a time.
 */
const holding = (content?: Control) => new TileContent('c', { content, footer: 'Today' });
/**
 * Without a value colour the number adds no line for it to a label. It shares the id inner with
 * image(), so a test can ask for either in the same way.
 */
const number = () => new NumericContent('inner', { value: '5', valueColor: 'None' });
const image = () => new ImageContent('inner', { src: 'kaw-icon://add' });
const links = (count: number) =>
  Array.from({ length: count }, (_, index) => new LinkTileContent({ linkText: `Link ${index}` }));
/**
 * A text that is not rendered counts as 1. One that is there without a clamp would give 0, since
 * its value is then an empty string.
 */
const linesOf = (id: string) =>
  Number(byId(`${id}-inner`)?.style.getPropertyValue('-webkit-line-clamp') ?? 1);
const label = () => byId('t').getAttribute('aria-label');

tiles.usePage();

describe('room', () => {
  // Each row gives the lines of the title first without and then with a subheader. A plain tile
  // goes from 3 to 2, while a header of half height has 2 in both cases.
  it.each<[Tile, alone: number, withSubheader: number]>([
    [{}, 3, 2],
    [{ mode: 'HeaderMode' }, 5, 4],
    [{ mode: 'HeaderMode', frameType: 'OneByHalf' }, 2, 2],
    [{ mode: 'ActionMode', frameType: 'TwoByOne' }, 2, 1],
    [{ ...ICON, frameType: 'Auto' }, 4, 4],
    [FLAT_ICON, 2, 1],
    [{ ...ICON, frameType: 'TwoByOne' }, 5, 4],
    [{ mode: 'IconMode' }, 5, 4],
    [{ mode: 'IconMode', iconLoaded: false }, 4, 4],
  ])('gives the title of %j %i lines, and %i above a subheader', async (settings, ...expected) => {
    const tile = await tiles.show(settings);
    // This is read before the subheader is set, because the same tile is rendered again with it.
    const alone = linesOf('t-title');
    tile.setSubheader('North');
    await nextRendering();
    expect([alone, linesOf('t-title')]).toEqual(expected);
  });

  // The contents are made by functions, so that a control exists only in the test that uses it;
  // several rows use the same id.
  it.each<[Tile, () => Control | undefined, lines: number, shown: string]>([
    [{}, number, 3, 'content footer'],
    [{ mode: 'HeaderMode' }, number, 5, 'footer'],
    [{ frameType: 'OneByHalf' }, number, 1, 'content'],
    [{ frameType: 'OneByHalf' }, image, 2, 'footer'],
    [{ frameType: 'OneByHalf', subheader: 'North' }, image, 2, ''],
    [{ frameType: 'TwoByHalf' }, image, 1, 'content'],
    [{ frameType: 'TwoByHalf' }, () => undefined, 2, 'footer'],
    [{ state: 'Failed' }, number, 3, 'content'],
    [{ scope: 'Actions' }, number, 3, 'content'],
    [{ scope: 'Actions', state: 'Disabled' }, number, 3, 'content footer'],
  ])('shares %j between title, content and footer (%#)', async (settings, create, ...expected) => {
    await tiles.show({ ...settings, tileContent: holding(create()) });
    // A part that is not rendered gives null and is filtered out, so the string names only what is
    // in the DOM. In a tile of half height the number leaves the title one line, whereas the image
    // gives way and leaves it two.
    const shown = [byId('inner') && 'content', byId('c-footer-text') && 'footer'];
    expect([linesOf('t-title'), shown.filter(Boolean).join(' ')]).toEqual(expected);
  });

  // In the flat tile the length of appShortcut decides: with 11 characters it gets one line and
  // systemInfo two, with 12 it is the other way round. The larger tile has room for two each.
  it.each<[Tile, number, number]>([
    [{ frameType: 'TwoByHalf', appShortcut: 'x'.repeat(11), systemInfo: 'x'.repeat(12) }, 1, 2],
    [{ frameType: 'TwoByHalf', appShortcut: 'x'.repeat(12), systemInfo: 'x'.repeat(12) }, 2, 1],
    [{ frameType: 'TwoByOne', appShortcut: 'x', systemInfo: 'x' }, 2, 2],
  ])('limits the info texts of %j', async (settings, ...expected) => {
    await tiles.show({ ...settings, tileContent: holding(number()) });
    expect([linesOf('t-appShortcut'), linesOf('t-systemInfo')]).toEqual(expected);
    // The id of the wrapper has to be spelt just as the tile renders it.
    expect(byId('t-sytemInfoWrapper').contains(byId('t-systemInfo'))).toBe(true);
    const footerClass = byId('c-footer-text') ? 'appInfoWithFooter' : 'appInfoWithoutFooter';
    expect(byId('t-content').className).toBe(`kawMGTContent ${footerClass}`);
  });

  it('lays itself out for small phones as the window changes', async () => {
    const tile = await tiles.show();
    // Nothing is awaited between the resize and the reading, so the tile has to set its classes
    // within the resize itself.
    const classesAt = (width: number) => {
      platform.resize(width, 700);
      return ['kawMTileSmallPhone', 'kawMGTStretch'].map((name) => tiles.has('t', name));
    };
    // These widths lie on both sides of the limit: 374 is still small and 375 is not. For a
    // stretched tile the limit is between 600 and 601, and both classes come and go together.
    expect([classesAt(374), classesAt(375)]).toEqual([
      [true, false],
      [false, false],
    ]);
    tile.setFrameType('Stretch');
    expect([classesAt(600), classesAt(601)]).toEqual([
      [true, true],
      [false, false],
    ]);
  });

  it('counts the lines of an icon title that is over 100 pixels high', async () => {
    await tiles.show({ ...ICON, subheader: 'North' });
    expect(linesOf('t-subTitle')).toBe(2);
    // A height of 120 pixels at 40 for a line makes three lines, and it is over the 100 from which
    // the lines are counted.
    tiles.style('t-title', { height: '120px', lineHeight: '40px' });
    tiles.style('t', { width: '176px' });
    // The tile notices its new size only some time after the styles have changed, so the check is
    // repeated until the subheader is down to one line.
    await vi.waitFor(() => expect(linesOf('t-subTitle')).toBe(1));
    expect(tiles.has('t', 'kawMGTHeaderThreeLine')).toBe(true);
    platform.resize(600, 700);
    await nextRendering();
    // After the resize and a rendering the subheader has its two lines back and the class is gone.
    expect([linesOf('t-subTitle'), tiles.has('t', 'kawMGTHeaderThreeLine')]).toEqual([2, false]);
  });

  it('lets Tab reach only the links that are in sight', async () => {
    await tiles.show({ frameType: 'TwoByOne', linkTileContents: links(7) });
    const reachable = () => byId('t').querySelectorAll('a[tabindex="0"]').length;
    // Seven links are given but only six have room, so the last one is out of the tab order.
    expect(reachable()).toBe(6);
    tiles.style('t-title', { lineHeight: '17.5px' });
    // 35 pixels at 17.5 for a line are two lines of title, which leave room for four links. With
    // one line, at 17.5 pixels, there are five and the content gets its margin.
    tiles.style('t-hdr-text', { height: '35px' });
    platform.resize(360, 700);
    expect([reachable(), tiles.has('t-content', 'kawMGTFtrMarginTop')]).toEqual([4, false]);
    tiles.style('t-hdr-text', { height: '17.5px' });
    platform.resize(361, 700);
    expect([reachable(), tiles.has('t-content', 'kawMGTFtrMarginTop')]).toEqual([5, true]);
  });
});

describe('look', () => {
  it('follows its state, and so do its contents', async () => {
    const content = holding(number());
    const badge = new GenericTileBadge({ text: 'New' });
    const tile = await tiles.show({ state: 'Loading', tileContent: content, badge });
    expect(byId('t-overlay').querySelector('[aria-busy]')).not.toBeNull();
    expect(byId('t').querySelector('.kawMGTBadgeOnlyText .kawMGTBadgeOverlay')).not.toBeNull();
    // The content takes over Loading from the tile. In the Failed state below it is Loaded
    // instead, since there the tile itself shows the failure.
    expect(content.getState()).toBe('Loading');

    tile.setState('Failed');
    await nextRendering();
    expect([byId('t-failed-text').textContent, content.getState()]).toEqual([
      'Cannot load tile',
      'Loaded',
    ]);
    // This is the same colour that kawNegativeTextColor gives in the next test.
    expect(byId('t-warn-icon').style.color).toBe('rgb(168, 42, 34)');
    tile.setScope('Actions');
    await nextRendering();
    // The actions leave a failed tile its icon but not its text.
    expect([!!byId('t-failed-icon'), !!byId('t-failed-text')]).toEqual([true, false]);

    tile.setState('Disabled');
    await nextRendering();
    // The scope is still Actions here, but a disabled tile offers no button to remove it.
    expect([content.getDisabled(), byId('t-action-remove')]).toEqual([true, null]);
    tile.setState('Loaded');
    await nextRendering();
    expect([content.getDisabled(), byId('t-overlay')]).toEqual([false, null]);
  });

  it('shows an icon, a short badge or a placeholder on a colour', async () => {
    const tile = await tiles.show({ ...FLAT_ICON, backgroundColor: 'kawNegativeTextColor' });
    // A background colour may be the name of a theme parameter, which has to be resolved before it
    // gets into the style.
    expect(byId('t-icon').style.backgroundColor).toBe('rgb(168, 42, 34)');
    expect(byId('t-tileIcon').style.fontSize).toBe('1.25rem');
    tile.setTileBadge(' abcd ');
    await nextRendering();
    // The badge is trimmed and cut to three characters, and it takes the place of the icon.
    expect([byId('t-icon').textContent, byId('t-tileIcon')]).toEqual(['abc', null]);
    tile.setIconLoaded(false);
    await nextRendering();
    expect(byId('t').querySelectorAll('[class*="IconLoaded"] .kawMGTLoadingShimmer')).toHaveLength(
      1,
    );
  });

  it('renders once for each change, and leaves nothing behind', async () => {
    // a theme that comes late is a change of its own
    Parameters.get();
    // The count is taken before the tile exists and has to be the same at the end. A control that
    // the tile made for itself and did not destroy would show up as a difference.
    const before = ElementRegistry.size;
    const tile = await tiles.show({ tileContent: holding(image()), linkTileContents: links(1) });
    const rendered = vi.fn();
    tile.addEventDelegate({ onAfterRendering: rendered });
    // Each step sets several properties at once and may still cause only one rendering. Together
    // the steps bring in and take away images, buttons and texts for which the tile needs controls
    // of its own.
    const changes: Tile[] = [
      { subheader: 'North', headerImage: 'kaw-icon://add', scope: 'Actions', state: 'Loading' },
      { subheader: '', headerImage: 'a.png', ...FLAT_ICON, state: 'Failed', appShortcut: 'A' },
      { mode: 'LineMode', header: 'Costs', headerImage: '', scope: 'ActionMore', appShortcut: '' },
      { mode: 'ArticleMode', url: 'https://news.example/', state: 'Loaded', scope: 'Display' },
    ];
    for (const change of changes) {
      tile.applySettings(change);
      // Each rendering is awaited before the next step, because changes made together would share
      // one and the count would be too low.
      await nextRendering();
    }
    expect(rendered).toHaveBeenCalledTimes(changes.length);
    // The clone has never been shown, and its own copies of the contents have to go with it too.
    tile.clone().destroy();
    tile.destroy();
    expect(ElementRegistry.size).toBe(before);
  });

  // Four characters of 123.45 would end in the point, so that is dropped as well. A text shorter
  // than the limit, such as 1., stays as it is, and an empty one renders no element at all, which
  // gives undefined.
  it.each([
    ['123.45', 4, '123'],
    ['123.45', 5, '123.4'],
    ['1.', 4, '1.'],
    ['', 4, undefined],
  ])('cuts the value "%s" of a feed to %i characters', async (value, truncateValueTo, shown) => {
    await show(new FeedContent('f', { value, truncateValueTo }));
    expect(byId('f-value')?.textContent).toBe(shown);
  });

  it('is an anchor unless its URL is a script or it holds links', async () => {
    const tile = await tiles.show({ url: 'https://news.example/' });
    expect(byId('t').getAttribute('href')).toBe('https://news.example/');
    // The script URL is reported as an error, which is kept out of the output here.
    vi.spyOn(Log, 'error').mockImplementation(() => {});
    tile.setUrl('javascript:alert(1)');
    await nextRendering();
    expect(byId('t').localName).toBe('div');
    // The URL is a good one again, but the content now holds a link, and HTML allows no anchor
    // within an anchor. The tile therefore stays a div.
    tile.setUrl('https://news.example/').addTileContent(holding(new Link({ text: 'More' })));
    await nextRendering();
    expect(byId('t').localName).toBe('div');
  });
});

describe('presses', () => {
  // A tap on a tile with actions is reported with the more button as its source, even when it hits
  // the title. A tile that can only be removed ignores a tap anywhere but on its remove button.
  it.each<[Tile, target: string, string[]]>([
    [{}, 't-title', ['Press t']],
    [{ state: 'Disabled' }, 't-title', []],
    [{ scope: 'Actions' }, 't-title', ['Press t-action-more']],
    [{ scope: 'Actions' }, 't-action-more', ['Press t-action-more']],
    [{ scope: 'Actions', ...FLAT_ICON }, 't-action-more-img', ['More t-action-more']],
    [{ scope: 'ActionRemove' }, 't-title', []],
    [{ scope: 'ActionRemove' }, 't-action-remove-img', ['Remove t-action-remove-inner']],
    [{ scope: 'Actions', mode: 'LineMode' }, 't-action-remove', ['Remove t-action-remove-inner']],
  ])('answers a tap in %j on %s', async (settings, target, expected) => {
    const presses = tiles.record(await tiles.show(settings));
    tap(target);
    // The pressed look must be gone after the tap as well, whether or not the tap was answered.
    expect([presses, tiles.has('t', 'kawMGTPressActive')]).toEqual([expected, false]);
  });

  // Delete and Backspace remove a tile only where it offers removal, so they do nothing with the
  // scope ActionMore or in a disabled tile.
  it.each<[Tile, 'ENTER' | 'SPACE' | 'DELETE' | 'BACKSPACE', string[]]>([
    [{}, 'ENTER', ['Press t']],
    [{}, 'SPACE', ['Press t']],
    [{}, 'DELETE', []],
    [{ scope: 'ActionMore' }, 'DELETE', []],
    [{ scope: 'Actions' }, 'BACKSPACE', ['Remove t-action-remove-inner']],
    [{ scope: 'Actions', state: 'Disabled' }, 'DELETE', []],
  ])('answers in %j the key %s', async (settings, name, expected) => {
    const presses = tiles.record(await tiles.show(settings));
    key(name, 't');
    expect(presses).toEqual(expected);
  });

  it('passes over a key that was taken back, or did not stay on it', async () => {
    const tile = await tiles.show();
    const presses = tiles.record(tile);
    // The key is released here without having been pressed here, as when the focus arrives while a
    // key is held down.
    keyUp('ENTER', 't');

    tile.focus();
    keyDown('ENTER');
    expect(tiles.has('t-hover-overlay', 'kawMGTPressActive')).toBe(true);
    // Escape takes the press back while Enter is still down, so the release that follows fires
    // nothing.
    keyDown('ESCAPE');
    keyUp('ENTER');
    expect(tiles.has('t', 'kawMGTPressActive')).toBe(false);

    keyDown('SPACE');
    // The focus leaves between the pressing and the release of Space. The release then names its
    // target, as the tile is no longer the active element.
    byId('t').blur();
    keyUp('SPACE', 't');
    // The log has run through all three attempts and is still empty.
    expect([presses, tiles.has('t', 'kawMGTPressActive')]).toEqual([[], false]);
  });

  it('leaves presses to its buttons and links', async () => {
    // The replaced redirect keeps the test page in place and records where it would have led.
    const redirect = vi.spyOn(URLHelper, 'redirect').mockImplementation(() => {});
    const own: unknown[] = [];
    const entry = new LinkTileContent({
      linkText: 'Orders',
      // The handler logs whether Ctrl was held, so the press with ctrlKey appears as true in own.
      linkPress: (event) => own.push(event.getParameter('ctrlKey')),
    });
    const tile = await tiles.show({
      mode: 'ActionMode',
      actionButtons: new Button('yes', { text: 'Yes', press: () => own.push('yes') }),
      linkTileContents: entry,
      tileContent: holding(new Link('link', { text: 'More' })),
    });
    const presses = tiles.record(tile);
    press('yes-inner');
    key('ENTER', 'yes');
    press(entry._getLink(), { ctrlKey: true });
    press('link');
    key('ENTER', 'link');
    // The button answers both the click and Enter, which gives yes twice. None of the five presses
    // on inner controls gets to the tile.
    expect([own, presses]).toEqual([['yes', 'yes', true], []]);
    press('t-actionButtons');

    tile.setMode('ArticleMode').setUrl('https://news.example/');
    await nextRendering();
    press('t-navigateAction');
    // The press on the area around the buttons and the one on the navigate action make a single
    // tile press between them, and the URL is opened once.
    expect([redirect.mock.calls, presses]).toEqual([
      [['https://news.example/', true]],
      ['Press t'],
    ]);
  });

  it('shows the links that its data brings later', async () => {
    // The model is still empty when the tile is rendered, so both bindings have no value then. The
    // link has to pick up its text and target once the data is set.
    const linkTileContents = new LinkTileContent({ linkText: '{/text}', linkHref: '{/href}' });
    const model = new JSONModel({});
    const tile = await tiles.show({ linkTileContents, models: model });
    model.setData({ text: 'Orders', href: '#orders' });
    await nextRendering();
    const link = tile.getDomRef()!.querySelector('a')!;
    expect([link.textContent, link.getAttribute('href')]).toEqual(['Orders', '#orders']);
  });

  it('can be dragged by a configuration of its own, and does not stay pressed then', async () => {
    await tiles.show({ dragDropConfig: new DragInfo(), headerImage: 'kaw-icon://add' });
    const draggable = document.querySelectorAll('[draggable="true"]');
    // The header image must not be draggable by itself, as an image in a browser is; otherwise it
    // would be dragged instead of the tile.
    expect(Array.from(draggable, ({ id }) => id)).toEqual(['t']);
    mouse('mousedown', 't');
    // The tile must not cancel the start of the drag, although it has just handled the mousedown
    // as the beginning of a press.
    expect(mouse('dragstart', 't').defaultPrevented).toBe(false);
    // No mouseup follows when a drag ends, so the pressed look has to go without one.
    mouse('dragend', 't');
    expect(tiles.has('t', 'kawMGTPressActive')).toBe(false);
  });

  it('brings the more button of a flat icon tile into sight for Tab', async () => {
    await tiles.show({ ...FLAT_ICON, scope: 'ActionMore', subheader: 'North' });
    const more = byId('t-action-more');
    // The label puts header and subheader before the text of the button, since several tiles on a
    // page may each have such a button.
    expect([more.getAttribute('aria-label'), more.tabIndex]).toEqual([
      'Sales North More actions',
      0,
    ]);
    // Tab on the tile makes the button visible before the focus moves there, and Tab on the button
    // hides it again.
    key('TAB', 't');
    expect(more.classList.contains('kawMGTVisible')).toBe(true);
    key('TAB', more);
    expect(more.classList.contains('kawMGTVisible')).toBe(false);
  });
});

describe('texts', () => {
  // The parts of a label are put on lines of their own. A header tile that is loading keeps an
  // empty line for its missing subheader. An ariaLabel comes before the text of a tile with
  // actions, but in a disabled one only the kind of tile follows it.
  it.each<[Tile, string]>([
    [{ subheader: 'North', additionalTooltip: 'Net' }, 'Sales\nNorth\n5\nToday\nNet\nTile'],
    [
      { mode: 'HeaderMode', state: 'Loading', frameType: 'TwoByOne' },
      'Sales\n\nLoading\nWide tile',
    ],
    [{ scope: 'Actions', ariaLabel: 'Mine' }, 'Mine Actions available. Sales\nTile'],
    [{ scope: 'ActionMore', frameType: 'Stretch' }, 'Sales'],
    [{ state: 'Disabled', ariaLabel: 'Mine' }, 'Mine\nTile'],
    [{ mode: 'LineMode' }, 'Sales\nLine tile'],
    [{ mode: 'LineMode', url: 'https://news.example/' }, 'Sales\nLink'],
  ])('labels %j', async (settings, expected) => {
    // Every tile here holds the same number and footer, yet only the first expected label reads
    // them out.
    await tiles.show({ ...settings, tileContent: holding(number()) });
    expect(label()).toBe(expected);
  });

  it('tells the number that has come since it was rendered', async () => {
    const model = new JSONModel({ count: '1' });
    const content = new NumericContent({ value: '{/count}', valueColor: 'None' });
    const tile = await tiles.show({ models: model, tileContent: holding(content) });
    model.setProperty('/count', '2');
    await nextRendering();
    // The label is read after the tile has got the focus, which is when a screen reader would
    // speak it. By then it has to tell 2, though the tile was first rendered with 1.
    tile.focus();
    expect(label()).toBe('Sales\n2\nToday\nTile');
  });

  it('has one tooltip under the mouse: its own, else what is cut off', async () => {
    const tile = await tiles.show({ tileContent: holding(number().setTooltip('Orders')) });
    const hover = () => {
      // With the body as related target the events look like the mouse entering the tile from
      // outside and leaving it again. The title is read in between, because it is there only while
      // the mouse is.
      mouse('mouseover', 't', { relatedTarget: document.body });
      const { title } = byId('t');
      mouse('mouseout', 't', { relatedTarget: document.body });
      return title;
    };
    // A height of 60 pixels at 20 for a line is exactly the three lines that the title may have,
    // so nothing is cut off. At 19 it needs more than three, and the full header becomes the
    // tooltip.
    tiles.style('t-title-inner', { lineHeight: '20px', height: '60px' });
    // The tooltip of the number, Orders, must not turn up as a title or label of an element within
    // the tile.
    expect([hover(), byId('t').querySelector('[title], [aria-label]')]).toEqual(['', null]);
    tiles.style('t-title-inner', { lineHeight: '19px' });
    expect([hover(), byId('t').title]).toEqual(['Sales', '']);

    tile.setTooltip('All sales');
    await nextRendering();
    // A tooltip of its own is also given to screen readers, through the element that
    // aria-describedby names.
    const description = byId(byId('t').getAttribute('aria-describedby')!);
    expect([hover(), description.textContent]).toEqual(['All sales', 'All sales']);
  });

  it('puts the priority of an action tile in place of the subheader, and reads its text', async () => {
    const tile = new ActionTile('t', {
      header: 'Leave',
      subheader: 'Ann',
      priority: 'High',
      priorityText: 'Urgent',
      headerImage: 'kaw-icon://add',
      enableIconFrame: true,
      tileContent: holding(new FormattedText('text', { htmlText: '<em>3</em> days' })),
    }).addStyleClass('mine');
    await show(tile);
    // The priority text Urgent stands where the subheader Ann would be, and the label reads the
    // formatted text without its markup.
    expect([label(), linesOf('t-title')]).toEqual(['Leave\nUrgent\n3 days\nToday\nWide tile', 2]);
    // The header image goes into the icon frame, so the usual image element is missing. The style
    // class of the tile is handed on to the formatted text.
    expect([byId('t-subTitle'), byId('t-icon-image'), tiles.has('text', 'mine')]).toEqual([
      null,
      null,
      true,
    ]);
    tile.setHeaderImage('kaw-icon://error');
    await nextRendering();
    // The frame has to take up a header image that is set later.
    expect(tile._getIconFrame().getSrc()).toBe('kaw-icon://error');
  });
});
