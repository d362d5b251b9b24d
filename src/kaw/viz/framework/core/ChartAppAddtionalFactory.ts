import type { DataModelOptions } from '../binding/types.ts';
import type PropertyManager from '../property/PropertyManager.ts';
import type ChartApp from './ChartApp.ts';

interface Hooks {
  /** True forces a new data model. */
  addtionalDataResetChecking(app: ChartApp, properties: PropertyManager): boolean;
  /** May complete the options. */
  addtionalCreateDataModelObj(options: DataModelOptions, properties: PropertyManager): void;
  /** Handed to the validation of the bindings. */
  allowDuplicatedBindings(...args: unknown[]): boolean;
}

const registrations: { chartType: string; name: keyof Hooks; hook: unknown }[] = [];

/** The functions by which a chart type takes part in the chart application's steps. */
const ChartAppAddtionalFactory = {
  /** The hook serves every chart whose id contains the given part. */
  register<Name extends keyof Hooks>(chartType: string, name: Name, hook: Hooks[Name]): void {
    registrations.push({ chartType, name, hook });
  },

  /** The latest registration wins. */
  getAddFunc<Name extends keyof Hooks>(chartId: string, name: Name): Hooks[Name] | null {
    const found = registrations.findLast(
      (registration) => registration.name === name && chartId.includes(registration.chartType),
    );
    return (found?.hook as Hooks[Name] | undefined) ?? null;
  },
};

export default ChartAppAddtionalFactory;
