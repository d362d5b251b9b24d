/** The record behind one property, and how its stack of value layers is read and written. */

/** The layers of a value; the first that holds one, be it null, hides the others. */
const LAYERS = ['customizeValue', 'value', 'templateValue', 'defaultValue'] as const;

/** The keys that make a record a definition. "type" is none: many properties have that name. */
const ATTRIBUTES: ReadonlySet<string> = new Set([
  ...LAYERS,
  'readonly',
  'serializable',
  'serialize',
  'get',
  'set',
]);

export type Layer = (typeof LAYERS)[number];
export type Attribute = keyof PropertyDefinition;

// biome-ignore lint/suspicious/noExplicitAny: each property has values of its own kind
export interface PropertyDefinition<T = any> {
  customizeValue?: T;
  /** What the user has set. */
  value?: T;
  templateValue?: T;
  defaultValue?: T;
  readonly?: boolean;
  serializable?: boolean | null;
  serialize?: ((value: T) => unknown) | null;
  /** Has the last word on every read through the layers. */
  get?: ((value: T, definition: PropertyDefinition<T>) => T) | null;
  /** Answers what is stored when the user's layer is written. */
  set?: ((value: T, definition: PropertyDefinition<T>) => T) | null;
  type?: string;
}

const Definitions = {
  isAttribute(name: unknown): name is Attribute {
    return ATTRIBUTES.has(name as string);
  },

  isLayer(name: string): name is Layer {
    return LAYERS.includes(name as Layer);
  },

  /** The value in force. This is the hot path of a chart, hence no loop over the layers. */
  effective(definition: PropertyDefinition): unknown {
    let value = definition.defaultValue;
    if ('customizeValue' in definition) {
      value = definition.customizeValue;
    } else if ('value' in definition) {
      value = definition.value;
    } else if ('templateValue' in definition) {
      value = definition.templateValue;
    }
    return definition.get ? definition.get(value, definition) : value;
  },

  /** The value from a layer downward, or with `ownOnly` just what that layer holds. */
  read(definition: PropertyDefinition, from: Attribute | undefined, ownOnly: boolean): unknown {
    if (!from && !ownOnly) {
      return Definitions.effective(definition);
    }
    const first = from ?? LAYERS[0];
    if (ownOnly || !Definitions.isLayer(first)) {
      return definition[first];
    }
    const layer = LAYERS.slice(LAYERS.indexOf(first)).find((name) => name in definition);
    const value = layer && definition[layer];
    return definition.get ? definition.get(value, definition) : value;
  },

  holds(definition: PropertyDefinition, layer: Attribute = LAYERS[0]): boolean {
    return layer in definition;
  },

  /** The layer, after those that hide it. */
  withHigherLayers(layer: Attribute): readonly Attribute[] {
    return Definitions.isLayer(layer) ? LAYERS.slice(0, LAYERS.indexOf(layer) + 1) : [layer];
  },

  /** The value in the property's type. Null stays, since it means "no value" in every type. */
  convert(definition: PropertyDefinition, value: unknown): unknown {
    if (definition.type !== 'boolean' || value === null || value === undefined) {
      return value;
    }
    return Boolean(value) && !(typeof value === 'string' && value.toLowerCase() === 'false');
  },
};

export default Definitions;
