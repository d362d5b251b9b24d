/** The style rules that a chart has been given, the last value of each property in its first place. */
export class CssCache {
  private readonly _rules = new Map<string, Map<string, string>>();

  /** Takes in a text of rules. A value that holds a colon is no plain value, and is passed over. */
  addText(css: string | null | undefined): void {
    for (const rule of css?.split('}') ?? []) {
      const [selector, body, ...more] = rule.split('{');

      for (const declaration of body !== undefined && more.length === 0 ? body.split(';') : []) {
        const [property, value, ...rest] = declaration.split(':');
        if (value !== undefined && rest.length === 0) {
          this.set(selector, property, value);
        }
      }
    }
  }

  set(selector: string, property: string, value: string): void {
    const key = selector.trim();
    const properties = this._rules.get(key) ?? new Map<string, string>();
    this._rules.set(key, properties.set(property.trim(), value));
  }

  /** Those of the properties that the selector has; nothing where it has none. */
  get(selector: string, properties: readonly string[]): Record<string, string> | undefined {
    const own = this._rules.get(selector.trim());
    const found = properties.filter((name) => own?.has(name));
    return found.length > 0
      ? Object.fromEntries(found.map((name) => [name, own!.get(name)!]))
      : undefined;
  }

  toString(): string {
    return Array.from(this._rules, ([selector, properties]) => {
      const body = Array.from(properties, ([property, value]) => `${property}:${value};`);
      return ` ${selector}{${body.join('')}}`;
    }).join('');
  }
}
export default CssCache;
