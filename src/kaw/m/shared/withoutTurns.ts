const TURNS = /[\u202a-\u202e\u2066-\u2069]/g;

/** The text without marks that would turn round what stands behind it, such as a number. */
function withoutTurns(text: string): string {
  return text.replace(TURNS, '');
}

export default withoutTurns;
