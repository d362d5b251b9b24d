/** An amount means nothing to the server without its unit or currency, which is another property of the same owner. */
import Log from '../../../../../../base/Log.ts';
import _Helper from '../_Helper.ts';
import type { Entity } from './types.ts';
import type { Update } from './updateEntity.ts';

const unitOfAmount = {
  /** Where the unit is found from the entity on. Undefined where no amount is changed. */
  getPath({ propertyPath, unitOrCurrencyPath }: Update): string | undefined {
    return unitOrCurrencyPath && besides(propertyPath, unitOrCurrencyPath).join('/');
  },

  find(entity: Entity, update: Update): unknown {
    const path = unitOfAmount.getPath(update);
    return path && _Helper.drillDown(entity, path.split('/'));
  },

  /** Others may change the unit until the amount is sent. */
  addTo(change: Entity, entity: Entity, update: Update): void {
    const { fullPath, unitOrCurrencyPath } = update;
    if (!unitOrCurrencyPath) {
      return;
    }
    const unit = unitOfAmount.find(entity, update);
    if (unit === undefined) {
      Log.debug(
        `Missing value for unit of measure ${unitOrCurrencyPath}`,
        undefined,
        'kaw.ui.model.odata.v4.lib._Cache',
      );
    } else {
      const path = besides(_Helper.withoutCasts(fullPath), unitOrCurrencyPath);
      _Helper.merge(change, _Helper.makeUpdateData(path, unit));
    }
  },
};
export default unitOfAmount;

/** The segments to another property of the same owner. */
function besides(path: string, other: string): string[] {
  return [...path.split('/').slice(0, -1), ...other.split('/')];
}
