/** The colour keywords of CSS level 3 with their channels, by lower-case name. */
import names from 'color-name';

const colorKeywords: ReadonlyMap<string, readonly [number, number, number]> = new Map(
  Object.entries(names).filter(([name]) => name !== 'rebeccapurple'),
);

export default colorKeywords;
