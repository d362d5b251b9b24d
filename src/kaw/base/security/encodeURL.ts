import toHex from '../strings/toHex.ts';

/** The text as part of a URL's path, query or fragment. Only letters, digits and - _ . ~ stay. */
function encodeURL(text: string): string {
  // half a surrogate pair has no encoding
  return encodeURIComponent(text.replace(/\p{Surrogate}/gu, '\ufffd')).replace(
    /[!'()*]/g,
    (char) => `%${toHex(char.charCodeAt(0)).toUpperCase()}`,
  );
}

export default encodeURL;
