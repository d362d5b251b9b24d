/** 24 o'clock, the end of a day. Formats know only hour 0, so texts are rewritten on their way in and out. */
import DatePattern from '../../ui/core/format/DatePattern.ts';

const hours24 = {
  /** Whether the hours of a text in the pattern read 24. */
  isIn(text: string, pattern: string): boolean {
    const position = findHours(pattern);
    return position >= 0 && text.startsWith('24', position);
  },

  /** Any other text stays as it is. */
  toZero(text: string, pattern: string): string {
    return hours24.isIn(text, pattern) ? withHours(text, findHours(pattern), '00') : text;
  },

  /** A text that isn't midnight stays as it is. */
  fromZero(text: string, pattern: string): string {
    const position = findHours(pattern);
    return position < 0 || /[1-9]/.test(text) ? text : withHours(text, position, '24');
  },
};

export default hours24;

/** Where the hours from 0 to 23 begin in a text; -1 where the pattern has none. */
function findHours(pattern: string): number {
  let position = 0;
  for (const part of DatePattern.parse(pattern)) {
    if (part.type === 'hour0_23') {
      return position;
    }
    position += part.type === 'text' ? part.value.length : part.digits;
  }
  return -1;
}

function withHours(text: string, position: number, hours: string): string {
  return text.slice(0, position) + text.slice(position).replace(/^ ?\d\d?/, hours);
}
