import className from '../common/utils/className.ts';
import VizControlBase from '../common/VizControlBase.ts';

/** A place for a legend that a host draws beside its chart. */
export class DedicatedLegend extends VizControlBase {
  static {
    className(this, 'kaw.viz.controls.dedicatedlegend.DedicatedLegend');
  }
}
export default DedicatedLegend;
