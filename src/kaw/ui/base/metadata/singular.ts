/** Guesses the singular of an English plural: "entries" gives "entry", "boxes" "box". */
const ENDINGS: [RegExp, string][] = [
  [/children$/i, 'child'],
  [/ies$/, 'y'],
  [/(x|sh|ch|ss|o)es$/, '$1'],
  [/([^s])s$/, '$1'],
];

function singular(plural: string): string {
  const ending = ENDINGS.find(([pattern]) => pattern.test(plural));
  return ending ? plural.replace(...ending) : plural;
}
export default singular;
