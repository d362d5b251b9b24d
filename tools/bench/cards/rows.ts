/** The data of a round, the card that holds it, and the check that a result shows it. */

export interface Row {
  name: string;
  value: number;
}

/**
 * Gives the rows of one round after another, the same on every side. No name ever comes back, and a
 * value only after 9,000 others, so that no cache can answer.
 */
export function rowSource(length: number): () => Row[] {
  let round = 0;

  return () => {
    round += 1;
    return Array.from({ length }, (_, index) => ({
      name: `${round.toString(36).padStart(2, '0')}-${index}`,
      value: 1000 + (((round * length + index) * 3733) % 8999),
    }));
  };
}

export function manifestOf(type: string, rows: Row[], content: object): string {
  return JSON.stringify({
    'kaw.app': { id: 'bench.card', type: 'card' },
    'kaw.card': { type, header: { title: 'Sales' }, content: { data: { json: rows }, ...content } },
  });
}

export function expectTexts(result: string | null | undefined, texts: unknown[]): void {
  const missing = texts.find((text) => !result?.includes(String(text)));
  if (missing !== undefined) {
    throw new Error(`The result does not show "${missing}"`);
  }
}

export function expectRows(result: string | null | undefined, rows: Row[]): void {
  expectTexts(result, rows.flatMap(Object.values));
}
