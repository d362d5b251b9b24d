/** The settings of a layout. A key is added with its default first; setting any other does nothing. */
export class LayoutConfig<Keys extends object> {
  private _values: Partial<Keys> = {};

  add(defaults: Partial<Keys>): void {
    Object.assign(this._values, defaults);
  }

  get<Key extends keyof Keys>(key: Key): Keys[Key] {
    return this._values[key] as Keys[Key];
  }

  set<Key extends keyof Keys>(key: Key, value: Keys[Key]): void;
  set(values: Partial<Keys>): void;
  set(first: keyof Keys | Partial<Keys>, value?: Keys[keyof Keys]): void {
    if (typeof first === 'object') {
      for (const key in first) {
        this.set(key, first[key]!);
      }
    } else if (Object.hasOwn(this._values, first)) {
      this._values[first] = value;
    }
  }

  destroy(): void {
    this._values = {};
  }
}

export default LayoutConfig;
