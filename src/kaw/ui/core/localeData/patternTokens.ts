/** Date patterns taken apart, so that they can be joined and changed without harm to quoted text. */

/** A run of one pattern letter, or literal text. */
export type PatternToken = { letter: string; length: number } | { text: string };

/** A quote that is never closed makes the rest text. */
const PIECES = /'((?:[^']|'')+)(?:'|$)|''|([A-Za-z])\2*|[^'A-Za-z]+/g;

const patternTokens = {
  parse(pattern: string): PatternToken[] {
    const tokens: PatternToken[] = [];

    for (const [piece, quoted, letter] of pattern.matchAll(PIECES)) {
      if (letter) {
        tokens.push({ letter, length: piece.length });
      } else {
        tokens.push({ text: quoted?.replaceAll("''", "'") ?? (piece === "''" ? "'" : piece) });
      }
    }

    return tokens;
  },

  toPattern(tokens: readonly PatternToken[]): string {
    let pattern = '';
    let literal = '';

    for (const token of tokens) {
      if ('text' in token) {
        literal += token.text;
      } else {
        pattern += patternTokens.quote(literal) + token.letter.repeat(token.length);
        literal = '';
      }
    }

    return pattern + patternTokens.quote(literal);
  },

  /** A pattern that writes a text as it is; placeholders keep their form. */
  quote(text: string): string {
    return text.replaceAll("'", "''").replace(/[A-Za-z](?:[^{}]*[A-Za-z])?/g, "'$&'");
  },

  /** Puts whole patterns into a pattern with the placeholders {0} and {1}. */
  join(template: string, first: string, second: string): string {
    const tokens = template
      .split(/(\{[01]\})/)
      .map((piece) => (piece === '{0}' ? first : piece === '{1}' ? second : piece))
      .flatMap((piece) => patternTokens.parse(piece));

    return patternTokens.toPattern(tokens);
  },
};

export default patternTokens;
