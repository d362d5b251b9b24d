export type Enumeration<Name extends string> = { readonly [Key in Name]: Key };

/** The values of an enumeration, as a type. */
export type ValueOf<Values> = Extract<Values[keyof Values], string | number>;

/** An enumeration whose values are its names. */
function enumOf<const Name extends string>(...names: Name[]): Enumeration<Name> {
  return Object.fromEntries(names.map((name) => [name, name])) as Enumeration<Name>;
}

export default enumOf;
