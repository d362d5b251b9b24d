import TypeUtils from '../../../framework/common/util/TypeUtils.ts';
import StackedColumnDataPointNavigator from './StackedColumnDataPointNavigator.ts';
import type { NavigableItem } from './types.ts';

/** Areas are stacks whose gaps the plot has filled; the focus passes over those. */
export class AreaDataPointNavigator extends StackedColumnDataPointNavigator {
  protected override _isMeaningful(item: NavigableItem): boolean {
    return TypeUtils.isExist(item.valueAxis) && !item.isNullValue;
  }
}

export default AreaDataPointNavigator;
