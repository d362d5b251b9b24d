/**
 * Default values by name, nested as the properties' paths are. Null declares a property without a
 * default, which takes a record whole. A record with `defaultValue` is a property's definition.
 */
export type Defaults = { readonly [name: string]: unknown };
