/** The functions that every expression may use. */
export interface BuiltInFunction {
  key: string;
  /** Shown in lists. */
  title: string;
  description?: string;
  /** An entry is a fixed token, or empty for a parameter. Without a template there is one parameter. */
  template?: string[];
  /** Only these are offered. */
  allowed: boolean;
}

const TWO_PARAMETERS = ['', ',', ''];

/** By their keys in lower case. */
const CalculationBuilderBuiltInFunction: ReadonlyMap<string, BuiltInFunction> = new Map(
  [
    { key: 'ABS' },
    { key: 'CEIL' },
    { key: 'FLOOR' },
    { key: 'MAX', template: TWO_PARAMETERS },
    { key: 'MIN', template: TWO_PARAMETERS },
    { key: 'POWER', template: TWO_PARAMETERS },
    { key: 'ROUND', template: TWO_PARAMETERS },
    { key: 'SQRT' },
  ].map((record) => [record.key.toLowerCase(), { title: record.key, allowed: true, ...record }]),
);
export default CalculationBuilderBuiltInFunction;
