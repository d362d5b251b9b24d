/*
 * Gives a donut's plot area one colour row, built by the fill editing it inherits.
 */
import type SectionView from '../SectionView.ts';
import FillView from './FillView.ts';

export class DonutPlotAreaView extends FillView {
  constructor(...given: ConstructorParameters<typeof SectionView>) {
    super(...given);
    this._addFill('view-item');
  }
}
export default DonutPlotAreaView;
