/*
 * Looks modules up by their string ids once the engine has started, and checks that the classic
 * context prefers its own classes and otherwise gives the same ones as the global require.
 */
import { beforeAll, expect, it } from 'vitest';
import '../../../../src/kaw/viz/classic/library.ts';
import OtherDataset from '../../../../src/kaw/viz/api/data/CrosstableDataset.ts';
import CrosstableDataset from '../../../../src/kaw/viz/classic/api/data/CrosstableDataset.ts';
import startEngine from '../../../../src/kaw/viz/classic/startEngine.ts';
import Scaler from '../../../../src/kaw/viz/classic/util/Scaler.ts';
import Logger from '../../../../src/kaw/viz/framework/common/log/Logger.ts';

beforeAll(startEngine);

it('finds the classic engine by its plain ids, first of all in its own context', () => {
  const { require } = kaw.viz.moduleloader;
  const classic = require.config({ context: 'classic' });
  const dataset = 'kaw/viz/api/data/CrosstableDataset';

  // One id stands for two classes here, so the result depends on the context that is asked.
  expect([classic(dataset), require(dataset)]).toEqual([CrosstableDataset, OtherDataset]);
  expect([classic('kaw/viz/util/Scaler'), require('kaw/viz/util/Scaler')]).toEqual([
    Scaler,
    Scaler,
  ]);
  // With an array of ids, the return value is that of the callback.
  expect(classic(['kaw/viz/base/Logger'], (logger: unknown) => logger)).toBe(Logger);
  expect(classic('kaw/viz/nothing')).toBeUndefined();
});
