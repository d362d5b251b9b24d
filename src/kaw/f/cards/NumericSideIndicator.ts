/*
 * Keeps a title, a number and a unit as strings and shows each through an inner text control.
 * Before each rendering the current strings are written into those texts, and the renderer then
 * picks them up from the hidden aggregations. The state goes to no text, as the renderer turns it
 * into a class name.
 */
import '../library.ts';
import { declareClass } from '../../ui/base/declareClass.ts';
import type { Arguments } from '../../ui/base/declared.ts';
import { Control } from '../../ui/core/Control.ts';
import NumericSideIndicatorRenderer from './NumericSideIndicatorRenderer.ts';
import innerText from './util/innerText.ts';

/**
 * Shared by the three inner texts, each of which is a single hidden control.
 */
const hidden = { multiple: false, visibility: 'hidden' } as const;

/** A small number with a title and a unit, beside the big one. */
export class NumericSideIndicator extends Control {
  static {
    declareClass(this, 'kaw.f.cards.NumericSideIndicator', {
      metadata: {
        library: 'kaw.f',
        properties: {
          title: { type: 'string', defaultValue: '' },
          number: { type: 'string', defaultValue: '' },
          unit: { type: 'string', defaultValue: '' },
          state: { type: 'kaw.m.ValueColor', defaultValue: 'None' },
        },
        aggregations: {
          _title: { type: 'kaw.m.Text', ...hidden },
          _number: { type: 'kaw.m.Text', ...hidden },
          _unit: { type: 'kaw.m.Text', ...hidden },
        },
      },
      renderer: NumericSideIndicatorRenderer,
    });
  }

  constructor(...args: Arguments<NumericSideIndicator>) {
    super(...args);
  }

  /**
   * Each name passed here belongs to a property and, with an underscore before it, to the
   * aggregation that the renderer reads. Only the title is kept from wrapping.
   */
  override onBeforeRendering(): void {
    innerText(this, 'title', 'kawFCardHeaderSITitle').setWrapping(false).setText(this.getTitle());
    innerText(this, 'number', 'kawFCardHeaderSIValue').setText(this.getNumber());
    innerText(this, 'unit', 'kawFCardHeaderSIUnit').setText(this.getUnit());
  }
}

export default NumericSideIndicator;
