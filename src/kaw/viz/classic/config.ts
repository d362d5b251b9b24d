import values from '../framework/core/classicConfigs.ts';
import env from '../framework/core/env.ts';

/** Values by id, such as how many data points a chart type draws on a canvas. The last value counts. */

interface Configuration {
  /**
   * Whether large charts are drawn on a canvas. What the environment was set up with overrules the
   * switch that is set here.
   */
  enableCanvg(): boolean;
  enableCanvg(isEnabled: boolean): Configuration;
  register(entry: { id: string; value: unknown }): Configuration;
  get<T = unknown>(id: string): T | undefined;
  getConfigs(): Record<string, unknown>;
}

let isCanvasEnabled = false;

const config: Configuration = {
  enableCanvg,

  register({ id, value }) {
    values[id] = value;
    return config;
  },

  get<T = unknown>(id: string): T | undefined {
    return values[id] as T | undefined;
  },

  getConfigs() {
    return values;
  },
};

function enableCanvg(): boolean;
function enableCanvg(isEnabled: boolean): Configuration;
function enableCanvg(isEnabled?: boolean): boolean | Configuration {
  if (isEnabled === undefined) {
    return env.getEnvSetting().enableCanvg ?? isCanvasEnabled;
  }
  isCanvasEnabled = isEnabled;
  return config;
}

export default config;
