import toHex from '../strings/toHex.ts';

/** The text as part of a quoted string of a script that stands in markup. */
function encodeJS(text: string): string {
  return text.replace(/[^\w .,]/g, (char) => `\\u${toHex(char.charCodeAt(0), 4)}`);
}

export default encodeJS;
