import asPart from './asPart.ts';

/**
 * Puts values in place of the numbered placeholders of a message: "{0}" stands for the first. Two
 * apostrophes give one; text from an apostrophe before a brace up to the next apostrophe is literal.
 */
function formatMessage(pattern: string, ...values: unknown[]): string {
  const list = values.flat();

  return pattern.replace(
    /''|'([{}][^']*(?:''[^']*)*)(?:'|$)|\{(\d+)\}/g,
    (match, literal?: string, index?: string) => {
      if (index !== undefined) {
        return asPart(String(list[Number(index)] ?? ''));
      }
      return literal === undefined ? match.slice(1) : literal.replaceAll("''", "'");
    },
  );
}

export default formatMessage;
