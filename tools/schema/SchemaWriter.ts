/** Turns types of the sources into a JSON schema, as the compiler understands them. */
import {
  type Checker,
  type Symbol as Member,
  SymbolFlags,
  type Type,
  TypeFlags,
} from 'typescript/sync';

/**
 * Each key is optional, and a schema without any key accepts every value.
 */
export interface Schema {
  $ref?: string;
  description?: string;
  type?: string | string[];
  enum?: unknown[];
  pattern?: string;
  anyOf?: Schema[];
  allOf?: { if: Schema; then: Schema }[];
  items?: Schema;
  properties?: Record<string, Schema>;
  required?: string[];
  additionalProperties?: boolean | Schema;
}

/**
 * The first entry whose flags match wins. Literals of texts and numbers carry flags of their own,
 * so they get past this table and become an `enum`.
 */
const SIMPLE_TYPES: [TypeFlags, string][] = [
  [TypeFlags.String, 'string'],
  [TypeFlags.Number, 'number'],
  [TypeFlags.Boolean | TypeFlags.BooleanLiteral, 'boolean'],
  [TypeFlags.Null, 'null'],
  [TypeFlags.NonPrimitive, 'object'],
];

/** A text with a binding in it. */
const BINDING: Schema = { type: 'string', pattern: '\\{' };

/** What the runtime makes of what is written. */
const INTERNAL = ['PropertyBindingInfo', 'FormData', 'Date'];

export class SchemaWriter {
  /** Of the records that have a name, by it. */
  readonly definitions: Record<string, Schema> = {};

  private readonly checker: Checker;
  /**
   * Keeps the type behind each name in `definitions`, so that a second type of the same name is
   * noticed.
   */
  private readonly records = new Map<string, Type>();

  constructor(checker: Checker) {
    this.checker = checker;
  }

  /** Answers nothing for a type whose values no author can write, such as a function. */
  write(type: Type): Schema | undefined {
    // This has to come before the test for unions, since `boolean` is itself a union of `true` and
    // `false`.
    const simple = SIMPLE_TYPES.find(([flags]) => type.flags & flags);

    if (simple) {
      return { type: simple[1] };
    }
    if (type.flags & (TypeFlags.Any | TypeFlags.Unknown)) {
      return {};
    }
    if (type.isUnionType()) {
      // Members that answer nothing drop out here, so `string | undefined` becomes just `{ type:
      // 'string' }`.
      return either(type.getTypes().flatMap((member) => this.write(member) ?? []));
    }
    if (type.isLiteralType()) {
      return { enum: [type.value] };
    }
    if (type.isTemplateLiteralType()) {
      // `either` recognises this very object by identity, so a copy would no longer be dropped
      // beside a plain string.
      return BINDING;
    }
    return type.flags & TypeFlags.Undefined ? undefined : this.writeRecord(type);
  }

  private writeRecord(type: Type): Schema | undefined {
    const name = type.getSymbol()?.name ?? '';

    // An array is an interface to the compiler too; further down it would be written as a record
    // with the methods of `Array`.
    if (this.checker.isArrayType(type)) {
      const [item] = this.checker.getTypeArguments(
        type as Parameters<Checker['getTypeArguments']>[0],
      );
      return { type: 'array', items: this.write(item) ?? {} };
    }
    if (INTERNAL.includes(name) || type.getCallSignatures().length > 0) {
      return undefined;
    }
    // A type without a declared name, such as a literal `{ a: string }`, is written out in place,
    // as no definition could be referred to.
    if (!type.isClassOrInterface()) {
      return this.writeMembers(type);
    }
    if (!this.records.has(name)) {
      this.records.set(name, type); // first, since a record may hold others of its kind
      this.definitions[name] = this.writeMembers(type);
    }
    if (this.records.get(name)?.id !== type.id) {
      throw new Error(`Two records of a manifest are named ${name}`);
    }
    return { $ref: `#/definitions/${name}` };
  }

  writeMembers(type: Type): Schema {
    const members = this.checker.getPropertiesOfType(type);
    const further = type.getStringIndexType();
    const properties = members.flatMap((member) => {
      const schema = this.write(this.checker.getTypeOfSymbol(member));
      // A member that no author can write is left out of the properties.
      return schema ? [[member.name, { ...this.describe(member), ...schema }]] : [];
    });
    const required = members.filter(({ flags }) => !(flags & SymbolFlags.Optional));

    // Without an index signature, other keys are forbidden, which lets a misspelt key be told.
    return {
      type: 'object',
      properties: Object.fromEntries(properties),
      ...(required.length > 0 && { required: required.map(({ name }) => name) }),
      additionalProperties: further ? (this.write(further) ?? {}) : false,
    };
  }

  private describe(member: Member): Schema {
    const description = this.checker.getDocumentationCommentOfSymbol(member).replace(/\s+/g, ' ');
    return description ? { description } : {};
  }
}

/** The shortest schema for whatever one of these takes. */
function either(schemas: Schema[]): Schema | undefined {
  // For `'a' | 'b' | null`, `types` holds `null`, `values` holds both texts, and the result is
  // `anyOf` with `{ enum: ['a', 'b'] }` before `{ type: 'null' }`.
  const types = new Set(schemas.filter(isTypeAlone).map(({ type }) => type as string));
  const isNew = (value: unknown) => !types.has(typeof value);
  const values = schemas.flatMap((schema) => schema.enum ?? []).filter(isNew);
  const others = schemas.filter(
    (schema) =>
      !schema.enum && !isTypeAlone(schema) && !(schema === BINDING && types.has('string')),
  );

  if (types.size > 0) {
    others.unshift({ type: types.size > 1 ? [...types] : [...types][0] });
  }
  if (values.length > 0) {
    others.unshift({ enum: values });
  }
  // With no schemas left this is undefined, which tells the caller that nothing can be written.
  return others.length > 1 ? { anyOf: others } : others[0];
}

function isTypeAlone(schema: Schema): boolean {
  // Arrays, records and bindings have a `type` as well, but their further keys would be lost if
  // they were merged into a list of types.
  return !!schema.type && Object.keys(schema).length === 1;
}
