/*
 * Publishes one question on a bus and reads the answers as soon as publish returns, since each
 * subscriber pushes into the data object passed along. Answers come in the order of subscription.
 */
import { expect, it } from 'vitest';
import { EventBus } from '../../../../src/kaw/ui/core/EventBus.ts';

it('brings the answers of all subscribers back at once, unless it is suspended', () => {
  const bus = new EventBus();
  const ask = () => {
    const data: { answers: string[] } = { answers: [] };
    bus.publish('channel', 'question', data);
    return data.answers.join();
  };
  const once = (channelId: string, eventId: string, data: any) => {
    data.answers.push(`${channelId} ${eventId}`);
    // Leaving during the running publish must not make the bus skip the next subscriber: "one"
    // still answers.
    bus.unsubscribe('channel', 'question', once);
  };
  function answer(this: { name: string }, _channelId: string, _eventId: string, data: any) {
    data.answers.push(this.name);
  }
  const [one, two] = [{ name: 'one' }, { name: 'two' }];
  bus.subscribe('channel', 'question', once);
  bus.subscribe('channel', 'question', answer, one);
  bus.subscribe('channel', 'question', answer, two);
  bus.subscribe('other', 'question', answer, two);

  expect(ask()).toBe('channel question,one,two');
  // The listener object belongs to the subscription, so "two" stays with the same function.
  bus.unsubscribe('channel', 'question', answer, one);
  expect(ask()).toBe('two');
  bus.suspend();
  expect(ask()).toBe('');
  bus.resume();
  expect(ask()).toBe('two');
  bus.destroy();
  expect(ask()).toBe('');
});
