import type { PropertyTree } from '../../framework/core/options.ts';
import Utils from '../common/utils/Utils.ts';
import VizUtils from '../common/utils/VizUtils.ts';

type Type = string | null | undefined;

const KINDS = { value: VizUtils.getValueAxis, category: VizUtils.getCategoryAxis } as const;
type Kind = keyof typeof KINDS;

/**
 * The settings of the first, second … axis that shows values, and of those that show categories. They
 * stay with the place of the axis when the type changes, and with it the axis's name.
 */
export class AxisCaches {
  private _axes: Record<Kind, (PropertyTree | undefined)[]> = { value: [], category: [] };
  /**
   * How much of the plot an axis may take, by its kind and name: a share of the height, which is enough for
   * labels below the plot, is not enough of the width for those beside it.
   */
  private readonly _shares = new Map<string, number | undefined>();

  clear(): void {
    this._axes = { value: [], category: [] };
    this._shares.clear();
  }

  /** Takes in what the properties say of the type's axes. */
  update(type: Type, properties: PropertyTree): void {
    this._eachAxis(type, (cache, name, position, kind) => {
      if (Object.hasOwn(properties, name)) {
        const { maxSizeRatio, ...look } = properties[name] ?? {};
        cache[position] = Utils.updateJSON(cache[position], look);
        if (maxSizeRatio !== undefined) {
          this._shares.set(kind + name, maxSizeRatio);
        }
      }
    });
  }

  /**
   * Writes the settings under the names that the axes have in the type. What stood there was that of
   * another axis.
   */
  applyTo(properties: PropertyTree, type: Type): void {
    this._eachAxis(type, (cache, name, position, kind) => {
      const maxSizeRatio = this._shares.get(kind + name);
      delete properties[name];
      if (cache[position]) {
        const { maxSizeRatio: _ofSavedChart, ...look } = Utils.clone(cache[position]);
        properties[name] = { ...look, ...(maxSizeRatio !== undefined && { maxSizeRatio }) };
      }
    });
  }

  save(): Record<Kind, (PropertyTree | undefined)[]> {
    return Utils.clone(this._axes);
  }

  /** Adds those of a saved chart, whose drawn axes are here already. */
  restore(saved: Partial<Record<Kind, (PropertyTree | undefined)[]>>): void {
    for (const kind of Object.keys(KINDS) as Kind[]) {
      for (const [position, axis] of (saved[kind] ?? []).entries()) {
        this._axes[kind][position] = Utils.updateJSON(axis, this._axes[kind][position]);
      }
    }
  }

  private _eachAxis(
    type: Type,
    visit: (
      cache: (PropertyTree | undefined)[],
      name: string,
      position: number,
      kind: Kind,
    ) => void,
  ): void {
    for (const kind of Object.keys(KINDS) as Kind[]) {
      for (const [position, name] of (KINDS[kind](type) ?? []).entries()) {
        visit(this._axes[kind], name, position, kind);
      }
    }
  }
}
export default AxisCaches;
