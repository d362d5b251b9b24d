/*
 * Runs `ResourceBundle` against a simulated network and checks both the texts and the files that
 * are requested for them. A bundle looks through a chain of files from the most specific locale to
 * the one without a suffix, and loads the next only when a key is still missing. Tests therefore
 * ask for an unknown key to make the whole chain visible. Most bundles are synchronous, which lets
 * a test read the requests right after a call. Loaded files are shared by later bundles, so paths
 * must not be used by two tests.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import Localization from '../../../../src/kaw/base/i18n/Localization.ts';
import {
  type BundleConfiguration,
  ResourceBundle,
} from '../../../../src/kaw/base/i18n/ResourceBundle.ts';
import { platform } from '../../../support/platform.ts';

const { network } = platform;
let folder = 0;

/** Each test has a folder of its own, since files are kept for the whole run. */
beforeEach(() => {
  folder++;
  // Emptying the array in place keeps it the one to which the network adds its requests.
  network.requests.length = 0;
});
afterEach(() => Localization.setLanguage());

/**
 * The folder is read when the function is called, so paths must be built inside a test. Built
 * while the suites are declared, they would point to folder 0.
 */
const path = (file: string) => `${folder}/${file}`;

/**
 * Takes file names without their ending. Files that are not given here count as missing.
 */
function give(texts: Record<string, string>): void {
  for (const [file, text] of Object.entries(texts)) {
    network.answer(path(`${file}.properties`), text);
  }
}

/**
 * `async: false` stands last so that a configuration cannot override it, whereas the address may
 * be replaced.
 */
const create = (configuration: Omit<BundleConfiguration, 'async'> = {}) =>
  ResourceBundle.create({ url: path('i18n.properties'), ...configuration, async: false });

/** The files that have been asked for since the last call. */
const requested = () =>
  network.requests.splice(0).map(({ url }) => url.match(/([^/]*)\.properties$/)![1]);

/** The locales whose files are asked for when no file has the key. */
function chainOf(configuration: Omit<BundleConfiguration, 'async'>): string[] {
  // The third argument makes the bundle answer undefined for a missing key without a report, after
  // it has tried every file of the chain.
  create(configuration).getText('none', undefined, true);
  return requested().map((file) => file.replace('i18n', ''));
}

describe('the fallback chain', () => {
  // For `de-CH` the region goes first, then the language, then the fallback `en` and at last the
  // file without a suffix. Some locales use older file names: `he` looks for `_iw` and `sr-Latn`
  // for `_sh`. An empty fallback locale leaves out the `en` step, and a text that is no locale
  // gives way to the current language.
  it.each([
    ['de-CH', undefined, ['_de_CH', '_de', '_en', '']],
    ['en_US', undefined, ['_en_US', '_en', '']],
    ['zh-Hant', undefined, ['_zh_TW', '_zh', '_en', '']],
    ['zh-HK', undefined, ['_zh_HK', '_zh_TW', '_zh', '_en', '']],
    ['he', undefined, ['_iw', '_en', '']],
    ['sr-Latn-RS', undefined, ['_sh_RS', '_sh', '_en', '']],
    ['fr-x-kawpsd', undefined, ['_en_US_kawpsd', '_en_US', '_en', '']],
    [
      'de-DE-1996-goethe',
      undefined,
      ['_de_DE_1996_goethe', '_de_DE_1996', '_de_DE', '_de', '_en', ''],
    ],
    ['de', '', ['_de', '']],
    ['de', 'pt-BR', ['_de', '_pt_BR', '_pt', '']],
    ['no language', 'de', ['_fr', '_de', '']],
  ])('of %s with the fallback locale %s is %s', (locale, fallbackLocale, chain) => {
    Localization.setLanguage('fr');
    // The property is left out where the table has undefined, so that the default fallback
    // applies.
    expect(chainOf({ locale, ...(fallbackLocale !== undefined && { fallbackLocale }) })).toEqual(
      chain,
    );
  });

  // The spelling in the list decides which file is asked for: with `he` it is `_he`, with `iw` it
  // is `_iw`, whichever of them the locale uses. The file without a suffix needs an empty entry of
  // its own, so only one of these chains ends with it.
  it.each([
    ['he', ['he', 'en'], ['_he', '_en']],
    ['he', ['iw', 'en'], ['_iw', '_en']],
    ['iw-IL', ['en', 'he'], ['_he', '_en']],
    ['nb', ['nb', 'en'], ['_nb', '_en']],
    ['nb', ['no', 'en'], ['_no', '_en']],
    ['sr-Latn', ['sr-Latn', 'en', ''], ['_sr_Latn', '_en', '']],
    ['sh', ['sh', 'en'], ['_sh', '_en']],
    ['de-CH', ['de', 'en'], ['_de', '_en']],
  ])('of %s asks only for supported files (%s)', (locale, supportedLocales, chain) => {
    expect(chainOf({ locale, supportedLocales })).toEqual(chain);
  });

  it('refuses a fallback locale that the same configuration excludes', () => {
    const log = vi.spyOn(console, 'error').mockImplementation(() => {});
    const supportedLocales = ['de', 'fr'];

    // A fallback named in the configuration must be in its list, or creation throws. The default
    // `en` is merely logged and skipped, so the chain below ends after `_de`.
    expect(() => create({ supportedLocales, fallbackLocale: 'es' })).toThrow(
      `The fallback locale 'es' is not contained in the list of supported locales ['de', 'fr'] of the bundle '${path('i18n.properties')}' and will be ignored.`,
    );
    expect(chainOf({ locale: 'de', supportedLocales })).toEqual(['_de']);
    expect(log).toHaveBeenCalledWith(expect.stringContaining("The fallback locale 'en' is not"));
  });
});

describe('texts', () => {
  it('load one file after the other, and only until one has the key', () => {
    give({ i18n_de: 'a=A de', i18n_en: 'a=A en\nb=B en', i18n: 'a=A\nb=B\nc=C' });
    const bundle = create({ locale: 'de-CH' });
    // Creation itself loads until a file exists: `i18n_de_CH` is missing and `i18n_de` is found,
    // so the chain rests there until a key is not found.
    expect(requested()).toEqual(['i18n_de_CH', 'i18n_de']);

    expect(bundle.getText('a')).toBe('A de');
    expect(requested()).toEqual([]);
    expect(bundle.getText('b')).toBe('B en');
    expect(requested()).toEqual(['i18n_en']);
    expect(bundle.getText('c')).toBe('C');
    // Files that were loaded later do not hide the more specific one, so `a` is still the German
    // text.
    expect(bundle.getText('a')).toBe('A de');
    expect(requested()).toEqual(['i18n']);
  });

  it('take arguments, and stand for themselves where no file has them', () => {
    const report = vi.spyOn(console, 'assert').mockImplementation(() => {});
    give({ i18n: "count={0} of {1}\nplain=it's {0}" });
    const bundle = create({ locale: 'en' });

    expect(bundle.getText('count', [5, 7])).toBe('5 of 7');
    // Without arguments the text is returned as written. Formatting would treat the apostrophe and
    // the braces as part of the pattern.
    expect(bundle.getText('plain')).toBe("it's {0}");
    expect(bundle.getText('none {0}', ['x'], true)).toBeUndefined();
    expect(report).not.toHaveBeenCalled();
    // The key takes the place of the missing text and is formatted like one, so `{0}` becomes `x`.
    expect(bundle.getText('none {0}', ['x'])).toBe('none x');
    expect(report).toHaveBeenCalledWith(
      false,
      `could not find any translatable text for key 'none {0}' in bundle file(s): '${path('i18n.properties')}'`,
    );
  });

  it('tell where they come from', () => {
    give({ i18n_de: 'a=A' });
    const text: any = create({ locale: 'de', includeInfo: true }).getText('a');
    // With `includeInfo` the result carries an extra property, so it is turned into a plain string
    // before it is compared.
    expect(`${text}`).toBe('A');
    expect(text.originInfo).toEqual({
      source: 'Resource Bundle',
      url: path('i18n.properties'),
      locale: 'de',
      key: 'a',
    });
  });

  it('do without a file that the server cannot give', () => {
    const log = vi.spyOn(console, 'error').mockImplementation(() => {});
    give({ i18n: 'a=A' });
    // A server error is logged once and the file is treated as missing, so the text comes from the
    // next one.
    network.answer(path('i18n_en.properties'), { status: 500 });

    expect(create({ locale: 'en' }).getText('a')).toBe('A');
    expect(log).toHaveBeenCalledOnce();
  });
});

describe('an asynchronous bundle', () => {
  it('comes with the first file that exists, and shares files with others', async () => {
    give({ i18n_en: 'a=A' });
    // `as const` keeps `async` at the literal type true, which a plain object would widen to
    // boolean.
    const configuration = { url: path('i18n.properties'), locale: 'de', async: true } as const;
    const [bundle] = await Promise.all([
      ResourceBundle.create(configuration),
      ResourceBundle.create(configuration),
    ]);

    expect(bundle.getText('a')).toBe('A');
    // Two bundles are created at the same time, yet each file is requested once. The synchronous
    // bundle below finds `i18n_en` already loaded and asks for nothing.
    expect(requested()).toEqual(['i18n_de', 'i18n_en']);
    create({ locale: 'en' });
    expect(requested()).toEqual([]);
  });

  it('comes without any file, too', async () => {
    const bundle = await ResourceBundle.create({ url: path('i18n.properties'), async: true });
    expect(bundle.getText('a', [], true)).toBeUndefined();
  });

  it('does not make a synchronous one wait for a file', async () => {
    give({ i18n_de: 'a=A' });
    const promise = ResourceBundle.create({
      url: path('i18n.properties'),
      locale: 'de',
      async: true,
    });
    expect(create({ locale: 'de' }).getText('a')).toBe('A');
    // The asynchronous request is still open, and a synchronous caller cannot wait for it, so the
    // same file is requested a second time.
    expect(network.requests.map(({ isSync }) => isSync)).toEqual([false, true]);
    expect((await promise).getText('a')).toBe('A');
  });
});

describe('terminologies and enhancements', () => {
  const source = (name: string) => ({ bundleUrl: path(`${name}.properties`) });
  // A function and not a constant, because the paths depend on the folder of the running test.
  const configuration = () => ({
    locale: 'de-CH',
    terminologies: { oil: source('oil'), retail: source('retail') },
    activeTerminologies: ['retail', 'unknown', 'oil'],
    enhanceWith: [
      source('first'),
      { ...source('last'), terminologies: { oil: source('lastOil') } },
    ],
  });

  it('go before the texts of the bundle, the last enhancement first', () => {
    const names = ['lastOil', 'last', 'first', 'retail', 'oil', 'i18n'];
    names.forEach((name, index) => {
      // Each file has the keys up to its own rank: `lastOil` has only `key0`, while `i18n` has
      // `key0` to `key5`. As the files are in order of precedence, `key2` is found first in
      // `first`, and a wrong order would give another name for at least one key.
      const keys = names.slice(0, index + 1).map((_, rank) => `key${rank}=${name}`);
      give({ [`${name}_de`]: keys.join('\n') });
    });
    const bundle = create(configuration());
    expect(names.map((_, index) => bundle.getText(`key${index}`))).toEqual(names);
  });

  it('of which terminologies end at the language', () => {
    create(configuration()).getText('none', [], true);
    // A terminology has neither a fallback language nor a file without a suffix, so the bundle's
    // own texts take over after `oil_de`.
    expect(requested().filter((file) => file.startsWith('oil'))).toEqual(['oil_de_CH', 'oil_de']);
  });

  it('are there again in a bundle that is created anew', () => {
    give({ i18n_de: 'a=A', oil_de: 'a=oil' });
    // The text `oil` shows that the new bundle has kept its terminologies and not just the
    // address. A bundle made with the constructor alone cannot be created anew.
    const again = create(configuration())._recreate() as ResourceBundle;
    expect(again.getText('a')).toBe('oil');
    expect(() => new ResourceBundle({ url: 'i18n.properties' })._recreate()).toThrow(
      "can't be recreated",
    );
  });
});

it('asks a server for texts in its way', () => {
  // The language goes into the query, before the fragment, and existing parameters stay.
  network.answer(path('texts.lyrtextbundle?app=1&kaw-language=HE#x'), 'a=A');
  const bundle = create({ url: path('texts.lyrtextbundle?app=1#x'), locale: 'he' });

  expect(bundle.getText('a')).toBe('A');
  // An unknown key makes the bundle try the rest of its chain. The last step names no language in
  // the address and sends `*` in the header.
  bundle.getText('none', [], true);
  const languages = network.requests.map(({ url, headers }) => [
    url.replace(/.*\//, ''),
    headers['accept-language'],
  ]);
  expect(languages).toEqual([
    ['texts.lyrtextbundle?app=1&kaw-language=HE#x', 'he'],
    ['texts.lyrtextbundle?app=1&kaw-language=EN#x', 'en'],
    ['texts.lyrtextbundle?app=1#x', '*'],
  ]);
});

it('refuses files of other kinds', () => {
  // The kind is told by the ending of the path, and the query and fragment in the test above do
  // not get in the way.
  expect(() => create({ url: 'texts.json' })).toThrow(
    "resource URL 'texts.json' has unknown type (should be one of .properties,.lyrtextbundle)",
  );
});
