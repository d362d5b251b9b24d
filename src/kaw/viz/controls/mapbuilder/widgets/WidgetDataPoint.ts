/*
 * Offers one button per layer type and marks the chosen one. A click moves the mark and then
 * raises the type; the widget does not change the layer itself.
 */
import CSSConst from '../../common/constants/CSSConst.ts';
import LangManager from '../../common/managers/LangManager.ts';
import className from '../../common/utils/className.ts';
import GeoEvent from '../events/GeoEvent.ts';
import layerTypes from '../utils/layerTypes.ts';
import WidgetBase, { type Wrapped } from './WidgetBase.ts';

const SELECTED = `${CSSConst.MAPBUILDER_PREFIX}viztype-selected`;

/** A button for each way in which a layer can show its places. */
export class WidgetDataPoint extends WidgetBase<{ selected?: string }> {
  static {
    className(this, 'kaw.viz.controls.geo.widgets.WidgetDataPoint');
  }

  private readonly _buttons: ReadonlyMap<string, Wrapped>;

  constructor(container$: Wrapped, config: { selected?: string }) {
    super(container$, config);
    // The map keeps the order of layerTypes.all, in which the buttons are also attached.
    this._buttons = new Map(layerTypes.all.map((type) => [type, this._createButton(type)]));
    this.update({ vizType: config.selected });
  }

  update({ vizType }: { vizType?: string }): void {
    // Without a type the present mark stays.
    if (vizType) {
      for (const [type, button$] of this._buttons) {
        // Setting the class by comparison removes the old mark in the same pass, so at most one
        // button is marked.
        button$.toggleClass(SELECTED, type === vizType);
      }
    }
  }

  private _createButton(vizType: string): Wrapped {
    return this._part('viztype inline-block')
      .attr('title', LangManager.get(layerTypes.captionKeyOf(vizType)))
      .append(this._part(`viztype-${vizType} viztype-icon`))
      .on('click', () => {
        this.update({ vizType });
        // Raised even if the button was marked already; it is for the listener to ignore a type it
        // has.
        this._raise(GeoEvent.CHANGE_LAYER_VIZTYPE, { vizType });
      })
      .appendTo(this._container$);
  }
}
export default WidgetDataPoint;
