import env from './env.ts';
import globalSettings from './globalSettings.ts';

/** Values and switches that hold for all charts of the process. */
class Configuration {
  private _isCanvasEnabled = false;
  private readonly _values: Record<string, unknown> = Object.create(null);

  /** Whether large charts may be drawn on a canvas. The environment's setting overrules the switch. */
  enableCanvg(): boolean;
  enableCanvg(isEnabled: boolean): this;
  enableCanvg(isEnabled?: boolean): boolean | this {
    if (isEnabled === undefined) {
      return env.getEnvSetting().enableCanvg ?? this._isCanvasEnabled;
    }
    this._isCanvasEnabled = isEnabled;
    return this;
  }

  /** The first value of an id stays; a second is answered with nothing. */
  register({ id, value }: { id: string; value: unknown }): this | undefined {
    if (id in this._values) {
      return undefined;
    }
    this._values[id] = value;
    return this;
  }

  get(id: string): unknown {
    return this._values[id];
  }

  getConfigs(): Record<string, unknown> {
    return this._values;
  }

  /** Stores the value unless it is null or missing, and answers what the key holds. */
  globalSetting<T = unknown>(key: string, value?: T | null): T | undefined {
    if (value !== null && value !== undefined) {
      globalSettings.set(key, value);
    }
    return globalSettings.get(key) as T | undefined;
  }
}

export default new Configuration();
