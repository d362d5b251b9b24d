import toHex from '../strings/toHex.ts';

/** The text as part of a name or of a quoted string in a style sheet. */
function encodeCSS(text: string): string {
  return text.replace(/[^A-Za-z0-9]/gu, (char) => `\\${toHex(char.codePointAt(0)!)} `);
}

export default encodeCSS;
