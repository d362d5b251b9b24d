/** Finds what the author of a manifest has misspelt. The runtime ignores what it doesn't know. */
import { drawings } from '../icons/icons.ts';
import type { ManifestSchema } from '../schema/manifestSchema.ts';
import type { Schema } from '../schema/SchemaWriter.ts';

type JSONRecord = Record<string, unknown>;

/** The parameters that every card has. */
const PREDEFINED = ['NOW_ISO', 'TODAY_ISO', 'LOCALE'];

/** A line for each, with the path of its value in the manifest. */
export function findMistakes(
  manifest: unknown,
  { definitions, ...root }: ManifestSchema,
): string[] {
  const json = JSON.stringify(manifest);
  return [
    ...compare(manifest, root, ''),
    ...findInTexts(manifest, '', (text) => [
      ...findOpenBrace(text),
      ...findUnknownIcons(text),
      ...findUnknownParameters(text, json),
    ]),
  ];

  function compare(value: unknown, schema: Schema, path: string): string[] {
    if (schema.$ref) {
      return compare(value, definitions[schema.$ref.split('/').at(-1)!], path);
    }
    if (schema.anyOf) {
      const mistakes = schema.anyOf.map((one) => compare(value, one, path));
      return mistakes.reduce((least, others) => (others.length < least.length ? others : least));
    }

    const fault = faultOf(value, schema);
    if (fault) {
      return [`${path}: ${fault}`];
    }
    if (Array.isArray(value)) {
      const { items = {} } = schema;
      return value.flatMap((entry, index) => compare(entry, items, join(path, index)));
    }
    return isRecord(value) ? compareMembers(value, schema, path) : [];
  }

  function compareMembers(record: JSONRecord, schema: Schema, path: string): string[] {
    const { properties = {}, additionalProperties = true, required = [], allOf = [] } = schema;
    const rest = typeof additionalProperties === 'object' ? additionalProperties : {};
    const cases = allOf.filter((one) => compareMembers(record, one.if, path).length === 0);

    return [
      ...required
        .filter((name) => !(name in record))
        .map((name) => `${path}: "${name}" is missing`),
      ...Object.entries(record).flatMap(([name, member]) => {
        const place = join(path, name);
        return name in properties || additionalProperties
          ? compare(member, properties[name] ?? rest, place)
          : [`${place}: there is no such key here${propose(name, Object.keys(properties))}`];
      }),
      ...cases.flatMap((one) => compareMembers(record, one.then, path)),
    ];
  }
}

function faultOf(value: unknown, { type, enum: values, pattern = '' }: Schema): string | undefined {
  const types = type && [type].flat();
  const ownType = Array.isArray(value) ? 'array' : value === null ? 'null' : typeof value;

  if (types && !types.includes(ownType)) {
    return `this is a value of the type ${ownType}, not ${types.join(' or ')}`;
  }
  if (values && !values.includes(value)) {
    return `${JSON.stringify(value)} is not among ${values.join(', ')}`;
  }
  return typeof value === 'string' && !new RegExp(pattern).test(value)
    ? `${JSON.stringify(value)} is no binding`
    : undefined;
}

function findInTexts(value: unknown, path: string, find: (text: string) => string[]): string[] {
  if (typeof value === 'string') {
    return find(value).map((mistake) => `${path}: ${mistake}`);
  }
  return isRecord(value)
    ? Object.entries(value).flatMap(([name, member]) => findInTexts(member, join(path, name), find))
    : [];
}

/** A text whose binding has no end is shown as it stands. */
function findOpenBrace(text: string): string[] {
  const [opening, closing] = ['{', '}'].map(
    (brace) => text.replace(/\\./g, '').split(brace).length,
  );
  return opening! > closing! ? [`a brace is not closed in ${JSON.stringify(text)}`] : [];
}

/** Names that end in a binding can't be known, and those with a "/" are of other collections. */
function findUnknownIcons(text: string): string[] {
  return [...text.matchAll(/kaw-icon:\/\/([\w-]+)(?![\w/{-])/g)]
    .filter(([, name]) => !Object.hasOwn(drawings, name!))
    .map(([, name]) => `there is no icon "${name}"${propose(name!, Object.keys(drawings))}`);
}

/** A placeholder can be meant for a child card, which declares parameters of its own. */
function findUnknownParameters(text: string, json: string): string[] {
  return [...text.matchAll(/\{\{parameters\.(\w+)/g)]
    .filter(([, name]) => !PREDEFINED.includes(name!) && !json.includes(`"${name}":`))
    .map(([, name]) => `there is no parameter "${name}"`);
}

function isRecord(value: unknown): value is JSONRecord {
  return typeof value === 'object' && value !== null;
}

function join(path: string, name: string | number): string {
  return path ? `${path}/${name}` : String(name);
}

/** The name that was probably meant: one letter more, less or other, or two that changed places. */
function propose(name: string, names: string[]): string {
  const shapes = new Set(shapesOf(name));
  const meant = names.find((other) => shapesOf(other).some((shape) => shapes.has(shape)));
  return meant ? `, but "${meant}" is one` : '';
}

/** The name itself, and what is left of it without one of its letters. */
function shapesOf(name: string): string[] {
  const small = name.toLowerCase();
  return [
    small,
    ...Array.from(small, (_, index) => small.slice(0, index) + small.slice(index + 1)),
  ];
}
