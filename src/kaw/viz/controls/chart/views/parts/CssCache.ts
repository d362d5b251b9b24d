/** The style rules that a chart has been given, the last value of each property in its first place. */
export class CssCache {
  private readonly _rules = new Map<string, Map<string, string>>();

  /** A font size that a user gives wins over those for small charts. */
  static rulesFor(selectors: readonly string[], declarations: string): string {
    const isOnce = declarations.split('font-size').length === 2;
    const body = isOnce ? declarations.replace(/(font-size[^;]*);/, '$1!important;') : declarations;
    return selectors.map((selector) => selector + body).join('');
  }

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

  /** Those of the properties that the first of the selectors has which has any. */
  find(
    selectors: readonly string[],
    properties: readonly string[],
  ): Record<string, string> | undefined {
    return selectors
      .map((selector) => {
        const own = this._rules.get(selector.trim());
        return properties.flatMap((name) => (own?.has(name) ? [[name, own.get(name)!]] : []));
      })
      .filter((found) => found.length > 0)
      .map((found) => Object.fromEntries(found))[0];
  }

  toString(): string {
    return Array.from(this._rules, ([selector, properties]) => {
      const body = Array.from(properties, ([property, value]) => `${property}:${value};`);
      return ` ${selector}{${body.join('')}}`;
    }).join('');
  }
}
export default CssCache;
