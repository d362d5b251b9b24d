import Log from '../Log.ts';
import _camelize from '../strings/_camelize.ts';

/**
 * The options that one source gives, by configuration key. When a source names a key twice, its first
 * value stays, and the first reader of the key is told so.
 */
export class OptionTable {
  _options = new Map<string, { name: string; value: unknown }>();
  _repeated = new Set<string>();

  /**
   * Takes over the options of a document or URL, whose names are written with hyphens. A name that
   * gives no key is reported if it is meant as an option.
   */
  static read(
    options: Iterable<[name: string, value: unknown]>,
    place: string,
    isOption = (name: string) => name.includes('kaw'),
  ): OptionTable {
    const table = new OptionTable();

    for (const [name, value] of options) {
      const key = _camelize(name);

      if (key) {
        table.add(key, name, value);
      } else if (isOption(name)) {
        Log.error(`Invalid configuration option '${name}' in ${place}!`);
      }
    }
    return table;
  }

  /** Answers false for a key that has its value already. */
  add(key: string, name: string, value: unknown): boolean {
    if (this._options.has(key)) {
      this._repeated.add(key);
      return false;
    }
    this._options.set(key, { name, value });
    return true;
  }

  get(key: string): unknown {
    const value = this._options.get(key)?.value;
    this.reportRepeated(key, value);
    return value;
  }

  /** Answers the value of the key's legacy form when the key itself is not set. */
  getWithLegacy(key: string): unknown {
    const value = this.get(key);
    const legacyKey = value === undefined && OptionTable.legacyKey(key);
    return legacyKey ? this._options.get(legacyKey)?.value : value;
  }

  reportRepeated(key: string, value: unknown): void {
    if (this._repeated.delete(key)) {
      const { name } = this._options.get(key)!;
      Log.error(
        `Configuration option '${name}' was set multiple times. Value '${value}' will be used`,
      );
    }
  }

  /**
   * Options used to be written in small letters, as attributes of a document are: kawUiAnimationMode
   * is also known as kawUiAnimationmode.
   */
  static legacyKey(key: string): string | undefined {
    const [, prefix, name] = key.match(/^(kawUiXx|kawUi|kaw)((?:[A-Z0-9][a-z]*)+)$/) ?? [];
    return name && prefix + name[0] + name.slice(1).toLowerCase();
  }
}

export default OptionTable;
