/** Settings that need more than being read. */
import type PropertyManager from '../../framework/property/PropertyManager.ts';

const PropertyUtils = {
  /** How many of the levels of a colour or shape feed tell marks apart; "all" is all of them. */
  getBubbleDepth(
    properties: PropertyManager,
    path: string,
    levels?: readonly unknown[] | null,
  ): number {
    const setting = properties.get(path);
    const wish = Number.parseInt(String(setting), 10);
    const depth = wish > 0 || setting === 'all' ? wish : Number(properties.getDefault(path));
    const count = levels?.length ?? 0;
    return Number.isNaN(depth) ? count : Math.min(depth, count);
  },

  /** Of a setting that may be a list, such as one value for one axis and one for two, the entry. */
  getComplexProperty<T>(setting: T | T[], index: number): T {
    return Array.isArray(setting) ? (setting[index] ?? setting[0]) : setting;
  },
};

export default PropertyUtils;
