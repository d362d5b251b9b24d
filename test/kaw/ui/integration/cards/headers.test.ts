/*
 * Covers card headers, default and numeric: how their settings resolve, where their data comes
 * from, when they become ready and how they take presses. Most tests build a card from a manifest,
 * then compare the header control with the resolved manifest, since both must agree. Headers can
 * read the data of the card or make a request of their own, whose failure must not keep the card
 * from becoming ready. Shared logs of errors and opened addresses are read after the step that
 * fills them.
 */
import { describe, expect, it, vi } from 'vitest';
import Log from '../../../../../src/kaw/base/Log.ts';
import { CardBadgeCustomData } from '../../../../../src/kaw/f/cards/CardBadgeCustomData.ts';
import { Header } from '../../../../../src/kaw/ui/integration/cards/Header.ts';
import { NumericHeader } from '../../../../../src/kaw/ui/integration/cards/NumericHeader.ts';
import type {
  HeaderIcon,
  NumericHeaderSection,
} from '../../../../../src/kaw/ui/integration/manifest.ts';
import { key, press } from '../../../../support/gestures.ts';
import { platform } from '../../../../support/platform.ts';
import { BASE, entries, errors, manifestOf, resolved, show } from '../widgets/cards.ts';

const API = 'https://api.example/summary';
/**
 * Three entries against a limit of two in the content below let a test tell the number of entries
 * from the number of visible ones.
 */
const data = { json: { who: 'AB', image: 'me.png', items: entries('a', 'b', 'c') } };

/**
 * The content limits itself to two items. The cast serves the type checker only: without a numeric
 * type in the section, the card is not asked for a numeric header.
 */
async function showHeader(header: NumericHeaderSection) {
  const card = await show(
    manifestOf({ data, header, content: { data: { path: '/items' }, maxItems: 2 } }),
  );
  return { card, header: card.getCardHeader() as NumericHeader };
}

// Initials or text get an accent color, while a picture without a color of its own gets a
// transparent background. Initials bound to a missing property come out as an empty text and not
// as undefined.
it.each<[HeaderIcon, string, string, string]>([
  [{ initials: 'AB' }, '', 'AB', 'Accent6'],
  [{ text: '{/who}' }, '', 'AB', 'Accent6'],
  [{ src: '{/image}', initials: '{/nobody}' }, `${BASE}/me.png`, '', 'Transparent'],
  [{ src: 'me.png', backgroundColor: 'Accent1' }, `${BASE}/me.png`, '', 'Accent1'],
])('shows the icon %j', async (icon, src, initials, color) => {
  // The relative address resolves against the base of the manifest, so the answer has to be
  // registered under the full address.
  platform.network.answer(`${BASE}/me.png`, { body: '' });
  const { card, header } = await showHeader({ icon });
  expect([header.getIconSrc(), header.getIconInitials(), header.getIconBackgroundColor()]).toEqual([
    src,
    initials,
    color,
  ]);
  // An icon without a picture is compared with an empty object, which accepts whatever else the
  // manifest reports for it.
  expect(resolved(card).header?.icon).toMatchObject(src ? { src } : {});
});

it('fills a status format with the counts of the content', async () => {
  platform.network.answer(`${BASE}/texts.properties`, { body: 'COUNT = {0} of {1}, {2}' });
  // The parts may be a bare model path, a binding in braces or a plain value. They fill the
  // placeholders in order: two visible items, three entries and the literal 7.
  const format = {
    translationKey: 'COUNT',
    parts: ['parameters>/visibleItems', '{/items/length}', 7],
  };
  const manifest = manifestOf({
    data,
    header: { status: { text: { format } } },
    content: { data: { path: '/items' }, maxItems: 2 },
  });
  const i18n = { bundleUrl: 'texts.properties', supportedLocales: [''], fallbackLocale: '' };
  const card = await show({ ...manifest, 'kaw.app': { id: 'test.status', i18n } });

  expect(resolved(card).header).toEqual({ status: { text: '2 of 3, 7' } });
  expect(card.getCardHeader()?.getDomRef('status')?.textContent).toBe('2 of 3, 7');
});

it('logs a value that does not fit, and shows the rest', async () => {
  // Neither mistake stops the card. The unknown parameter stays in the title as written, and the
  // unfit wrapping type logs one error that names the property.
  const { card, header } = await showHeader({
    title: '{{parameters.none}}',
    wrappingType: 'Folded',
  });
  expect([header.getTitle(), card.getFailure()]).toEqual(['{{parameters.none}}', null]);
  expect(errors).toEqual([expect.stringContaining("'wrappingType'")]);
});

describe('with data of its own', () => {
  // The path moves the binding root to the summary record, so the title, icon and address below
  // are relative to it.
  const header = {
    data: { request: { url: API }, path: '/summary' },
    title: '{title}',
    icon: { src: '{icon}' },
    actions: [{ type: 'Navigation' as const, parameters: { url: 'https://to.example/{id}' } }],
  };
  // Registers what the next request returns. It has to run before the card is shown or refreshed.
  const answer = (title: string) =>
    platform.network.answer(API, { json: { summary: { id: 7, title, icon: 'kaw-icon://cart' } } });

  it('resolves against that data, which is never read as a binding, and tells of each change', async () => {
    // The title from the server looks like a binding. It must stay literal text, while the same
    // placeholder in the manifest's own address becomes 7.
    answer('{id}');
    const stateChanged = vi.fn();
    const card = await show(manifestOf({ header }), { stateChanged });
    expect(resolved(card).header).toEqual({
      title: '{id}',
      icon: { src: 'kaw-icon://cart' },
      actions: [{ type: 'Navigation', parameters: { url: 'https://to.example/7' } }],
    });
    // A press on the title runs the header's action. The opened address is taken out of the shared
    // list as it is checked.
    press(card.getCardHeader()!._getTitle());
    expect(platform.openedUrls.splice(0)).toEqual(['https://to.example/7']);

    answer('New');
    card.getCardHeader()!.refreshData();
    // Loading begins synchronously with the refresh, so this is checked before the pending work is
    // flushed.
    expect(card.getCardHeader()!.isLoading()).toBe(true);
    await platform.flush();
    expect([resolved(card).header?.title, card.getCardHeader()!.isLoading()]).toEqual([
      'New',
      false,
    ]);
    // One notification belongs to the first load and one to the refresh.
    expect(stateChanged).toHaveBeenCalledTimes(2);
  });

  // An empty content section still makes a content area that can hold the message. Without the
  // section, the message moves into the header, though the resolved manifest reports it under the
  // content in both cases.
  it.each([
    ['over the content', {}, '.kawFCardContent'],
    ['in the header of a card without content', undefined, '.kawFCardHeader'],
  ])('becomes ready after a failure, which is shown %s', async (_case, content, place) => {
    platform.network.answer(API, { status: 500 });
    const card = await show(manifestOf({ header, content }));
    expect([card.isReady(), resolved(card).content]).toMatchObject([
      true,
      { message: { type: 'error' } },
    ]);
    expect(card._errors.getMessageControl()?.getDomRef()?.closest(place)).toBeTruthy();
  });
});

it('waits for its action only if it is a default header', () => {
  const headers = [Header.create('default'), NumericHeader.create('numeric')];
  for (const header of headers) {
    // With no data configured there is no request to wait for, which leaves the action as the
    // remaining condition of the default header.
    header._setDataConfiguration(undefined);
  }
  expect(headers.map((header) => header.isReady())).toEqual([false, true]);
  // The check follows the event in one expression, so readiness has to change synchronously while
  // the event is fired.
  expect(headers[0].fireEvent('_actionHeaderReady') && headers[0].isReady()).toBe(true);
  for (const header of headers) {
    header.destroy();
  }
});

// Three headers with two keys each give six presses. The first four reach the card's action,
// including those with a hidden header, and the last two reach the header's own action.
it('is where the keys press a card that has an action, unless it has one of its own', async () => {
  const actions = [{ type: 'Custom' as const, parameters: { of: 'card' } }];
  const own = [{ type: 'Custom' as const, parameters: { of: 'header' } }];
  const pressed: unknown[] = [];

  for (const header of [{ title: 'T' }, { visible: false }, { title: 'T', actions: own }]) {
    const card = await show(manifestOf({ header, actions }), {
      action: (event) => void pressed.push(event.getParameter('parameters')),
    });
    // The focus stop must exist and be reachable by Tab even where the header is not visible.
    const stop = card.getFocusDomRef()!;
    expect(stop.tabIndex).toBe(0);
    key('ENTER', stop);
    key('SPACE', stop);
  }
  const expected = ['card', 'card', 'card', 'card', 'header', 'header'];
  expect(pressed).toEqual(expected.map((of) => ({ of })));
});

// One press lands on the title and one on the card. Two calls mean that the first was not handled
// by both the header and the card, although it bubbles through both. Focus stays on the card's
// root element.
it('lets a card that is a list item be pressed in its place, once', async () => {
  const action = vi.fn();
  const header = { title: 'T', actions: [{ type: 'Custom' as const }] };
  const card = await show(manifestOf({ header }), { semanticRole: 'ListItem', action });
  press(card.getCardHeader()!._getTitle());
  press(card);
  expect(action).toHaveBeenCalledTimes(2);
  expect(card.getFocusDomRef()).toBe(card.getDomRef());
});

describe('the numeric header', () => {
  // A line limit inside the details object wins over the separate setting, so 3 beats 2. Missing
  // parts fall back to an empty text, one line and the state None.
  it.each<[Partial<NumericHeaderSection>, unknown[]]>([
    [{ details: 'Q1', detailsMaxLines: 2 }, ['Q1', 2, 'None']],
    [{ details: '{/who}' }, ['AB', 1, 'None']],
    [
      { details: { text: 'Q1', maxLines: 3, state: 'Error' }, detailsMaxLines: 2 },
      ['Q1', 3, 'Error'],
    ],
    [{ details: { maxLines: 3 } }, ['', 3, 'None']],
  ])('reads %j', async (section, expected) => {
    const { header } = await showHeader({ type: 'numeric', ...section });
    expect([header.getDetails(), header.getDetailsMaxLines(), header.getDetailsState()]).toEqual(
      expected,
    );
  });

  // The chart has no control here, which costs one warning and leaves the chart null. Its resolved
  // description is still reported, with the bound value as the number 3.
  it('shows and reports its indicators, and reports the chart that it cannot draw', async () => {
    const warning = vi.spyOn(Log, 'warning').mockImplementation(() => {});
    const { card, header } = await showHeader({
      type: 'Numeric',
      mainIndicator: { number: '{/items/length}', unit: 'pcs', trend: 'Up' },
      sideIndicators: [{ title: 'By', number: '{/who}' }],
      chart: { type: 'Bullet', value: '{/items/length}' },
    });
    expect(resolved(card).header).toMatchObject({
      mainIndicator: { number: 3, unit: 'pcs', trend: 'Up' },
      sideIndicators: [{ title: 'By', number: 'AB' }],
      chart: { type: 'Bullet', value: 3 },
    });
    expect(header.getDomRef()?.textContent).toMatch(/3.*pcs.*ByAB/);
    expect(header.hasStyleClass('kawFCardNumericHeaderSIMC')).toBe(true);
    expect([header.getMicroChart(), warning.mock.calls.length]).toEqual([null, 1]);
  });
});

it('has its card show a badge, and tell of each real change of it once', async () => {
  const badge = new CardBadgeCustomData({ value: 'New' });
  const card = await show(manifestOf({}), { customData: [badge] });
  // The spy is set after the card is shown, so taking over the first badge value is not counted.
  const update = vi.spyOn(card, '_updateBadgeProperty');

  badge
    .setValue(null)
    .setValue(3)
    .setValue('3')
    .setAnnouncementText('Three')
    .setState('Indication05');
  await platform.flush();
  // Null becomes an empty text and 3 becomes '3', so setting '3' again is no change. The last
  // setter adds no call either. The first argument of each call is left out of the comparison.
  expect(update.mock.calls.map((call) => call.slice(1))).toEqual([
    ['text', ''],
    ['text', '3'],
    ['stateAnnouncementText', 'Three'],
  ]);
  expect(card.getDomRef()?.querySelector('.kawFCardBadge')?.textContent).toBe('3');
});
