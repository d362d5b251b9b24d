/*
 * Shows one main number and a list of side indicators next to it. The number, scale, trend, colour
 * and visibility are copied before each rendering into an inner NumericContent, which is created
 * on first use. Size and alignment are not copied, as the renderer reads them from this control.
 * The renderer takes the inner control straight from its aggregation, so onBeforeRendering has to
 * run first.
 */
import '../library.ts';
import { NumericContent } from '../../m/NumericContent.ts';
import { declareClass } from '../../ui/base/declareClass.ts';
import type { Arguments } from '../../ui/base/declared.ts';
import { Control } from '../../ui/core/Control.ts';
import NumericIndicatorsRenderer from './NumericIndicatorsRenderer.ts';

/** A big number with its scale and trend, and smaller numbers beside it. */
export class NumericIndicators extends Control {
  static {
    declareClass(this, 'kaw.f.cards.NumericIndicators', {
      metadata: {
        library: 'kaw.f',
        properties: {
          /** Formatted already. */
          number: { type: 'string' },
          /** "S" is small, anything else is large. */
          numberSize: { type: 'string', defaultValue: 'L' },
          numberVisible: { type: 'boolean', defaultValue: true },
          /** Stands after the number. */
          scale: { type: 'string' },
          trend: { type: 'kaw.m.DeviationIndicator', defaultValue: 'None' },
          state: { type: 'kaw.m.ValueColor', defaultValue: 'Neutral' },
          sideIndicatorsAlignment: {
            type: 'kaw.f.cards.NumericHeaderSideIndicatorsAlignment',
            defaultValue: 'Begin',
          },
        },
        aggregations: {
          sideIndicators: {
            type: 'kaw.f.cards.NumericSideIndicator',
            multiple: true,
            singularName: 'sideIndicator',
          },
          _mainIndicator: { type: 'kaw.m.NumericContent', multiple: false, visibility: 'hidden' },
        },
      },
      renderer: NumericIndicatorsRenderer,
    });
  }

  constructor(...args: Arguments<NumericIndicators>) {
    super(...args);
  }

  /**
   * Also creates the inner control if nobody has asked for it yet, for example through the label
   * ids of the header.
   */
  override onBeforeRendering(): void {
    this._getMainIndicator()
      .setValue(this.getNumber())
      .setScale(this.getScale())
      .setIndicator(this.getTrend())
      .setValueColor(this.getState())
      .setVisible(this.getNumberVisible());
  }

  /**
   * Returns the same control on each call. NumericHeader uses its id as a label, so the id is
   * derived from this control's own and stays the same.
   */
  _getMainIndicator(): NumericContent {
    let indicator = this.getAggregation('_mainIndicator');
    if (!indicator) {
      // These settings are given at creation, and onBeforeRendering does not set them again.
      indicator = new NumericContent(this.getId('mainIndicator'), {
        withMargin: false,
        nullifyValue: false,
        animateTextChange: false,
        truncateValueTo: 100,
      });
      // Without this the next call would build a second control with the same id, and the renderer
      // would find nothing to draw.
      this.setAggregation('_mainIndicator', indicator, true);
    }
    return indicator;
  }
}

export default NumericIndicators;
