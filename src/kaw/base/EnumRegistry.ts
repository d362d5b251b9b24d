/**
 * The enumerations of the base layer by their full names. The data types of the object model, which
 * the base layer doesn't know, take them over as soon as they are loaded.
 */

/** May carry functions beside its values, as long as they are not enumerable. */
// biome-ignore lint/suspicious/noExplicitAny: enumerations can carry functions
export type EnumValues = Readonly<Record<string, any>>;
type RegisterEnum = (name: string, values: EnumValues) => void;

const enumerations = new Map<string, EnumValues>();
let registerEnum: RegisterEnum | undefined;

const EnumRegistry = {
  register(name: string, values: EnumValues): void {
    enumerations.set(name, values);
    registerEnum?.(name, values);
  },

  /** The function gets every enumeration, those registered earlier and those still to come. */
  forwardTo(register: RegisterEnum): void {
    registerEnum = register;
    for (const [name, values] of enumerations) {
      register(name, values);
    }
  },
};

export default EnumRegistry;
