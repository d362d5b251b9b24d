import type Selection from '../../../framework/common/svg/Selection.ts';
import DataGraphics from '../../../framework/common/util/DataGraphics.ts';
import CategoryScale from '../../scales/CategoryScale.ts';
import CategoryAxis, { type CategoryAxisData } from './CategoryAxis.ts';

/** An axis whose categories run in the reverse order of the data. */
export class ReversedCategoryAxis extends CategoryAxis {
  /** The data and its scale stay as they are. */
  override setData(data: CategoryAxisData, hasNegativeValue?: boolean): this {
    const scale = data.scale && new CategoryScale(data.scale.getDomain().toReversed(), [0, 1]);
    return super.setData({ ...data, scale }, hasNegativeValue);
  }

  /** Its group carries its name, by which behaviours tell it from the other category axis. */
  override render(selection: Selection): void {
    super.render(selection);
    DataGraphics.setContext(selection.node, { name: this.getName() });
  }
}

export default ReversedCategoryAxis;
