/** The UTF-8 text encoder and decoder of a window, for hosts that have none. */

const labels = ['utf-8', 'utf8', 'unicode-1-1-utf-8', 'x-unicode20utf8'];
const replacement = 0xfffd;
const byteOrderMark = 0xfeff;

export class Utf8Encoder {
  readonly encoding = 'utf-8';

  encode(text = ''): Uint8Array {
    const source = String(text);
    // Three bytes per code unit are enough: a single unit needs at most three, and a surrogate
    // pair needs four for its two units.
    const bytes = new Uint8Array(source.length * 3);
    return bytes.slice(0, this.encodeInto(source, bytes).written);
  }

  /** Writes as many whole characters as there is room for. */
  encodeInto(text: string, target: Uint8Array): { read: number; written: number } {
    let read = 0;
    let written = 0;

    while (read < text.length) {
      const point = text.codePointAt(read)!;
      // ASCII takes a short path without an array. When the target is full, it falls through to
      // the check below, which ends the loop.
      if (point < 0x80 && written < target.length) {
        target[written++] = point;
        read++;
        continue;
      }
      // `codePointAt` joins valid pairs, so a value in this range is a lone surrogate. It is
      // written as U+FFFD, the bytes EF BF BD.
      const bytes = encodePoint(point >= 0xd800 && point <= 0xdfff ? replacement : point);
      if (written + bytes.length > target.length) {
        break;
      }
      target.set(bytes, written);
      written += bytes.length;
      // `read` counts code units, so a character beyond U+FFFF counts as two.
      read += point > 0xffff ? 2 : 1;
    }
    return { read, written };
  }
}

function encodePoint(point: number): number[] {
  // Makes a continuation byte from six bits of the character. For U+20AC the lead byte is 0xe0 | 2
  // = E2, and the tails are 82 and AC.
  const tail = (shift: number) => 0x80 | ((point >> shift) & 0x3f);

  if (point < 0x80) {
    return [point];
  }
  if (point < 0x800) {
    return [0xc0 | (point >> 6), tail(0)];
  }
  if (point < 0x10000) {
    return [0xe0 | (point >> 12), tail(6), tail(0)];
  }
  return [0xf0 | (point >> 18), tail(12), tail(6), tail(0)];
}

export class Utf8Decoder {
  readonly encoding = 'utf-8';
  readonly fatal: boolean;
  /**
   * When true, a leading byte order mark stays in the output.
   */
  readonly ignoreBOM: boolean;

  /** What a stream has left over from its last piece: a character whose bytes are incomplete. */
  private point = 0;
  private missing = 0;
  /**
   * The range in which the next byte must lie; some lead bytes narrow it for the byte right after
   * them.
   */
  private lowest = 0x80;
  private highest = 0xbf;
  private atStart = true;

  constructor(label = 'utf-8', options: { fatal?: boolean; ignoreBOM?: boolean } = {}) {
    if (!labels.includes(String(label).trim().toLowerCase())) {
      throw new RangeError(`TextDecoder: the encoding "${label}" is not supported`);
    }
    this.fatal = Boolean(options.fatal);
    this.ignoreBOM = Boolean(options.ignoreBOM);
  }

  decode(input?: ArrayBufferLike | ArrayBufferView, options: { stream?: boolean } = {}): string {
    const output = new TextBuffer();

    for (const byte of toBytes(input)) {
      // The unfitting byte isn't swallowed: E2 41 gives U+FFFD and then "A".
      if (this.missing > 0 && (byte < this.lowest || byte > this.highest)) {
        // the bytes so far are one broken character; this byte begins the next one
        this.reset();
        this.put(replacement, output, true);
      }
      if (this.missing > 0) {
        this.continueCharacter(byte, output);
      } else {
        this.beginCharacter(byte, output);
      }
    }

    // The end of the data leaves no character open: an incomplete one becomes a single U+FFFD. The
    // state is reset before `put`, which may throw, so the next call starts afresh.
    if (!options.stream) {
      const isBroken = this.missing > 0;
      this.reset();
      if (isBroken) {
        this.put(replacement, output, true);
      }
      this.atStart = true;
    }
    return output.toString();
  }

  private beginCharacter(byte: number, output: TextBuffer): void {
    if (byte < 0x80) {
      this.put(byte, output);
    } else if (byte >= 0xc2 && byte <= 0xdf) {
      this.expect(1, byte & 0x1f);
    } else if (byte >= 0xe0 && byte <= 0xef) {
      // no overlong forms, and no halves of surrogate pairs
      this.expect(2, byte & 0xf, byte === 0xe0 ? 0xa0 : 0x80, byte === 0xed ? 0x9f : 0xbf);
    } else if (byte >= 0xf0 && byte <= 0xf4) {
      // no overlong forms, and nothing beyond U+10FFFF
      this.expect(3, byte & 0x7, byte === 0xf0 ? 0x90 : 0x80, byte === 0xf4 ? 0x8f : 0xbf);
    } else {
      // Reached by stray continuation bytes, by C0 and C1, which could only begin overlong forms,
      // and by F5 and above.
      this.put(replacement, output, true);
    }
  }

  private continueCharacter(byte: number, output: TextBuffer): void {
    const point = (this.point << 6) | (byte & 0x3f);
    // Leaving out the range restores 80 to BF, since only the second byte of a character is ever
    // restricted.
    this.expect(this.missing - 1, point);
    if (this.missing === 0) {
      this.put(point, output);
    }
  }

  private expect(missing: number, point: number, lowest = 0x80, highest = 0xbf): void {
    this.missing = missing;
    this.point = point;
    this.lowest = lowest;
    this.highest = highest;
  }

  private reset(): void {
    this.expect(0, 0);
  }

  private put(point: number, output: TextBuffer, isBroken = false): void {
    if (isBroken && this.fatal) {
      this.atStart = true;
      throw new TypeError('TextDecoder: the data is not valid UTF-8');
    }
    // A byte order mark is dropped only as the first character; further on it is ordinary text.
    // `atStart` lasts across streamed pieces.
    if (!this.atStart || this.ignoreBOM || point !== byteOrderMark) {
      output.add(point);
    }
    this.atStart = false;
  }
}

function toBytes(input?: ArrayBufferLike | ArrayBufferView): Uint8Array {
  if (!input) {
    return new Uint8Array();
  }
  // A view may cover just part of its buffer, so its offset and length are kept.
  return ArrayBuffer.isView(input)
    ? new Uint8Array(input.buffer, input.byteOffset, input.byteLength)
    : new Uint8Array(input);
}

/** Joins code units in long pieces: a response body may have millions of them. */
class TextBuffer {
  private text = '';
  private units: number[] = [];

  add(point: number): void {
    if (point > 0xffff) {
      // Splits the character into a surrogate pair: U+1F600 becomes D83D DE00. The low half needs
      // no subtraction, as 0x10000 has no bits among the lowest ten.
      this.units.push(0xd800 + ((point - 0x10000) >> 10), 0xdc00 + (point & 0x3ff));
    } else {
      this.units.push(point);
    }
    // Each unit becomes an argument of `fromCharCode`, and engines limit how many a call can take.
    // With this check a piece has at most 8002.
    if (this.units.length > 8000) {
      this.flush();
    }
  }

  toString(): string {
    this.flush();
    return this.text;
  }

  private flush(): void {
    this.text += String.fromCharCode(...this.units);
    this.units = [];
  }
}
