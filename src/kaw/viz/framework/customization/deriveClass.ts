import ObjectUtils from '../common/util/ObjectUtils.ts';

/**
 * A class to which an author adds the members. It has its own copy of each of the base's statics
 * that is named, so that a change to one of them reaches no other author's class.
 */
// biome-ignore lint/suspicious/noExplicitAny: derived classes have to take any arguments
function deriveClass<Class extends new (...args: any[]) => object>(
  Base: Class,
  ...statics: (keyof Class)[]
): Class {
  const copies = statics.map((name) => [name, ObjectUtils.clone(Base[name])]);
  return Object.assign(class extends Base {}, Object.fromEntries(copies));
}

export default deriveClass;
