/*
 * Checks the card headers through what they render, which ids label them and how they react to
 * time, pointer and keys. Controls that need a page go through show, which places them, waits for
 * the rendering and remembers them for the clean-up after each test. The tests of the timestamp
 * need no page: they read the text from the hidden aggregation under fake timers and destroy their
 * headers themselves.
 */
import { afterEach, describe, expect, it, vi } from 'vitest';
import { Header } from '../../../../src/kaw/f/cards/Header.ts';
import { NumericHeader } from '../../../../src/kaw/f/cards/NumericHeader.ts';
import { NumericSideIndicator } from '../../../../src/kaw/f/cards/NumericSideIndicator.ts';
import { Button } from '../../../../src/kaw/m/Button.ts';
import { Text } from '../../../../src/kaw/m/Text.ts';
import type { Control } from '../../../../src/kaw/ui/core/Control.ts';
import { key, mouse, press } from '../../../support/gestures.ts';
import { platform } from '../../../support/platform.ts';

const placed: Control[] = [];

async function show<Kind extends Control>(control: Kind): Promise<Kind> {
  // Remembered before the wait, so that the control is destroyed even if its rendering fails.
  placed.push(control.placeAt('content'));
  await platform.flush();
  return control;
}

afterEach(() => {
  vi.useRealTimers();
  // Taking the controls out with splice empties the list at the same time, so none is destroyed
  // again after the next test.
  for (const control of placed.splice(0)) {
    control.destroy();
  }
});

describe('the timestamp', () => {
  // Negative seconds give a time in the future: -3600 is an hour ahead, which the table below
  // expects to read as "now".
  const ago = (seconds: number) => new Date(Date.now() - seconds * 1000).toISOString();
  const textOf = (header: Header) => header.getAggregation('_dataTimestamp')?.getText();

  // NaN stands for a timestamp that can't be parsed: the test passes the text "soon" instead, and
  // the header shows an empty text.
  it.each([
    [10, 'now'],
    [-3600, 'now'],
    [59, '59 seconds ago'],
    [7200, '2 hours ago'],
    [Number.NaN, ''],
  ])('shows an age of %d seconds as "%s"', (seconds, text) => {
    // The clock has to stand still before the header is made, since both ago and the age are
    // reckoned from the current time.
    vi.useFakeTimers({ now: Date.UTC(2026, 0, 15, 12) });
    const header = new Header({ dataTimestamp: Number.isNaN(seconds) ? 'soon' : ago(seconds) });
    expect(textOf(header)).toBe(text);
    header.destroy();
  });

  it('ages with each minute, except while the data is updated and after the header has gone', () => {
    vi.useFakeTimers({ now: Date.UTC(2026, 0, 15, 12) });
    const header = new Header({ dataTimestamp: ago(0) });
    vi.advanceTimersByTime(120_000);
    expect(textOf(header)).toBe('2 minutes ago');

    // Switching the flag off again does not bring the age back. The text stays "updating..." for
    // the next two minutes, until a new timestamp is set.
    header.setDataTimestampUpdating(true).setDataTimestampUpdating(false);
    vi.advanceTimersByTime(120_000);
    expect(textOf(header)).toBe('updating...');

    // An empty timestamp takes away the text control as well as the timer, hence undefined and 0.
    header.setDataTimestamp(ago(0)).setDataTimestamp('');
    expect([textOf(header), vi.getTimerCount()]).toEqual([undefined, 0]);
    header.setDataTimestamp(ago(0)).destroy();
    expect(vi.getTimerCount()).toBe(0);
  });
});

it('is pressed by pointer and keys while it is interactive, but not through its toolbar', async () => {
  const pressed = vi.fn();
  const toolbar = new Button({ text: 'More' });
  const header = await show(new Header({ title: 'Orders', toolbar, press: pressed }));
  // Pressed before the header is interactive, so this must not count; the check after the
  // toolbar's events covers it too.
  press(header._getTitle());
  header.setInteractive(true);
  press(toolbar);
  key('ENTER', toolbar);
  expect(pressed).not.toHaveBeenCalled();

  press(header._getTitle());
  key('ENTER', header.getFocusDomRef()!);
  key('SPACE', header.getFocusDomRef()!);
  // One press, ENTER and SPACE make three calls; anything let through earlier would raise the
  // number.
  expect(pressed).toHaveBeenCalledTimes(3);
});

it('offers its title in full only while that is cut off', async () => {
  const title = (await show(new Header({ title: 'Open orders' })))._getTitle();
  const element = title.getDomRef('inner') ?? title.getDomRef()!;
  const hoverWith = (scrollHeight: number) => {
    // The height is set by hand to decide whether the title counts as cut off. It must be
    // configurable, as the second call defines it anew.
    Object.defineProperty(element, 'scrollHeight', { value: scrollHeight, configurable: true });
    mouse('mouseover', element);
    return element.title;
  };
  // The order matters: the second hover has to take away the title that the first one set.
  expect([hoverWith(999), hoverWith(0)]).toEqual(['Open orders', '']);
  title.setTooltip('Its own');
  // With a tooltip of its own, the title is not offered, even when it is cut off.
  expect(hoverWith(999)).toBe('');
});

describe('the numeric header', () => {
  it('is labelled by all that it shows, in reading order', async () => {
    const header = await show(new NumericHeader('h'));
    expect(header._getAriaLabelledBy()).toBe('h-unitOfMeasurement');

    header.applySettings({
      title: 'Sales',
      subtitle: 'North',
      statusText: '3 of 5',
      dataTimestamp: '2020-01-01T00:00:00Z',
      iconInitials: 'AB',
      number: '12',
      details: 'Q1',
      sideIndicators: [new NumericSideIndicator('side', { title: 'Target', number: '15' })],
      bannerLines: [new Text('line', { text: 'Draft' })],
    });
    await platform.flush();
    const ids = header._getAriaLabelledBy().split(' ');
    // Ids made by the header lose their prefix here, while "side" and "line" are ids given to the
    // controls passed in.
    expect(ids.join(' ').replaceAll('h-', '')).toBe(
      'title subtitle status dataTimestamp unitOfMeasurement avatar indicators-mainIndicator side details line',
    );
    // An id in the label without an element in the page would be read as nothing, so none may be
    // left over.
    expect(ids.filter((id) => !document.getElementById(id))).toEqual([]);
  });

  it('renders only the indicators that are visible, and the one state of its details', async () => {
    const side = new NumericSideIndicator({ number: '15', state: 'Good' });
    const header = await show(
      new NumericHeader({
        number: '12345.6',
        numberSize: 'S',
        details: 'Q1',
        detailsState: 'Error',
        sideIndicators: [side],
      }),
    );
    // Asks for the root element anew at each call, so it also sees what a later rendering has put
    // in its place.
    const find = (selector: string) => header.getDomRef()!.querySelector(selector);
    expect(find('.kawMTileSmallPhone .kawFCardNumericIndicatorsMain')?.textContent).toContain(
      '12345.6',
    );
    expect(find('.kawFCardHeaderSideIndicatorStateGood')?.textContent).toBe('15');

    side.setVisible(false);
    header.setNumberVisible(false).setDetailsState('Success');
    await platform.flush();
    // The container of the indicators stays, but it must be empty once both the number and the
    // side indicator are hidden.
    expect(find('.kawFCardNumericIndicators')?.children).toHaveLength(0);
    // Collects all state classes, so a leftover "DetailsStateError" would show up beside the new
    // one.
    expect(find('.kawFCardHeaderDetails')?.className.match(/DetailsState\w+/g)).toEqual([
      'DetailsStateSuccess',
    ]);
  });
});

it('keeps its texts clear of the toolbar for as long as that is visible', async () => {
  const toolbar = new Button({ width: '30px' });
  const header = new Header({ toolbar });
  await show(header);
  // The style object is live: read again after the toolbar is hidden, it shows the new margin of
  // the same element.
  const { style } = header.getDomRef()!.querySelector<HTMLElement>('.kawFCardHeaderText')!;
  expect(style.marginInlineEnd).toBe('30px');
  toolbar.setVisible(false);
  await platform.flush();
  // Parsed as a number, so that "0" and "0px" are both accepted.
  expect(Number.parseFloat(style.marginInlineEnd)).toBe(0);
});
