/** The base of modules that are classes. */
export class Base {
  readonly __new_style__ = true;
}

export default Base;
