/*
 * Checks that a list binding on the root of a message model announces new data once and gives out
 * the messages in their order, while a write through one of its contexts throws, logs an error and
 * leaves the data as it was.
 */
import { expect, it, vi } from 'vitest';
import Log from '../../../../../src/kaw/base/Log.ts';
import { Message } from '../../../../../src/kaw/ui/core/message/Message.ts';
import { MessageModel } from '../../../../../src/kaw/ui/model/message/MessageModel.ts';

it('shows the messages and lets nobody change them', () => {
  // Silenced, but its calls are kept, as the refused write is checked by its log entry too.
  const log = vi.spyOn(Log, 'error').mockImplementation(() => {});
  const model = new MessageModel();
  const list = model.bindList('/');
  const changed = vi.fn();
  list.attachChange(changed);
  model.setData([new Message({ message: 'a' }), new Message({ message: 'b' })]);

  expect(changed).toHaveBeenCalledOnce();
  expect(list.getContexts().map((context) => context.getProperty('message'))).toEqual(['a', 'b']);
  expect(() => list.getContexts()[0].setProperty('message', 'x')).toThrow('does not refer to');
  expect(log.mock.calls[0][0]).toContain("not implemented: Only 'OneWay' binding mode supported");
  expect(model.getProperty('/0/message')).toBe('a');
});
