import ObjectUtils from '../../../framework/common/util/ObjectUtils.ts';
import type { ScaleDefinition } from '../../../framework/core/options.ts';
import chartTypes from '../chartTypes.ts';

/** By render type. */
type ScaleTable = Record<string, readonly Partial<ScaleDefinition>[]>;

let table: ScaleTable | undefined;

/** The scales that each chart type has, with their defaults. */
const ScaleLoader = {
  /** Copies, with the members of `properties` lifted to the top. */
  getScale(renderType: string): Partial<ScaleDefinition>[] {
    const scales = Object.hasOwn(kept(), renderType) ? kept()[renderType] : [];
    return scales.map(({ properties, ...scale }) => ObjectUtils.clone({ ...scale, ...properties }));
  },

  /** Merges deeply, and lists position by position. */
  addScales(more: ScaleTable): void {
    table = ObjectUtils.extend(true, {}, kept(), more);
  },
};

function kept(): ScaleTable {
  return (table ??= Object.fromEntries(
    [...chartTypes].map(([name, { scales }]) => [name, scales]),
  ));
}

export default ScaleLoader;
