import type { EnumValues } from '../EnumRegistry.ts';
import Log from '../Log.ts';

/** Turns configuration values, which often come as text, into the type that their reader asks for. */

/** The members of `Type` of the configuration. */
export type TypeName = 'boolean' | 'string' | 'string[]' | 'code' | 'function[]';

/** One of the value's types, an enumeration that the value must be a member of, or a conversion. */
// biome-ignore lint/suspicious/noExplicitAny: a conversion says itself what it takes
export type ValueType = TypeName | Enumeration | ((value: any) => unknown);

/** May carry functions beside its members. */
export type Enumeration = EnumValues;

// biome-ignore lint/suspicious/noExplicitAny: functions of others
type AnyFunction = (...args: any[]) => any;

export type ValueOf<T extends ValueType> = T extends 'boolean'
  ? boolean
  : T extends 'string'
    ? string
    : T extends 'string[]'
      ? string[]
      : T extends 'code'
        ? string | AnyFunction
        : T extends 'function[]'
          ? AnyFunction[]
          : T extends (value: never) => infer R
            ? R
            : Extract<T[keyof T], string>;

const conversions: Record<TypeName, (value: unknown) => unknown> = {
  boolean: (value) => (typeof value === 'string' ? /^(true|x)$/i.test(value) : !!value),
  string: String,
  'string[]': toTexts,
  code: (value) => (typeof value === 'function' ? value : String(value)),
  'function[]': (value) => [value].flat().filter((entry) => typeof entry === 'function'),
};

/** Answers undefined for a value that is not in the enumeration, so that the default counts. */
function convert(value: unknown, type: ValueType, key: string): unknown {
  if (typeof type === 'string') {
    return conversions[type](value);
  }
  if (typeof type === 'function') {
    return type(value);
  }
  if (Object.values(type).includes(value as string)) {
    return value;
  }
  Log.error(`Configuration option '${key}' has the unknown value '${value}', which is ignored`);
  return undefined;
}

function toTexts(value: unknown): string[] {
  if (Array.isArray(value)) {
    return value.map(String);
  }
  const texts = String(value).split(',');
  return texts.map((text) => text.trim()).filter(Boolean);
}

export default convert;
