import Observable from '../base/Observable.ts';

export type ThemeSettings = Record<string, unknown>;

/** The themes of the engine by name: flat records, whose meaning is agreed between who uses them. */
class Themes extends Observable {
  private readonly _themes = new Map<string, ThemeSettings>();
  private _default = '';

  get events(): string[] {
    return ['defaultThemeChanged', 'themeSettingChanged'];
  }

  /** The first installation of a name stands. */
  installTheme(name: string, settings: Readonly<ThemeSettings>): void {
    if (!this._themes.has(name)) {
      this._themes.set(name, { ...settings });
    }
  }

  hasThemeInstalled(name: string): boolean {
    return this._themes.has(name);
  }

  /** A copy. */
  getThemeSettings(name: string): ThemeSettings | undefined {
    const settings = this._themes.get(name);
    return settings && { ...settings };
  }

  updateThemeSetting(name: string, key: string, value: unknown): void {
    const settings = this._themes.get(name);

    if (settings) {
      const former = settings[key];
      settings[key] = value;
      this.fireEvent('themeSettingChanged', name, key, former, value);
    }
  }

  /** Reads the default theme's name, or makes a theme that is installed the default. */
  defaultTheme(): string;
  defaultTheme(name: string): this;
  defaultTheme(name?: string): string | this {
    if (name === undefined) {
      return this._default;
    }
    if (name !== this._default && this._themes.has(name)) {
      const former = this._default;
      this._default = name;
      this.fireEvent('defaultThemeChanged', former, name);
    }
    return this;
  }
}

const ThemeManager = new Themes();

export default ThemeManager;
