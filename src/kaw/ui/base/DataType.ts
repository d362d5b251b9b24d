/**
 * The registry of the value types that properties declare. Array types ("string[]") and enumeration
 * types are made when they are first asked for.
 */
import assert from '../../base/assert.ts';
import EnumRegistry, { type EnumValues } from '../../base/EnumRegistry.ts';
import future from '../../base/future.ts';
import Log from '../../base/Log.ts';
import isPlainObject from '../../base/util/isPlainObject.ts';
import ObjectPath from '../../base/util/ObjectPath.ts';
import resolveReference from '../../base/util/resolveReference.ts';

/** Given by applications, for the values of one type. */
// biome-ignore lint/suspicious/noExplicitAny: each type has values of its own
type Normalizer = (value: any) => unknown;

export interface DataTypeSettings {
  defaultValue?: unknown;
  /** Asked only for values that are valid for the base type. */
  // biome-ignore lint/suspicious/noExplicitAny: each type has values of its own
  isValid?(value: any): boolean;
  parseValue?(text: string, options?: ParseOptions): unknown;
}

/** Where names of functions are looked up. */
export interface ParseOptions {
  context?: object;
  locals?: Record<string, unknown>;
}

export class DataType {
  declare _name: string;
  declare _base: DataType | undefined;
  declare _componentType: DataType | undefined;
  declare _enumValues: EnumValues | undefined;
  declare _defaultValue: unknown;
  declare _isValid: ((value: unknown) => boolean) | undefined;
  declare _parse: DataTypeSettings['parseValue'];
  declare _normalizer: Normalizer | undefined;

  /** Types come from `getType` and `createType` only. */
  constructor() {
    throw new Error();
  }

  static getType(name: string): DataType | undefined {
    assert(name && typeof name === 'string', 'sTypeName must be a non-empty string');

    return types.get(name) ?? (/.\[\]$/.test(name) ? arrayOf(name) : find(name));
  }

  static createType(
    name: string,
    settings: DataTypeSettings = {},
    base?: DataType | string | null,
  ): DataType {
    assert(
      name && typeof name === 'string',
      'DataType.createType: type name must be a non-empty string',
    );
    assert(
      !base || base instanceof DataType || typeof base === 'string',
      'DataType.createType: base type must be empty or a DataType or a non-empty string',
    );
    if (/[[\]]/.test(name)) {
      future.errorThrows(
        "DataType.createType: array types ('something[]') must not be created with createType, they're created on-the-fly by DataType.getType",
      );
    }

    const baseType = (typeof base === 'string' ? DataType.getType(base) : base) || ANY;
    if (baseType.isArrayType() || baseType.isEnumType()) {
      future.errorThrows('DataType.createType: base type must not be an array- or enum-type');
    }

    const existing = types.get(name);
    if (name === 'array' || (existing && !existing._base)) {
      throw new Error(`DataType.createType: primitive or hidden type ${name} can't be re-defined`);
    }
    if (existing) {
      Log.warning(
        `DataTypes.createType: type ${name} is redefined. This is an unsupported usage of DataType and might cause issues.`,
      );
    }
    return register(makeType(name, settings, baseType));
  }

  /** Makes an enumeration known; its type is made when it is first asked for. */
  static registerEnum(name: string, values: EnumValues): void {
    enumerations.set(name, values);
  }

  /** Whether an object holds plain values only, as enumerations do. */
  static _isEnumCandidate(candidate: object): boolean {
    return Object.values(candidate).every(
      (value) => typeof value !== 'function' && (typeof value !== 'object' || value === null),
    );
  }

  /** The names may then stand as types of properties and aggregations. */
  static registerInterfaceTypes(names: string[]): void {
    for (const name of names) {
      interfaces.add(name);
      ObjectPath.set(name, name);
    }
  }

  static isInterfaceType(name: string): boolean {
    return interfaces.has(name);
  }

  getName(): string {
    return this._name;
  }

  getBaseType(): DataType | undefined {
    return this._base;
  }

  /** The type at the root of the chain of base types. */
  getPrimitiveType(): DataType {
    let type: DataType = this;
    while (type._base) {
      type = type._base;
    }
    return type;
  }

  getComponentType(): DataType | undefined {
    return this._componentType;
  }

  getDefaultValue(): unknown {
    return this._defaultValue;
  }

  getEnumValues(): EnumValues | undefined {
    return this._enumValues;
  }

  isArrayType(): boolean {
    return !!this._componentType;
  }

  isEnumType(): boolean {
    return !!this._enumValues;
  }

  isValid(value: unknown): boolean {
    return (!this._base || this._base.isValid(value)) && (!this._isValid || this._isValid(value));
  }

  // biome-ignore lint/suspicious/noExplicitAny: each type has values of its own
  parseValue(text: string, options?: ParseOptions): any {
    return this._parse ? this._parse(text, options) : text;
  }

  normalize(value: unknown): unknown {
    return this._normalizer ? this._normalizer(value) : value;
  }

  /** The function sees every valid value that is set to a property of this type. */
  setNormalizer(normalizer: Normalizer | undefined): void {
    this._normalizer = normalizer;
  }
}
export default DataType;

const types = new Map<string, DataType>();
/** Enumerations that nobody has asked for as types yet. */
const enumerations = new Map<string, EnumValues>();
const interfaces = new Set<string>();

const PRIMITIVES: Record<string, DataTypeSettings> = {
  any: { defaultValue: null },
  boolean: {
    defaultValue: false,
    isValid: (value) => typeof value === 'boolean',
    parseValue: (text) => text === 'true',
  },
  int: {
    defaultValue: 0,
    isValid: (value) => Number.isInteger(value) || Number.isNaN(value),
    parseValue: (text) => Number.parseInt(text, 10),
  },
  float: {
    defaultValue: 0,
    isValid: (value) => typeof value === 'number',
    parseValue: (text) => Number.parseFloat(text),
  },
  string: {
    defaultValue: '',
    isValid: (value) => typeof value === 'string' || value instanceof String,
  },
  object: {
    defaultValue: null,
    isValid: (value) => typeof value === 'object' || typeof value === 'function',
    parseValue: (text) => (text ? JSON.parse(text) : null),
  },
  function: {
    defaultValue: null,
    isValid: (value) => value === null || value === undefined || typeof value === 'function',
    parseValue: parseFunctionName,
  },
};

for (const [name, settings] of Object.entries(PRIMITIVES)) {
  register(makeType(name, settings));
}
const ANY = types.get('any')!;
/** Base of all array types; nobody gets it by its name. */
const ARRAY = makeType('array', { defaultValue: [], isValid: Array.isArray });

DataType.createType(
  'kaw.ui.core.ID',
  { isValid: (value) => /^([A-Za-z_][-A-Za-z0-9_.:]*)$/.test(value) },
  'string',
);
EnumRegistry.forwardTo(DataType.registerEnum);

function makeType(name: string, settings: DataTypeSettings, base?: DataType): DataType {
  const type: DataType = Object.create(DataType.prototype);
  type._name = name;
  type._base = base;
  type._componentType = undefined;
  type._enumValues = undefined;
  type._defaultValue =
    settings.defaultValue === undefined ? base?._defaultValue : settings.defaultValue;
  type._isValid = settings.isValid;
  type._parse = settings.parseValue ?? base?._parse;
  type._normalizer = base?._normalizer;
  return type;
}

function register(type: DataType): DataType {
  types.set(type._name, type);
  return type;
}

/** The name without its brackets may itself be that of an array type. */
function arrayOf(name: string): DataType | undefined {
  const component = DataType.getType(name.slice(0, -2));
  if (!component) {
    return undefined;
  }

  const type = makeType(
    name,
    {
      isValid: (list: unknown[]) => list.every((entry) => component.isValid(entry)),
      parseValue: (text, options) =>
        text ? text.split(',').map((entry) => component.parseValue(entry.trim(), options)) : [],
    },
    ARRAY,
  );
  type._componentType = component;
  return register(type);
}

function find(name: string): DataType | undefined {
  if (name === 'array') {
    return undefined;
  }

  const entry: unknown = enumerations.get(name) ?? findGlobal(name);
  if (entry instanceof DataType) {
    types.set(name, entry);
    return entry;
  }
  if (isPlainObject(entry)) {
    enumerations.delete(name);
    return register(makeEnumType(name, entry as EnumValues));
  }
  if (entry) {
    future.warningThrows(`'${name}' is not a valid data type. Falling back to type 'any'.`);
    return ANY;
  }
  future.errorThrows(`data type '${name}' could not be found.`);
  return undefined;
}

function findGlobal(name: string): unknown {
  const entry = ObjectPath.get(name);
  if (entry) {
    Log.error(
      `[DEPRECATED] The type '${name}' was accessed via globals. Defining types via globals is deprecated. ` +
        'In case the referenced type is an enum: register it with DataType.registerEnum. ' +
        'In case it is an interface or a class: declare a 0..1 aggregation instead of a property.',
    );
  }
  return entry;
}

/**
 * Texts are read as keys, and stay as they are when there is no such key. Enumerations of texts are
 * based on "string", so that whoever can make a text can make a value for them.
 */
function makeEnumType(name: string, values: EnumValues): DataType {
  const validValues = new Set(Object.values(values));
  const isTextual = [...validValues].every((value) => typeof value === 'string');
  const type = makeType(
    name,
    {
      defaultValue: Object.values(values)[0],
      isValid: (value) => validValues.has(value),
      parseValue: (text) => (Object.hasOwn(values, text) ? values[text] : text),
    },
    isTextual ? types.get('string') : undefined,
  );
  type._enumValues = values;
  return type;
}

/** ".name" is looked up in the context; other names start at a local name. */
function parseFunctionName(text: string, { context, locals }: ParseOptions = {}): unknown {
  if (!text) {
    return undefined;
  }
  const found = resolveReference(text, { '.': context, ...locals });
  if (typeof found !== 'function') {
    throw new TypeError(`"${text}" is not the name of a function that can be reached from here`);
  }
  return found;
}
