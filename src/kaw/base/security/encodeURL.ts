import toHex from '../strings/toHex.ts';
import toWellFormed from '../strings/toWellFormed.ts';

/** The text as part of a URL's path, query or fragment. Only letters, digits and - _ . ~ stay. */
function encodeURL(text: string): string {
  return encodeURIComponent(toWellFormed(text)).replace(
    /[!'()*]/g,
    (char) => `%${toHex(char.charCodeAt(0)).toUpperCase()}`,
  );
}

export default encodeURL;
