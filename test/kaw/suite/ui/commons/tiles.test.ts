/*
 * Tests for the tiles and tile contents of the commons library, from info, number and launch tiles
 * to the large tile with two areas. A test shows a control, mostly under the id 'tile', changes it
 * through setters or a model, waits for a flush and compares texts, titles and classes of its
 * parts. The control shown last is remembered in a shared variable and destroyed after the test. A
 * test that needs the same id twice has to destroy the first control itself.
 */
import { afterEach, expect, it } from 'vitest';
import Localization from '../../../../../src/kaw/base/i18n/Localization.ts';
import { GenericTile as MobileTile } from '../../../../../src/kaw/m/GenericTile.ts';
import { NewsContent as MobileNews } from '../../../../../src/kaw/m/NewsContent.ts';
import { Text } from '../../../../../src/kaw/m/Text.ts';
import { TileContent as MobileContent } from '../../../../../src/kaw/m/TileContent.ts';
import { ChartTile } from '../../../../../src/kaw/suite/ui/commons/ChartTile.ts';
import { GenericTile } from '../../../../../src/kaw/suite/ui/commons/GenericTile.ts';
import { GenericTile2X2 } from '../../../../../src/kaw/suite/ui/commons/GenericTile2X2.ts';
import { InfoTile } from '../../../../../src/kaw/suite/ui/commons/InfoTile.ts';
import { KpiTile } from '../../../../../src/kaw/suite/ui/commons/KpiTile.ts';
import { LaunchTile } from '../../../../../src/kaw/suite/ui/commons/LaunchTile.ts';
import { MonitoringContent } from '../../../../../src/kaw/suite/ui/commons/MonitoringContent.ts';
import { MonitoringTile } from '../../../../../src/kaw/suite/ui/commons/MonitoringTile.ts';
import { NewsContent } from '../../../../../src/kaw/suite/ui/commons/NewsContent.ts';
import { NumericTile } from '../../../../../src/kaw/suite/ui/commons/NumericTile.ts';
import { TileContent2X2 } from '../../../../../src/kaw/suite/ui/commons/TileContent2X2.ts';
import type { Control } from '../../../../../src/kaw/ui/core/Control.ts';
import { Element as ControlElement } from '../../../../../src/kaw/ui/core/Element.ts';
import { JSONModel } from '../../../../../src/kaw/ui/model/json/JSONModel.ts';
import { key, press } from '../../../../support/gestures.ts';
import { platform } from '../../../../support/platform.ts';
import { defineChartLibrary } from '../../../ui/integration/controls/chartLibrary.ts';

let shown: Control | undefined;

/**
 * Remembers just the latest control, so a second call within a test leaves the earlier one to that
 * test.
 */
async function show<Shown extends Control>(control: Shown): Promise<Shown> {
  shown = control.placeAt('content');
  await platform.flush();
  return control;
}

/**
 * Null where the part is not rendered, which several tests check for.
 */
const part = (suffix: string) => document.getElementById(`tile-${suffix}`);

afterEach(() => {
  shown?.destroy();
  // One test below forces right-to-left; null takes that back for the tests that follow.
  Localization.setRTL(null);
});

it('shows an info tile in each state, and answers mouse and keys', async () => {
  let presses = 0;
  const tile = new InfoTile('tile', {
    title: 'Old',
    description: 'of today',
    footer: 'Q1',
    content: new Text({ text: 'content' }),
    press: () => presses++,
  });
  await show(tile);
  for (const state of ['Loading', 'Loaded', 'Failed', 'Disabled'] as const) {
    tile.setState(state).setTitle(`In ${state}`);
    await platform.flush();
    const text = tile.getDomRef()!.textContent;
    // The failure text appears in one of the four states, between content and footer.
    const failure = state === 'Failed' ? 'Cannot load tile' : '';
    expect(text).toBe(`In ${state}of todaycontent${failure}Q1`);
    expect(tile.getTitle()).toBe(`In ${state}`);
  }
  // The loop has left the tile in the state Disabled, where it still answers: one press of the
  // mouse and two keys make 3.
  press(tile);
  key('ENTER', tile);
  key('SPACE', tile);
  expect(presses).toBe(3);
});

it('draws a chart only when it is loaded, with its unit behind the description', async () => {
  const content = new MonitoringContent({ value: '7' });
  const tile = await show(new ChartTile('tile', { unit: 'EUR', size: 'S', content }));
  // No state was given, and the content stays out of the page until the tile is Loaded. With no
  // description either, the unit stands alone in its brackets.
  expect(part('content')!.childElementCount).toBe(0);
  expect(part('description-text')!.textContent).toBe('(EUR)');
  expect(part('description-text')!.title).toBe('(EUR)');

  tile.setDescription('Sales').setState('Loaded');
  await platform.flush();
  expect(part('content')!.contains(content.getDomRef())).toBe(true);
  // The content was created without a size and takes over the one of the tile.
  expect(content.getSize()).toBe('S');
  expect(part('description-text')!.title).toBe('Sales (EUR)');
});

it('keeps the values of number tiles in their contents, also bound ones', async () => {
  const model = new JSONModel({ value: '12', color: 'Good', state: 'Loaded' });
  // Shared by both number tiles, which are bound to the same model one after the other.
  const settings = { models: model, value: '{/value}', state: '{/state}', footer: 'Q1' } as const;
  const numeric = new NumericTile('tile', {
    ...settings,
    valueColor: '{/color}',
    indicator: 'Up',
    scale: 'M',
    unit: 'EUR',
  });
  await show(numeric);
  // Replaces all the data at once, so value, colour and state must each get from the tile to its
  // inner content or its own parts.
  model.setData({ value: '13', color: 'Error', state: 'Failed' });
  await platform.flush();
  const content = numeric.getContent()!;
  expect(content.getMetadata().getName()).toBe('kaw.m.NumericContent');
  // Value and scale are text; the indicator adds none.
  expect(content.getDomRef()!.textContent).toBe('13M');
  expect(part('numeric-tile-cnt-value')!.classList).toContain('Error');
  expect(part('failed')).not.toBeNull();
  expect(part('footer')!.textContent).toBe('EUR, Q1');
  expect(part('footer')!.title).toBe('EUR, Q1');
  Localization.setRTL(true);
  await platform.flush();
  // The footer is put together during rendering, so the tile is rendered anew once the direction
  // has changed.
  numeric.invalidate();
  await platform.flush();
  // Right to left, unit and footer change places, and the comma goes with the unit.
  expect(part('footer')!.textContent).toBe('Q1 ,EUR');
  // Frees the id 'tile' for the next control, which would otherwise meet one that is still in use.
  numeric.destroy();

  const monitoring = new MonitoringTile('tile', {
    ...settings,
    iconSrc: 'kaw-icon://add',
    footerColor: 'Negative',
  });
  await show(monitoring);
  // The model already holds the changed data, so this tile starts with 13 and Failed.
  expect(part('monitoring-tile-cnt-value')!.textContent).toBe('13');
  expect(part('footer-text')!.className).toContain('Negative');
  expect(part('monitoring-tile-cnt-icon')).not.toBeNull();
  expect([monitoring.getState(), monitoring.getIconSrc()]).toEqual(['Failed', 'kaw-icon://add']);
});

it.each([MonitoringTile, NumericTile])('copies a tile with all that it keeps', async (Tile) => {
  const countElements = () => ControlElement.registry.size;
  // Taken before the first tile exists, to compare with at the end.
  const before = countElements();
  const original = new Tile({ title: 'Title', value: '12', scale: 'k', state: 'Loaded' });
  // Only the copy is rendered; the tile it comes from has to hand over its values without ever
  // having been shown.
  const copy = original.clone() as typeof original;
  await show(copy);
  expect(copy.getDomRef()!.textContent).toBe('Title12k');
  // Each tile needs an inner content of its own, or this value would show up in the first tile
  // too.
  copy.setValue('13');
  await platform.flush();
  expect(copy.getDomRef()!.textContent).toBe('Title13k');
  expect(original.getValue()).toBe('12');

  original.destroy();
  copy.destroy();
  // Both tiles must take their inner contents with them. The copy is destroyed once more after the
  // test, which has to do no harm.
  expect(countElements()).toBe(before);
});

it.each([
  ['123.4', '123'],
  ['1234,5', '1234'],
  ['12,5', '12,5'],
  ['1,234', '1,234'],
  ['', '0'],
])('shows the value %s without decimals that have no room', async (value, expected) => {
  // The value is cut at a separator and not in the middle of digits: '123.4' loses '.4' and
  // '1234,5' loses ',5', while '12,5' and '1,234' stay whole. An empty value is written as 0.
  await show(new MonitoringContent('tile', { value, animateTextChange: false, state: 'Loading' }));
  expect(part('value')!.textContent).toBe(expected);
  // Without animation the element is not faded, even while it is loading.
  expect(document.getElementById('tile')!.style.opacity).toBe('');
});

it('shows that a loaded number is being loaded again', async () => {
  const tile = await show(new NumericTile('tile', { value: '12' }));
  // A number tile that is given no state counts as loaded from the start.
  expect(tile.getDomRef()!.classList).toContain('Loaded');
  tile.setState('Loading').setSize('S');
  await platform.flush();
  expect([...tile.getDomRef()!.classList]).toEqual(expect.arrayContaining(['Loading', 'S']));
});

it('writes a key figure with its unit, and one tooltip at most', async () => {
  const tile = new KpiTile('tile', { value: '7', valueScale: 'k', valueUnit: 'EUR' });
  await show(tile.setDescription('<b>').setValueStatus('Critical'));
  // Scale and unit are joined to the value and the description by a comma. The description looks
  // like markup but must arrive as plain text.
  expect([part('value')!.title, part('desc')!.title]).toEqual(['7, k', 'EUR, <b>']);
  expect(part('value')!.className).toContain('kawSuiteKTileStatusCritical');
  tile.setTooltip('All');
  await platform.flush();
  // A tooltip for the whole tile takes away the titles inside, so that two never compete.
  expect(tile.getDomRef()!.querySelector('[title]')).toBeNull();
});

it('launches with its current link, and shows an icon that comes later', async () => {
  const pressed: unknown[] = [];
  const tile = new LaunchTile('tile', { title: 'Shop', icon: 'kaw-icon://add', link: '/a' });
  tile.attachPress((event) => pressed.push(event.getParameter('link')));
  await show(tile);
  press(tile);
  // The icon is removed and set again before any rendering. Given to a setter, the braces are part
  // of the address and not a binding.
  tile.setLink('/b').setIcon('').setIcon('{picture}.png');
  await platform.flush();
  key('ENTER', tile);
  // The event carries the link that the tile has at the time of the press.
  expect(pressed).toEqual(['/a', '/b']);
  expect(tile.getIcon()).toBe('{picture}.png');
  expect(part('img')?.tagName).toBe('IMG');
  expect(tile.getDomRef()!.getAttribute('aria-label')).toBe('Open Shop');
});

it('launches without the icon of the link that it has stood for before', async () => {
  const model = new JSONModel({ icon: 'kaw-icon://add' });
  const tile = new LaunchTile('tile', { icon: '{/icon}', models: model });
  await show(tile);
  model.setProperty('/icon', '');
  await platform.flush();
  // An empty icon from the model must remove the earlier one, both as a property and from the
  // page.
  expect([tile.getIcon(), part('img')]).toEqual([null, null]);
});

it('has one tooltip for an area of a large tile, and no tab stop in a disabled one', async () => {
  const news = new NewsContent({ contentText: 'News', tooltip: 'Tip' });
  const [first, second] = [
    new TileContent2X2('tile-first', { unit: 'EUR', content: news }),
    new TileContent2X2('tile-second', {
      tooltip: 'Own',
      content: new MonitoringContent({ tooltip: 'Inner', value: '1' }),
    }),
  ];
  const tile = new GenericTile2X2('tile', { subheader: 'Sub', tileContent: [first, second] });
  await show(tile);
  // The first area has no tooltip of its own, so it gathers those of its content and its unit, one
  // on each line. The titles inside are then dropped.
  expect(part('first')!.title).toBe('Tip\nEUR');
  expect(part('first')!.querySelector('[title]')).toBeNull();
  expect(part('first')!.classList).toContain('News');
  expect(part('first-footer-text')!.textContent).toBe('EUR');
  // This area has its own tooltip and leaves the one of its content in place.
  expect(part('second')!.querySelector('[title="Inner"]')).not.toBeNull();
  expect(tile.getHeaderAltText()).toBe('Sub');
  expect(tile.getBodyAltText()).toBe('News\nInner');

  const tabStops = () => part('second')!.querySelectorAll('[tabindex]').length;
  tile.setState('Disabled');
  await platform.flush();
  // The content is rendered alone, without its tile, and must not bring its tab stop back. The
  // same step in the state Loaded has to restore it.
  second.getContent()!.invalidate();
  await platform.flush();
  expect(tabStops()).toBe(0);
  tile.setState('Loaded');
  await platform.flush();
  second.getContent()!.invalidate();
  await platform.flush();
  expect(tabStops()).toBe(1);

  first.setUnit('USD').setContent(new MobileNews({ contentText: 'Other' }));
  await platform.flush();
  // The new content has no tooltip, so the first line is empty and the unit follows.
  expect(part('first')!.title).toBe('\nUSD');
  expect(part('first')!.classList).not.toContain('News');
  part('second')!.querySelector<HTMLElement>('[tabindex]')!.focus();
  // Focus inside the tile brings its label up to date; it consists of the header text and then one
  // line for each area.
  expect(tile.getDomRef()!.getAttribute('aria-label')).toBe('Sub\nOther\nInner');
});

it('changes the picture and the failure text of a large tile', async () => {
  const tile = new GenericTile2X2('tile', { headerImage: 'kaw-icon://add', state: 'Failed' });
  await show(tile);
  const icon = tile._headerImage;
  tile.setHeaderImage('kaw-icon://add');
  // The same source again keeps the same control instead of creating a new one.
  expect(tile._headerImage).toBe(icon);
  expect(part('failed-txt')!.textContent).toBe('Cannot load tile');

  tile.setHeaderImage('').setFailedText('Gone');
  await platform.flush();
  expect(part('icon-image')).toBeNull();
  // A text that is set replaces the default shown above.
  expect(part('failed-txt')!.textContent).toBe('Gone');
});

it('keeps old names for newer controls', async () => {
  const tile = await show(new GenericTile({ tileContent: [new MobileContent()] }));
  expect(tile).toBeInstanceOf(MobileTile);
  expect(tile.getMetadata().getName()).toBe('kaw.suite.ui.commons.GenericTile');
  expect(tile.getMetadata().isDeprecated()).toBe(true);
  // The old class is a subclass with its own name, marked as deprecated, that draws itself with
  // the renderer of the newer tile.
  expect(tile.getMetadata().getRenderer()).toBe(MobileTile.getMetadata().getRenderer());
});

it("finds micro charts in the app's own library", async () => {
  // Must run before the chart library is defined. The failure names the library, and it must not
  // keep the later request from succeeding.
  expect(() => kaw.ui.requireSync('kaw/suite/ui/commons/DeltaMicroChart')).toThrow(/microchart/);

  defineChartLibrary();
  const BulletChart = kaw.ui.requireSync<typeof Control>('kaw/suite/ui/commons/BulletChart');
  const chart = await show(new BulletChart('tile', { size: 'S' }));
  expect(chart.isA('kaw.suite.ui.microchart.BulletMicroChart')).toBe(true);
  // The chart keeps the old name although it is an instance of the control from the newer library.
  expect(chart.getMetadata().getName()).toBe('kaw.suite.ui.commons.BulletChart');
  expect(chart.getDomRef()?.tagName).toBe('I');
});
