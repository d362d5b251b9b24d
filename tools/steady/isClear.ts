/** How the engine words a mistake in a program. People can do nothing with that. */
const ENGINE_ERROR =
  /Cannot (read|set|convert|destructure|create)|is not (a function|iterable|a constructor|defined|an object)|^Invalid (array|string) length|^undefined|Reduce of empty/;

/** Whether the message tells people what is wrong. */
export const isClear = (message: string): boolean => message !== '' && !ENGINE_ERROR.test(message);
