/*
 * Checks how settings are read from the configuration provider, the local storage and setter
 * calls, including defaults, malformed values and names inherited from Object. Most tests write a
 * raw value with configure and compare what the reading function makes of it. The configuration is
 * shared by the tests, and only the local storage is cleared after each one, so a test sets the
 * values it relies on itself. The field help endpoint works through its import alone, by listening
 * for messages on the window.
 */
import { afterEach, describe, expect, it, vi } from 'vitest';
import GlobalConfigurationProvider from '../../../../src/kaw/base/config/GlobalConfigurationProvider.ts';
import Localization from '../../../../src/kaw/base/i18n/Localization.ts';
import Log from '../../../../src/kaw/base/Log.ts';
import '../../../../src/kaw/ui/core/boot/FieldHelpEndpoint.ts';
import Configuration from '../../../../src/kaw/ui/core/Configuration.ts';
import CacheManagerNOP from '../../../../src/kaw/ui/core/cache/CacheManagerNOP.ts';
import getCompatibilityVersion from '../../../../src/kaw/ui/core/getCompatibilityVersion.ts';
import Supportability from '../../../../src/kaw/ui/core/Supportability.ts';

const configure = GlobalConfigurationProvider.set;
// the defaults count here, not what the tests begin with
window['kaw-ui-config'] = {};

afterEach(() => localStorage.clear());

describe('getCompatibilityVersion', () => {
  // Own and common versions are set anew in each row, undefined meaning not set. A feature's own
  // version wins over the common one, as in the last row, and the patch number is dropped:
  // '1.20.5' gives 1.20. 'toString' gets the general default 1.14, so a name that objects inherit
  // is not mistaken for a known feature.
  it.each([
    [undefined, '1.14', undefined, undefined],
    ['xx-test', '1.15', undefined, undefined],
    ['kawCoreBindingSyntax', '1.24', undefined, undefined],
    ['toString', '1.14', undefined, undefined],
    ['xx-test', '1.20', '1.20.5', undefined],
    ['kawCoreBindingSyntax', '1.134', '1.20.5', 'Edge'],
    ['xx-test', '1.20', '1.20.5', 'Edge'],
  ])('for %s is %s where xx-test has %s and all have %s', (feature, expected, own, common) => {
    configure('kawUiCompatVersionXxTest', own);
    configure('kawUiCompatVersion', common);
    expect(getCompatibilityVersion(feature).toString()).toBe(expected);
  });
});

describe('Supportability', () => {
  it('takes flags from the configuration and from the local storage', () => {
    expect([Supportability.isDebugModeEnabled(), Supportability.isStatisticsEnabled()]).toEqual([
      false,
      false,
    ]);
    // One flag is written 'x' and the other 'X'; both count as switched on.
    localStorage.setItem('kaw-ui-debug', 'x');
    localStorage.setItem('kaw-ui-statistics', 'X');
    expect([Supportability.isDebugModeEnabled(), Supportability.isStatisticsEnabled()]).toEqual([
      true,
      true,
    ]);
    expect(Supportability.getSupportSettings()).toBeNull();
    configure('kawUiSupport', 'true,silent');
    expect(Supportability.getSupportSettings()).toEqual(['true', 'silent']);
  });

  it('lives without local storage', () => {
    // Reading the storage can throw in a browser that blocks it. The debug flag then falls back to
    // false, while statistics still come from the configuration.
    vi.spyOn(Storage.prototype, 'getItem').mockImplementation(() => {
      throw new Error('switched off');
    });
    configure('kawStatistics', true);
    expect(Supportability.isDebugModeEnabled()).toBe(false);
    expect(Supportability.isStatisticsEnabled()).toBe(true);
    // Taken back because afterEach clears only the local storage.
    configure('kawStatistics', undefined);
  });
});

describe('Configuration', () => {
  // Just the words 'true' and 'false' become booleans; other text is split at its commas into a
  // list.
  it.each([
    [undefined, false],
    ['false', false],
    ['true', true],
    ['a,b', ['a', 'b']],
  ])('reads the adaptation setting %j', (value, expected) => {
    configure('kawUiXxNorva2Adaptation', value);
    expect(Configuration.getNorva2Adaptation()).toEqual(expected);
  });

  const service = { url: '/x', connector: 'Other' };
  // A plain path becomes the url of one LrepConnector service, while JSON text and a ready array
  // are taken as lists of services. '{}' is valid JSON but not a list, so it yields no services.
  it.each([
    [undefined, [{ url: '/kaw/bc/lrep', connector: 'LrepConnector' }]],
    ['/flex', [{ url: '/flex', connector: 'LrepConnector' }]],
    [JSON.stringify([service]), [service]],
    [[service], [service]],
    ['', []],
    ['{}', []],
  ])('reads the flexibility services %j', (value, expected) => {
    configure('kawUiFlexibilityServices', value);
    expect(Configuration.getFlexibilityServices()).toEqual(expected);
  });

  it('applies settings through their setters', () => {
    const warning = vi.spyOn(Log, 'warning').mockReturnValue();
    const Formatting = (globalThis as any).kaw.ui.requireSync('kaw/base/i18n/Formatting');

    const changes: unknown[] = [];
    // Collects the change events. Language and text direction are set by one applySettings call
    // and have to arrive together, so a single entry is expected, not two.
    Localization.attachChange(({ language, rtl }) => changes.push([language, rtl]));

    Configuration.applySettings({
      language: 'fr',
      RTL: true,
      unknown: 1,
      formatSettings: { languageTag: 'it', other: 2 },
    });

    expect(changes).toEqual([['fr', true]]);
    expect(Formatting.getLanguageTag().toString()).toBe('it');
    // The second warning comes from the nested formatSettings, whose unknown keys are ignored in
    // the same way without stopping the valid ones.
    expect(warning.mock.calls.map(([message]) => message)).toEqual([
      "Configuration.applySettings: unknown setting 'unknown' ignored",
      "Configuration.applySettings: unknown setting 'other' ignored",
    ]);
  });
});

describe('FieldHelpEndpoint', () => {
  // A plain Event has neither data nor origin, so both are attached to it. The origin is that of
  // the page unless a test gives another.
  const send = (data: unknown, origin = location.origin) =>
    window.dispatchEvent(Object.assign(new Event('message'), { data, origin }));
  const start = { service: 'kaw.tavelin.services.StartTavelin' };

  it('starts and stops the field help for messages of its own origin', async () => {
    const calls: string[] = [];
    const instance = {
      activate: (update: (hotspots: object[]) => void) => update([{ id: 1 }]),
      deactivate: () => calls.push('stopped'),
    };
    // Registered under the name by which the endpoint loads the field help, so that it gets this
    // instance. Activating it reports one hotspot immediately.
    (globalThis as any).kaw.ui.define('kaw/ui/core/fieldhelp/FieldHelp', [], () => ({
      getInstance: () => instance,
    }));
    const post = vi.spyOn(window, 'postMessage').mockImplementation((text) => calls.push(text));

    // These five must have no effect: two foreign origins, broken JSON, no data, and a service
    // name that exists on every object by inheritance.
    send(start, 'https://other.example');
    send(start, 'null');
    send('{broken');
    send(null);
    send({ service: 'toString' });
    await vi.waitFor(() => expect(calls).toEqual([]));
    // The message may be JSON text or an object, and one of each is sent. Two calls are awaited:
    // the posted hotspots and the stop.
    send(JSON.stringify(start));
    send({ service: 'kaw.tavelin.services.StopTavelin' });
    await vi.waitFor(() => expect(calls).toHaveLength(2));

    expect(JSON.parse(calls[0])).toEqual({
      service: 'kaw.tavelin.services.UpdateHotspots',
      type: 'request',
      body: { hotspots: [{ id: 1 }] },
    });
    // The answer is addressed to the page's own origin, so no other one receives the hotspots.
    expect(post).toHaveBeenCalledWith(calls[0], location.origin);
    expect(calls[1]).toBe('stopped');
  });
});

it('finds nothing in the cache that stands in for one', async () => {
  await CacheManagerNOP.set('key', 1);
  expect(await CacheManagerNOP.has('key')).toBe(false);
  expect(await CacheManagerNOP.get('key')).toBeUndefined();
  expect(await CacheManagerNOP.init()).toBe(CacheManagerNOP);
});
