const ENTITIES: Record<string, string> = {
  '&': '&amp;',
  '<': '&lt;',
  '>': '&gt;',
  '"': '&quot;',
  "'": '&#39;',
};

/**
 * The text as content or as quoted attribute value of XML and HTML. Control characters, which XML
 * doesn't allow, become the replacement character.
 */
function encodeXML(text: string): string {
  // biome-ignore lint/suspicious/noControlCharactersInRegex: they are what is looked for
  return text.replace(/[&<>"'\0-\x08\x0b\x0c\x0e-\x1f\x7f]/g, (char) => ENTITIES[char] ?? '\ufffd');
}

export default encodeXML;
