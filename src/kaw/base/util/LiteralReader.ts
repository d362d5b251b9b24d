import excerpt from '../strings/excerpt.ts';
import isForbiddenName from './isForbiddenName.ts';

/**
 * Reads script literals from text without running anything: objects with or without quoted member
 * names, lists, texts in single or double quotes, numbers, true, false, null and undefined. It
 * stops behind the literal, so it also serves for literals inside other text.
 */
export class LiteralReader {
  readonly text: string;
  position: number;
  private _depth = 0;

  constructor(text: string, position = 0) {
    this.text = text;
    this.position = position;
  }

  /** Reads a text that is one literal and nothing else. */
  static parseJS(text: string): unknown {
    const reader = new LiteralReader(text);
    const value = reader.readValue();
    reader.skipBlanks();
    if (reader.position < text.length) {
      reader.fail('Unexpected text behind the literal');
    }
    return value;
  }

  readValue(): unknown {
    this.skipBlanks();
    const character = this.text[this.position];

    if (character === '{') {
      return this.readObject();
    }
    if (character === '[') {
      return this.readList();
    }
    if (character === "'" || character === '"') {
      return this.readText();
    }
    return this.readWord();
  }

  protected readObject(): Record<string, unknown> {
    const object: Record<string, unknown> = {};

    this.readEntries('}', () => {
      const name = this.readMemberName();
      this.expect(':');
      const value = this.readValue();
      if (!isForbiddenName(name)) {
        object[name] = value;
      }
    });
    return object;
  }

  private readList(): unknown[] {
    const list: unknown[] = [];
    this.readEntries(']', () => list.push(this.readValue()));
    return list;
  }

  readMemberName(): string {
    const quoted = /['"]/.test(this.text[this.position]);
    return quoted ? this.readText() : this.match(/[\w$]+/y, 'Expected a member name');
  }

  /** Entries between brackets, separated by commas; one comma may end the list. */
  readEntries(end: string, readEntry: () => void): void {
    this.position++;
    this.skipBlanks();

    while (this.text[this.position] !== end) {
      this.nested(readEntry);
      this.skipBlanks();
      if (this.text[this.position] === ',') {
        this.position++;
        this.skipBlanks();
      } else if (this.text[this.position] !== end) {
        this.fail(`Expected ',' or '${end}'`);
      }
    }
    this.position++;
  }

  /** Reads what lies one level deeper. There is a limit, far from that of the call stack. */
  nested<Result>(read: () => Result): Result {
    if (++this._depth > MAX_DEPTH) {
      this.fail('Too deeply nested');
    }
    const result = read();
    this._depth--;
    return result;
  }

  readText(): string {
    const quote = this.text[this.position++];
    let text = '';

    while (this.text[this.position] !== quote) {
      if (this.position >= this.text.length) {
        this.fail('Text without closing quote');
      }
      text += this.text[this.position] === '\\' ? this.readEscape() : this.text[this.position++];
    }
    this.position++;
    return text;
  }

  private readEscape(): string {
    const code = this.match(/\\(?:u[\da-fA-F]{4}|x[\da-fA-F]{2}|[^ux])/y, 'Incomplete escape');
    const letter = code[1];

    if (letter === 'u' || letter === 'x') {
      return String.fromCharCode(Number.parseInt(code.slice(2), 16));
    }
    return ESCAPES[letter] ?? letter;
  }

  readWord(): unknown {
    const word = this.match(/[-+]?(?:[\w$.]*\d[eE][-+]\d+|[\w$.]+)/y, 'Expected a value');

    if (word in WORDS) {
      return WORDS[word as keyof typeof WORDS];
    }
    const number = Number(word);
    if (Number.isNaN(number)) {
      this.position -= word.length;
      this.fail(`Unexpected '${word}'`);
    }
    return number;
  }

  skipBlanks(): void {
    while (/\s/.test(this.text[this.position] ?? '')) {
      this.position++;
    }
  }

  expect(text: string): void {
    if (!this.take(text)) {
      this.fail(`Expected '${text}'`);
    }
  }

  /** Goes on behind the text if it stands at the position, after blanks. */
  take(text: string): boolean {
    this.skipBlanks();
    const found = this.text.startsWith(text, this.position);
    if (found) {
      this.position += text.length;
    }
    return found;
  }

  /** Reads what the sticky pattern finds at the position, which must be something. */
  match(pattern: RegExp, problem: string): string {
    return this.find(pattern) ?? this.fail(problem);
  }

  /** Reads what the sticky pattern finds at the position, if it finds anything. */
  find(pattern: RegExp): string | undefined {
    pattern.lastIndex = this.position;
    const found = pattern.exec(this.text)?.[0];
    this.position += found?.length ?? 0;
    return found;
  }

  /** The error says in its members where the problem is: `at` which position of `text`. */
  fail(problem: string): never {
    const { text, position: at } = this;
    const message = `${excerpt(problem)} at position ${at} of ${excerpt(text, at)}`;
    throw Object.assign(new SyntaxError(message), { text, at });
  }
}

const MAX_DEPTH = 200;

const ESCAPES: Record<string, string> = { b: '\b', f: '\f', n: '\n', r: '\r', t: '\t', v: '\v' };

const WORDS = { __proto__: null, true: true, false: false, null: null, undefined, NaN: Number.NaN };

export default LiteralReader;
