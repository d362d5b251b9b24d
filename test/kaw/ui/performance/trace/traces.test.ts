/*
 * Checks the tracing of user interactions from its settings to the beacons it sends. The first
 * groups cover step names on elements and how the configuration decides whether and where to
 * report, with FESR.setActive mocked. The last group switches the trace on for real: Interaction
 * begins as a set of stubs whose methods are replaced after activation, so its tests must wait for
 * that and switch everything off again afterwards.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import GlobalConfigurationProvider from '../../../../../src/kaw/base/config/GlobalConfigurationProvider.ts';
import Log from '../../../../../src/kaw/base/Log.ts';
import URLConfigurationProvider from '../../../../../src/kaw/ui/base/config/URLConfigurationProvider.ts';
import FESR from '../../../../../src/kaw/ui/performance/trace/FESR.ts';
import FESRHelper from '../../../../../src/kaw/ui/performance/trace/FESRHelper.ts';
import Interaction from '../../../../../src/kaw/ui/performance/trace/Interaction.ts';
import initTraces from '../../../../../src/kaw/ui/performance/trace/initTraces.ts';
import { platform } from '../../../../support/platform.ts';

/** An element as far as the traces know it. */
function createElement(id: string): any {
  const values: Record<string, unknown> = {};
  return {
    getId: () => id,
    // Reads with one argument and writes with two; an unset key reads as null.
    data: (key: string, value?: unknown) =>
      value === undefined ? (values[key] ?? null) : (values[key] = value),
  };
}

describe('FESRHelper', () => {
  it('keeps step names beside the other settings of an element', () => {
    const element = createElement('a');
    // All custom settings share one object, so storing a step name has to merge into it and keep
    // 'other'.
    element.data('kaw-ui-custom-settings', { other: { press: 'other' } });

    expect(FESRHelper.getSemanticStepname(element, 'press')).toBeUndefined();
    FESRHelper.setSemanticStepname(element, 'press', 'order');
    FESRHelper.setSemanticStepname(element, 'afterClose', 'closed');

    expect(FESRHelper.getSemanticStepname(element, 'press')).toBe('order');
    expect(FESRHelper.getSemanticStepname(element, 'change')).toBeUndefined();
    expect(FESRHelper.getSemanticStepname(undefined, 'press')).toBeUndefined();
    expect(element.data('kaw-ui-custom-settings').other).toEqual({ press: 'other' });
  });
});

describe('initTraces', () => {
  it.each([
    [undefined, false, undefined],
    ['', false, undefined],
    ['false', false, undefined],
    ['true', true, undefined],
    ['X', true, undefined],
    ['/beacon', true, '/beacon'],
  ])('with the setting %j', (setting, active, url) => {
    const setActive = vi.spyOn(FESR, 'setActive').mockReturnValue();
    // a frozen key keeps its first value, so the provider answers for it here
    vi.spyOn(GlobalConfigurationProvider, 'get').mockImplementation((key) =>
      key === 'kawUiFesr' ? setting : undefined,
    );
    // Only `get` is mocked, so this call really runs; it comes after the mocks so that initTraces
    // asks them anew.
    GlobalConfigurationProvider.set('kawUiTheme', 'clears the cache');
    initTraces();
    expect(setActive).toHaveBeenCalledWith(active, url);
  });

  // A path from the page address is accepted, but a full address on another host is dropped,
  // leaving the trace on without a URL. It counts only when the application names the same one.
  it.each([
    ['/beacon', undefined, '/beacon'],
    ['https://stranger.example/beacon', undefined, undefined],
    ['https://collector.example/', 'https://collector.example/', 'https://collector.example/'],
  ])('with %j in the address of the page, and %j by the application', (asked, own, url) => {
    const setActive = vi.spyOn(FESR, 'setActive').mockReturnValue();
    vi.spyOn(URLConfigurationProvider, 'get').mockReturnValue(asked);
    vi.spyOn(GlobalConfigurationProvider, 'get').mockReturnValue(own);
    GlobalConfigurationProvider.set('kawUiTheme', 'clears the cache');
    initTraces();
    expect(setActive).toHaveBeenCalledWith(true, url);
  });
});

describe('interactions', () => {
  const beacons: string[] = [];

  beforeEach(async () => {
    Object.assign(navigator, { sendBeacon: (_url: string, text: string) => beacons.push(text) });
    FESR.setActive(true, '/beacon');
    // Waits until the real methods have replaced the stubs. This needs real timers, so the fake
    // ones come afterwards.
    await vi.waitFor(() => expect(Interaction.getPending).not.toBe(stub.getPending));
    vi.useFakeTimers();
  });

  afterEach(() => {
    // Closes an interaction still open before clearing the list, so nothing carries over to the
    // next test.
    Interaction.end();
    Interaction.clear();
    beacons.length = 0;
    vi.useRealTimers();
    FESR.setActive(false);
  });

  // A copy taken while the tests are collected, before beforeEach activates the trace, so it keeps
  // the inactive methods.
  const stub = { ...Interaction };

  it('do nothing while the trace is off', () => {
    expect(stub.getAll()).toEqual([]);
    expect(stub.notifyAsyncStep()).toBeTypeOf('function');
  });

  it('last until all that they started is done', () => {
    const button = createElement('button');
    FESRHelper.setSemanticStepname(button, 'click', 'order');

    Interaction.notifyEventStart({ type: 'click', srcControl: button });
    const endStep = Interaction.notifyAsyncStep();
    Interaction.notifyShowBusyIndicator(button);
    Interaction.notifyEventEnd();
    vi.advanceTimersByTime(300);
    endStep();
    // A second call must not count as the end of another step.
    endStep();
    vi.advanceTimersByTime(200);
    // 500 ms have passed and the step is done, but the busy indicator still holds the interaction
    // open.
    expect(Interaction.getAll()).toEqual([]);
    Interaction.notifyHideBusyIndicator(button);
    vi.runAllTimers();

    const [interaction] = Interaction.getAll();
    expect(interaction).toMatchObject({ event: 'click', trigger: 'button', stepName: 'order' });
    // 300 ms until the step ended plus 200 ms until the indicator was hidden; the time that
    // runAllTimers adds does not count.
    expect(Math.round(interaction.duration)).toBe(500);
    expect(Math.round(interaction.busyDuration)).toBe(500);
    expect(JSON.parse(beacons[0])).toMatchObject({ event: 'click', trigger: 'button' });
  });

  it('reach their controls where the address of the page names no URL that they can be sent to', () => {
    const log = vi.spyOn(Log, 'error').mockImplementation(() => {});
    const sendBeacon = vi.fn().mockThrow(new TypeError('Beacons are only supported over HTTP(S).'));
    Object.assign(navigator, { sendBeacon });
    FESR.setActive(true, 'on:1');

    for (const type of ['mousedown', 'click', 'click']) {
      Interaction.notifyEventStart({ type });
      Interaction.notifyEventEnd();
    }
    // After the first failed beacon no other is tried, so there is one log entry and one attempt,
    // while interactions are still recorded.
    expect([log.mock.calls.length, sendBeacon.mock.calls.length]).toEqual([1, 1]);
    expect(Interaction.getAll().length).toBe(2);
  });

  it('mark their requests with a passport of their own', () => {
    const passport = () => {
      // This request is opened but never sent, which must not disturb the passport of the next
      // one.
      new XMLHttpRequest().open('GET', 'x');
      const request = new XMLHttpRequest();
      request.open('GET', 'x');
      request.send();
      return platform.network.requests.at(-1)!.headers['kaw-passport'];
    };

    const first = passport();
    expect(passport()).toBe(first);
    Interaction.notifyEventStart({ type: 'click' });
    expect(passport()).not.toBe(first);
    // A new interaction changes the passport, but its first 20 characters stay the same.
    expect(passport().slice(0, 20)).toBe(first.slice(0, 20));

    FESR.setActive(false);
    // With the trace off, requests carry no passport header at all.
    expect(passport()).toBeUndefined();
  });
});
