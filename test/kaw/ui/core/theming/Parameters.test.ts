/*
 * Checks how theme parameters are looked up by name, by scope and as image URLs, and where their
 * values come from. Each library under test is set up by addLibrary, which links a style sheet,
 * prepares the network answers for its parameter files and initialises the library last. With
 * carry, a test puts the values into the style sheet itself. The request log of the simulated
 * network is shared by the tests and emptied by credentials, so a result covers just the requests
 * since the log was last emptied.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import Log from '../../../../../src/kaw/base/Log.ts';
import { Lib } from '../../../../../src/kaw/ui/core/Lib.ts';
import Theming from '../../../../../src/kaw/ui/core/Theming.ts';
import Parameters from '../../../../../src/kaw/ui/core/theming/Parameters.ts';
import { platform } from '../../../../support/platform.ts';
import { Box } from '../../../../support/testControls.ts';

const { network } = platform;

/** A library whose theme the page has linked, with an answer for its parameter file. */
function addLibrary(name: string, answer: any, host = `https://${name}.example`): HTMLLinkElement {
  const link = document.createElement('link');
  link.id = `kaw-ui-theme-${name}`;
  link.href = `${host}/${name}/library.css?v=1`;
  document.head.append(link);
  // The parameter file is asked for next to the style sheet, with the query ?v=1 kept, so the
  // answer is registered under exactly that address.
  network.answer(`${host}/${name}/library-parameters.json?v=1`, answer);
  const dark = `resources/${name}/themes/kaw_pellam_dark/library-parameters.json`;
  network.answer(dark, { json: {} });
  Lib.init({ name });
  return link;
}

/** Has the link bring a loaded style sheet with such a value. */
function carry(link: HTMLLinkElement, text: string): void {
  link.rel = 'stylesheet';
  link.setAttribute('data-kaw-ui-ready', 'true');
  // The text goes into a quoted url("…") as it is. Callers encode JSON first, as its quotes would
  // otherwise end the value early.
  link.style.backgroundImage = `url("data:text/plain;utf-8,${text}")`;
}

/** Whether each request since the last call had credentials. */
function credentials(): boolean[] {
  return network.requests.splice(0).map(({ headers }) => 'x-requested-with' in headers);
}

beforeEach(() => {
  Theming.setTheme(null);
  // Parameters are read once before the log is emptied, so requests that this lookup causes do not
  // count in the test.
  Parameters.get('');
  credentials();
});

it('has the same names in all looks', () => {
  const folder = `${import.meta.dirname}/../../../../../src/kaw/ui/core/themes`;
  // Names are compared in their order in the files as well. The comparison with [first] also holds
  // only while there are exactly two themes besides base.
  const [first, ...others] = readdirSync(folder)
    .filter((theme) => theme !== 'base')
    .map((theme) => readFileSync(`${folder}/${theme}/library-parameters.json`, 'utf8'))
    .map((text) => Object.keys(JSON.parse(text)));
  expect(others).toEqual([first]);
});

describe('get', () => {
  it('answers in the form of the request, and with the values of the current theme', () => {
    const name = 'kawUiChartBackgroundColor';
    expect(Parameters.get(name)).toBe('#ffffff');
    // A list with a single name answers the bare value; from two names on the answer is an object.
    expect(Parameters.get({ name: [name] })).toBe('#ffffff');
    expect(Parameters.get({ name: [name, 'none'] })).toEqual({
      [name]: '#ffffff',
      none: undefined,
    });
    expect(Parameters.get(`kaw.ui.core:${name}`)).toBe('#ffffff');
    expect(Parameters.get()).toMatchObject({ [name]: '#ffffff', kawMFontLargeSize: '1rem' });

    Theming.setTheme('kaw_pellam_dark');
    expect(Parameters.get(name)).toBe('#1c2530');
    Theming.setTheme(null);
    // The log is emptied after the switch back, so the empty list below shows that the default
    // values are still at hand and need no request.
    network.requests.length = 0;
    expect(Parameters.get(name)).toBe('#ffffff');
    expect(network.requests).toEqual([]);
  });

  it('calls back when values have to be loaded, and loads them once', async () => {
    addLibrary('late', { json: { default: { lateColor: 'red', other: 'blue' } } });
    const callback = vi.fn();
    // The first two lookups need the file of the library and answer undefined for now. The third
    // value is known already, so it is returned at once and never reaches the callback.
    const answers = ['lateColor', ['lateColor', 'other'], 'kawUiFontFamily'].map((name) =>
      Parameters.get({ name, callback }),
    );
    expect(answers).toEqual([undefined, undefined, 'Arial, Helvetica, sans-serif']);

    await platform.flush();
    expect(callback.mock.calls).toEqual([['red'], [{ lateColor: 'red', other: 'blue' }]]);
    // Two lookups were waiting, but they share one request for the file.
    expect(credentials()).toHaveLength(1);
    expect(Parameters.get({ name: 'lateColor', callback })).toBe('red');
    expect(callback).toHaveBeenCalledTimes(2);
  });

  it('reads what a style sheet carries, and the file when that is no JSON', () => {
    const warning = vi.spyOn(Log, 'warning').mockImplementation(() => {});
    const read = (name: string, text: string) => {
      // The file would answer 'file' for the same name, so the value read tells which source was
      // used: 'sheet' for the encoded JSON, 'file' for the text that cannot be parsed.
      carry(addLibrary(name, { json: [{ [`${name}Color`]: 'file' }] }), text);
      return Parameters.get(`${name}Color`);
    };
    expect(read('encoded', encodeURIComponent('{"encodedColor":"sheet"}'))).toBe('sheet');
    expect(read('broken', 'nothing')).toBe('file');
    expect(warning.mock.lastCall![0]).toMatch(/library.css\. Loading library-parameters.json/);
  });

  it('answers at once, and does not call back, when nothing has to be waited for', () => {
    const callback = vi.fn();
    carry(addLibrary('ready', ''), encodeURIComponent('{"readyColor":"red"}'));
    expect(Parameters.get({ name: 'readyColor', callback })).toBe('red');
    expect(callback).not.toHaveBeenCalled();
  });

  it('takes what a file has, whatever else is in it', () => {
    const error = vi.spyOn(Log, 'error').mockImplementation(() => {});
    // The value of odd is no valid URL. It has to come back unchanged and must not keep even from
    // being read.
    addLibrary('odd', { json: { odd: 'url(http://[)', even: 'blue' } });
    expect(Parameters.get({ name: ['odd', 'even'] })).toEqual({
      odd: 'url(http://[)',
      even: 'blue',
    });
    addLibrary('empty', { json: null });
    expect(Parameters.get('none')).toBe(undefined);
    expect(error.mock.lastCall![0]).toMatch('Could not load theme parameters from');
  });

  it('remembers how an origin wants to be asked', () => {
    vi.spyOn(Log, 'error').mockImplementation(() => {});
    vi.spyOn(Log, 'warning').mockImplementation(() => {});
    // The server refuses requests with the header and answers those without it.
    const answer = (color: string) => (request: any) =>
      'x-requested-with' in request.headers ? { status: 403 } : { json: { [color]: 'red' } };
    addLibrary('shy', answer('shyColor'), 'https://shared.example');
    expect(Parameters.get('shyColor')).toBe('red');
    // The first request carries the header and gets status 403, the second one is sent without it
    // and succeeds.
    expect(credentials()).toEqual([true, false]);

    addLibrary('shyToo', answer('shyTooColor'), 'https://shared.example');
    expect(Parameters.get('shyTooColor')).toBe('red');
    // The second library lies on the same host, so it is asked without the header straight away
    // and the refused attempt is saved.
    expect(credentials()).toEqual([false]);
  });

  it('sends no request that would block where that is refused', () => {
    const error = vi.spyOn(Log, 'error').mockImplementation(() => {});
    kaw.ui.loader.config({ syncCallBehavior: 2 });
    addLibrary('refused', { json: { refusedColor: 'red' } });
    expect(Parameters.get('refusedColor')).toBe(undefined);
    // The loader setting outlives the test, and later tests load synchronously, so it is set back
    // here.
    kaw.ui.loader.config({ syncCallBehavior: 0 });

    expect(credentials()).toEqual([]);
    expect(error.mock.lastCall![0]).toBe('[nosync] Loading library-parameters.json ignored');
  });
});

it('goes by the scopes around an element, the nearest first', () => {
  const scopes = { inner: { scoped: 'inner' }, outer: { scoped: 'outer', far: 'outer' } };
  addLibrary('scoped', { json: { default: { scoped: 'page', near: 'page' }, scopes } });
  const parent = new Box('parent') as any;
  const child = new Box('child') as any;
  parent.addContent(child).addStyleClass('outer inner');
  child.addStyleClass('outer');

  expect(Parameters.get('scoped', child)).toBe('outer');
  // One list for each level, from the child outwards. The parent got its classes as 'outer inner',
  // yet its list reads inner, outer.
  expect(Parameters.getActiveScopesFor(child)).toEqual([['outer'], ['inner', 'outer']]);
  // The child is in outer, which has scoped and far; near is in neither scope and falls back to
  // the default value 'page'.
  expect(['scoped', 'far', 'near'].map((name) => Parameters.get(name, child))).toEqual([
    'outer',
    'outer',
    'page',
  ]);
  expect(Parameters.getActiveScopesFor('child')).toEqual([]);

  // Now an element with the id of the child is in the page, and its ancestors in the document
  // count instead of the parent control. The b element has no scope and adds no list.
  document.body.innerHTML = '<p class="inner"><b><i id="child"></i></b></p>';
  expect(Parameters.getActiveScopesFor(child)).toEqual([['inner']]);
  document.body.innerHTML = '';
});

it('answers images by their URLs', () => {
  // The bracket never closes, and a pattern that backtracks over 20,000 spaces would take very
  // long. Such a value is answered unchanged.
  const open = `url(${' '.repeat(20_000)}`;
  addLibrary('images', { json: { logo: "url('img/logo.png')", open, nothing: 'none' } });
  // The relative URL is resolved against the folder of the library's style sheet, not against the
  // page.
  expect(Parameters._getThemeImage('logo')).toBe('https://images.example/images/img/logo.png');
  expect(Parameters._getThemeImage('open')).toBe(open);
  expect(Parameters._getThemeImage('nothing')).toBe(null);
  expect(Parameters._getThemeImage('nothing', true)).toMatch(/1x1\.gif$/);
});
