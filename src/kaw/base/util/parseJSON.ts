/**
 * Reads JSON that comes from a server. The error names the place but quotes nothing, as the engine's own
 * does: errors get into logs, and the text can hold what nobody else should read.
 */
// biome-ignore lint/suspicious/noExplicitAny: JSON of others
function parseJSON(text: string, subject = 'The text'): any {
  try {
    return JSON.parse(text);
  } catch (error) {
    const place = / at position \d+/.exec(String(error))?.[0] ?? '';
    throw new SyntaxError(`${subject} is not valid JSON${place}`);
  }
}

export default parseJSON;
