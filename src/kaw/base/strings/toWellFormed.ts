/** The text with a mark for each half of a surrogate pair, as an emoji leaves that was cut. URLs have no code for it. */
function toWellFormed(text: string): string {
  return text.replace(/\p{Surrogate}/gu, '\ufffd');
}

export default toWellFormed;
