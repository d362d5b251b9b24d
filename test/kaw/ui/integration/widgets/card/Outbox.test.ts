/*
 * Checks that callbacks waiting for an Outbox to empty run once its one pending promise has
 * settled, and that one that throws is logged and does not keep the next from its turn.
 */
import { expect, it, vi } from 'vitest';
import Log from '../../../../../../src/kaw/base/Log.ts';
import { Outbox } from '../../../../../../src/kaw/ui/integration/widgets/card/Outbox.ts';

it('runs all that has waited for the last form, also where one of it fails', async () => {
  const error = vi.spyOn(Log, 'error').mockImplementation(() => {});
  const outbox = new Outbox();
  const done = vi.fn();
  const sending = outbox.add(Promise.resolve());
  outbox.whenEmpty(() => {
    throw new Error('An extension fails as it ends');
  });
  outbox.whenEmpty(done);
  expect(done).not.toHaveBeenCalled();

  await sending;
  expect([done.mock.calls.length, error.mock.calls.length]).toEqual([1, 1]);
  error.mockRestore();
});
