export type Condition = (value: unknown, condnum: number) => boolean;

/** One of the parts of a format code between its semicolons: tokens and literal texts. */
export abstract class Section<Token = unknown> {
  readonly mask: (Token | string)[] = [];
  /** Whether the section applies to a value, given `condnum`. */
  cond: Condition = () => true;
  condnum = 0;
  /** Red, green and blue in one number. */
  color: number | undefined;
  /** Whether a negative number shows its minus sign. */
  bsign = true;

  /**
   * Takes the token at the start of the text, which is the rest of the section's code, and answers
   * its length. With 0 the first character is literal text, which the caller adds to `mask`.
   */
  abstract parse(text: string): number;

  /** The text of a value; the value itself where the section cannot show its kind. */
  abstract display<Value>(value: Value): string | Value;

  /** Called when the whole code of the section is taken, and its values are known. */
  finish(): void {}
}

export default Section;
