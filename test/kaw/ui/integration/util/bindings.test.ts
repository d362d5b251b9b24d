/*
 * Checks the way from a binding text to its value. bind() parses texts into binding infos, the
 * helpers under test combine or move those infos, and resolve() reads the outcome from one JSON
 * model. That model is shared by the whole file, so a test that changed its data would disturb the
 * others.
 */
import { describe, expect, it, vi } from 'vitest';
import Localization from '../../../../../src/kaw/base/i18n/Localization.ts';
import Log from '../../../../../src/kaw/base/Log.ts';
import { Label } from '../../../../../src/kaw/m/Label.ts';
import cardFormatters from '../../../../../src/kaw/ui/integration/formatters/cardFormatters.ts';
import BindingHelper from '../../../../../src/kaw/ui/integration/util/BindingHelper.ts';
import BindingResolver from '../../../../../src/kaw/ui/integration/util/BindingResolver.ts';
import JSONBindingHelper from '../../../../../src/kaw/ui/integration/util/JSONBindingHelper.ts';
import keepInPlace from '../../../../../src/kaw/ui/integration/util/request/keepInPlace.ts';
import SorterHelper from '../../../../../src/kaw/ui/integration/util/SorterHelper.ts';
import { JSONModel } from '../../../../../src/kaw/ui/model/json/JSONModel.ts';

/**
 * The quote holds quotation marks and something that looks like a binding, to show that a value is
 * not parsed again once it is filled in. The items are out of order, so that sorting them makes a
 * difference.
 */
const data = {
  x: 'X',
  y: 7,
  quote: 'say "{/x}"',
  path: '../../gift',
  server: '.other.example/gift',
  ride: 'https://taxi.example/7',
  items: [{ name: 'b' }, { name: 'a' }],
};
const model = new JSONModel(data);
const bind = (value: unknown) =>
  BindingHelper.createBindingInfos(value, { format: cardFormatters });
const resolve = (value: unknown, path?: string) => BindingResolver.resolveValue(value, model, path);

const opening = (manifest: string) => ({ type: 'ShowCard', parameters: { manifest } });

describe('resolving values', () => {
  it.each([
    [
      { a: '{/x}', b: [1, '{/y}'], c: 5 },
      { a: 'X', b: [1, 7], c: 5 },
    ],
    ['{name} of {/y}', 'a of 7'],
    // a value picks a child card in its folder, or is an address itself
    [opening('../{/path}.json'), opening(keepInPlace.NOWHERE)],
    [opening('../{/x}.json'), opening('../X.json')],
    [opening('forms/../{/x}/{/path}'), opening(keepInPlace.NOWHERE)],
    [opening('https://own.example{/server}'), opening(keepInPlace.NOWHERE)],
    [opening('https://own.example/a/../{/x}'), opening('https://own.example/a/../X')],
    [opening('{/path}form.json'), opening(keepInPlace.NOWHERE)],
    [opening('{/path}'), opening('../../gift')],
    [opening('{/path}/manifest.json'), opening('../../gift/manifest.json')],
    [opening('{/path}?v={/y}'), opening('../../gift?v=7')],
    // and is only a question behind a "?"
    [opening('ride.json?of={/ride}'), opening(`ride.json?of=${data.ride}`)],
    [opening('ride.json?of=/{/path}'), opening(`ride.json?of=/${data.path}`)],
    // in what is sent, it is no address at all
    [
      { type: 'Submit', parameters: { manifest: '{/x}: {/y}' } },
      { type: 'Submit', parameters: { manifest: 'X: 7' } },
    ],
    ['{/missing}', undefined],
    ['{/quote}', data.quote],
    [{ path: '/x' }, { path: '/x' }],
    ['{{csrfTokens.t}} {/x}', '{{csrfTokens.t}} X'],
    ['\\{x\\}', '\\{x\\}'],
    ['{{destinations.d}}/a', '{{destinations.d}}/a'],
  ])('gives for %j', (value, expected) => {
    // The copy is taken first, because resolving must build new objects and leave the manifest's
    // own untouched.
    const before = structuredClone(value);
    expect(resolve(value, '/items/1')).toEqual(expected);
    expect(value).toEqual(before);
  });

  it('sees the models of a control, and keeps no binding to them', () => {
    const named = new JSONModel({ list: [{ n: 1 }] });
    // The model without a name goes under the key 'undefined'. The relative 'n' is then found
    // through the object binding to /list/0.
    const label = new Label({ models: { undefined: model, named } });
    label.bindObject('named>/list/0');
    const bindings = [model, named].map((each) => each.getBindings().length);

    expect(BindingResolver.resolveValue('{named>n}{/x}', label)).toBe('1X');
    expect([model, named].map((each) => each.getBindings().length)).toEqual(bindings);
    // Here the source is the unnamed model alone, so a path into 'named' finds nothing.
    expect(resolve('{named>/list}')).toBeUndefined();
    label.destroy();
  });

  it('leaves texts alone on request, and lets a formatter resolve something itself', () => {
    const nested = BindingHelper.formattedProperty(bind('{/x}'), (x) => x + resolve('{/y}'));
    // The last argument keeps the plain text '{/x}' as it is, while the binding info beside it is
    // still resolved. Its formatter calls resolve() again in the middle of the outer call, and
    // gives 'X' + 7.
    expect(BindingResolver.resolveValue(['{/x}', nested], model, '/', true)).toEqual([
      '{/x}',
      'X7',
    ]);
  });

  it('stops at a structure that holds itself', () => {
    const warning = vi.spyOn(Log, 'warning').mockImplementation(() => {});
    const circle: unknown[] = [];
    circle.push(circle);

    resolve(circle);
    expect(warning).toHaveBeenCalledOnce();
  });
});

describe('derived bindings', () => {
  it('hands plain and bound values to a formatter in their order, behind their own formatters', () => {
    const values = bind(['{/x}-{/y}', undefined, '{= ${/y} * 2 }', 'plain']);
    const info = BindingHelper.formattedProperty(values, (...all) => all);
    expect(resolve(info)).toEqual(['X-7', undefined, 14, 'plain']);
  });

  it('starts relative paths at another place', () => {
    // Only relative paths move: name becomes /items/0/name and gives 'b', while /x stays, also as
    // a part of '{name}{/x}'.
    const moved = BindingHelper.prependRelativePaths(
      bind({ a: '{name}', b: '{name}{/x}' }),
      '/items/0',
    );
    expect(resolve(moved)).toEqual({ a: 'b', b: 'bX' });
  });

  it('keeps a JSON text whole, whatever its bindings give', () => {
    const value = { t: '{/quote}', u: '\\{a\\} BINDING_START', n: 1 };
    expect(
      JSON.parse(resolve(JSONBindingHelper.createJsonWithBindingInfos(value)) as string),
    ).toEqual({
      t: data.quote,
      u: '{a} BINDING_START',
      n: 1,
    });
    // Without any binding the braces come out escaped, so that the JSON text is not taken for a
    // binding itself.
    expect(JSONBindingHelper.createJsonWithBindingInfos({ n: 1 })).toBe('\\{"n":1\\}');
  });

  // Only 'DESC' in capitals sorts downwards. With 'desc' the order is ascending, and 'a' comes
  // first although the data starts with 'b'.
  it.each([
    ['DESC', 'b'],
    ['desc', 'a'],
  ])('sorts and names groups in the direction %s', (dir, first) => {
    const sorter = SorterHelper.getGroupSorter({
      title: 'Group {name}',
      order: { path: 'name', dir },
    });
    const [context] = model.bindList('/items', undefined, sorter).getContexts();
    expect(sorter.getGroup(context).key).toBe(`Group ${first}`);
  });
});

// 1700006400000 is midnight of 15 November 2023 in UTC, and its offset moves it back to the 14th.
// A date without a time must keep its day in New York: '2026-12' read as UTC midnight would show
// 30.11.2026 there. Missing values give an empty text. Initials take the first and the last word,
// so 'delta' gives 'DD', and 'alpha beta gamma' needs the 3 to give 'ABG'.
it.each([
  ["format.date('/Date(1700000000000)/', {pattern: 'yyyy-MM-dd', UTC: true})", '2023-11-14'],
  ["format.date('/Date(1700006400000+0120)/', {pattern: 'yyyy-MM-dd', UTC: true})", '2023-11-14'],
  ["format.date('2024-03-05T12:00:00Z', 'de-DE')", '05.03.2024'],
  [
    "format.date(['2026-12-30', '2026-12-31'], {pattern: 'd.M.', interval: true})",
    '30.12.\u2009–\u200931.12.',
  ],
  ['format.date([null, ${/missing}], {interval: true})', ''],
  [
    "format.date(['2026-12-30', null], {pattern: 'd.M.', interval: true, singleIntervalValue: true})",
    '30.12.',
  ],
  ["format.date('2026-12-31', {pattern: 'd.M.', UTC: true})", '31.12.'],
  ["format.date('2026-12', {pattern: 'd.M.yyyy'})", '1.12.2026'],
  ["format.date('2026', {pattern: 'd.M.yyyy'})", '1.1.2026'],
  ["format.date('2026.12.31', {pattern: 'd.M.yyyy'})", '31.12.2026'],
  ['format.dateTime(${/missing})', ''],
  ["format.currency(1234.5, 'EUR', {trailingCurrencyCode: false}, 'en-US')", '€1,234.50'],
  ["format.float(1234.5, {minFractionDigits: 2}, 'de')", '1.234,50'],
  ['format.percent(0.25)', '25%'],
  ["format.unit(3, 'length-meter')", '3 m'],
  ["format.text('\\{0\\} of \\{1\\}', [${/x}, ${/y}])", 'X of 7'],
  ["format.initials('alpha  beta gamma')", 'AG'],
  ["format.initials('alpha beta gamma', 3)", 'ABG'],
  ["format.initials('delta')", 'DD'],
  ['format.initials(${/missing})', ''],
])('formats %s', (expression, expected) => {
  // where midnight in universal time is the evening before
  Localization.setTimezone('America/New_York');
  expect(resolve(bind(`{= ${expression} }`))).toBe(expected);
});
