/*
 * Covers three helpers around loading: the delay timer of a provider, the shared load of the
 * widget script, and the performance measures. The tests replace timers or single methods by
 * spies, and the hook below puts both back, so none depends on another.
 */
import { afterEach, expect, it, vi } from 'vitest';
import ObjectPath from '../../../../../src/kaw/base/util/ObjectPath.ts';
import { DelayedLoadingProvider } from '../../../../../src/kaw/ui/integration/util/DelayedLoadingProvider.ts';
import LumidraHelper from '../../../../../src/kaw/ui/integration/util/LumidraHelper.ts';
import Measurement from '../../../../../src/kaw/ui/integration/util/Measurement.ts';

afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

it('a loading delay has one timer, which goes with its provider', () => {
  vi.useFakeTimers();
  const provider = new DelayedLoadingProvider();

  provider.applyDelay(100);
  provider.applyDelay(300);
  // The second delay replaces the first: at 299 ms the provider still counts as delayed although
  // 100 ms are long over, and at 300 ms it stops.
  vi.advanceTimersByTime(299);
  expect(provider.getDelayed()).toBe(true);
  vi.advanceTimersByTime(1);
  expect(provider.getDelayed()).toBe(false);

  provider.applyDelay(100);
  provider.destroy();
  expect(vi.getTimerCount()).toBe(0);
});

it('the widget script is loaded once for all, and again after a failure', async () => {
  const setup = vi.fn();
  // The first include fails and the later ones set the widget API. Three successful loads, two of
  // them at the same time, must share one include, which makes two calls with the failed one.
  const include = vi
    .spyOn(LumidraHelper, '_includeScript')
    .mockRejectedValueOnce(new Error('offline'))
    .mockImplementation(async () => ObjectPath.set('kaw.qex.api.widget', { setup }));

  await expect(LumidraHelper.loadWidget()).rejects.toContain('There was a problem loading');
  await Promise.all([LumidraHelper.loadWidget(), LumidraHelper.loadWidget()]);
  await LumidraHelper.loadWidget();

  expect(include).toHaveBeenCalledTimes(2);
  expect(setup).toHaveBeenCalledOnce();
});

it('measures reach the timeline only while they are switched on', () => {
  expect(Measurement.start('off')).toBeNull();

  // Measuring is off by default here, as the null above shows, so the getter is overridden to
  // switch it on.
  vi.spyOn(Measurement, 'getActive').mockReturnValue(true);
  Measurement.start('on', 'what');
  expect(Measurement.hasEnded('on')).toBe(false);
  Measurement.end('on');

  expect(Measurement.hasEnded('on')).toBe(true);
  expect(performance.getEntriesByName('on')).toMatchObject([{ detail: 'what' }]);
});
