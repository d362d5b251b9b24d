/*
 * Fires a message change on a bare processor right after creation and checks that the listener
 * hears of it later, once, with the message stored under its target.
 */
import { expect, it, vi } from 'vitest';
import { Message } from '../../../../../src/kaw/ui/core/message/Message.ts';
import { MessageProcessor } from '../../../../../src/kaw/ui/core/message/MessageProcessor.ts';
import { platform } from '../../../../support/platform.ts';

it('reports messages even if nobody has loaded the facade yet', async () => {
  const processor = new (class extends MessageProcessor {})();
  const message = new Message({ message: 'early', target: '/a', processor });
  const heard = vi.fn();
  processor.attachMessageChange(heard);

  processor.fireMessageChange({ newMessages: [message] });
  // Delivery is asynchronous: nothing may arrive before the flush.
  expect(heard).not.toHaveBeenCalled();
  await platform.flush();
  expect(heard).toHaveBeenCalledOnce();
  expect(processor.mMessages).toEqual({ '/a': [message] });
});
