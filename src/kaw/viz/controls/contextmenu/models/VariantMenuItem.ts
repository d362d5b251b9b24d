/*
 * Keeps a menu entry in step with the chart's type, which it reads from the model anew for its
 * label and again for a click. The variants tell the state of a type and make the type for the
 * other state. They work on viz types, so the type of an info chart is translated before and
 * after.
 */
import InfoChartIds from '../../common/utils/InfoChartIds.ts';
import menuItemTable from '../menuItemTable.ts';
import MenuItem, { type ModelProvider } from './MenuItem.ts';

/** What types of charts differ in, such as the direction of their bars. */
export interface Variants {
  key: 'DIRECTION' | 'STACKING';
  states: readonly [string, string];
  stateOf(type: string): string | undefined;
  change(type: string, state: string): string;
}

/** Changes between two variants of the chart's type, on either engine. */
export class VariantMenuItem extends MenuItem {
  private readonly _model: ModelProvider;
  private readonly _variants: Variants;

  constructor(model: ModelProvider, variants: Variants) {
    const { key, states, change } = variants;
    super(menuItemTable[key].name);
    this._model = model;
    this._variants = variants;
    this.textFunc(() => menuItemTable.textOf(key, this._state()));
    this.clickHandler(() => {
      // An undefined state is not states[0], so a click then leads to states[0].
      const other = this._state() === states[0] ? states[1] : states[0];
      const changed = change(this._vizType(), other);
      const isInfoChart = InfoChartIds.isInfoChart(model().type());
      // Without an info type for the changed one, the model is given its present type again.
      model().type(isInfoChart ? (InfoChartIds.getInfoType(changed) ?? model().type()) : changed);
    });
  }

  _state(): string | undefined {
    return this._variants.stateOf(this._vizType());
  }

  private _vizType(): string {
    const type = this._model().type() ?? '';
    return InfoChartIds.getVizType(type) ?? type;
  }
}
export default VariantMenuItem;
