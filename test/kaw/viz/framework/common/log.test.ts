/*
 * Tests the logger from the calls that create events to the appenders that receive them. Events
 * are logged by level, and the assertions read what an in-memory collector, the console or a faked
 * network got. The logger is shared module state, so the hook after each test has to restore
 * appenders, the enabled state and mocked methods.
 */
import { afterEach, expect, it, vi } from 'vitest';
import Logger from '../../../../../src/kaw/viz/framework/common/log/Logger.ts';
import FunctionUtils from '../../../../../src/kaw/viz/framework/common/util/FunctionUtils.ts';
import { platform } from '../../../../support/platform.ts';

const { LEVEL } = Logger;

function collector(threshold: number, more?: object) {
  const messages: string[] = [];
  const doAppend = (_time: number, _level: number, message: string) => messages.push(message);
  return { threshold, messages, doAppend, ...more };
}

afterEach(() => {
  Logger.resetAppenders();
  Logger.enable();
  vi.restoreAllMocks();
});

it('hands an event to the appenders whose threshold it reaches, and details to profilers', () => {
  // The plain appender takes warn and error. The profiler stops info and warn at its ERROR
  // threshold but gets debug as well, since it has a profiling member, even one that is false.
  const [plain, profiler] = [collector(LEVEL.WARN), collector(LEVEL.ERROR, { profiling: false })];
  Logger.setAppenders([{ appender: plain }, { appender: profiler }]);

  for (const level of ['debug', 'info', 'warn', 'error'] as const) {
    Logger[level](level);
  }
  Logger.removeAppender(profiler);
  Logger.error('later');
  Logger.disable();
  Logger.error('unheard');

  expect(plain.messages).toEqual(['warn', 'error', 'later']);
  expect(profiler.messages).toEqual(['debug', 'error']);
});

it("throws a refusal as its filled text, after writing it to the runtime's log", () => {
  const written = vi.spyOn(console, 'error').mockImplementation(() => {});

  // In a string replacement "$&" stands for the matched text, so the arguments must be filled in
  // literally.
  expect(() => FunctionUtils.error('Field {1} of {0}', '$&', 'a')).toThrow(/^Field a of \$&$/);
  expect(String(written.mock.calls)).toContain('Field a of');
});

it('posts full batches one after the other', async () => {
  const batches: string[][] = [];
  platform.network.answer('POST https://log.example/', ({ body }) => {
    const events = JSON.parse(typeof body === 'string' ? body : new TextDecoder().decode(body!));
    batches.push(events.map(({ message }: { message: string }) => message));
    return '';
  });
  const appender = Object.assign(new Logger.AjaxAppender('https://log.example/'), {
    bufferSize: 2,
  });
  Logger.setAppenders([{ appender }]);

  for (const message of 'abcd') {
    Logger.info(message);
  }
  // With a buffer of two, four events make two posts, whose answers are awaited here.
  await platform.flush();
  expect(batches).toEqual([
    ['a', 'b'],
    ['c', 'd'],
  ]);
});
