import { Lib } from './Lib.ts';

/** The texts of the core library for all values of an enumeration. Their keys begin with the prefix. */
function readStateTexts(prefix: string, values: Record<string, string>): Map<string, string> {
  const bundle = Lib.getResourceBundleFor('kaw.ui.core');
  return new Map(
    Object.values(values).map((value) => [
      value,
      bundle.getText(`${prefix}_${value.toUpperCase()}`),
    ]),
  );
}
export default readStateTexts;
