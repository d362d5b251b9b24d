/*
 * Declares a deprecated control that carries a figure, its scale and unit, a status and a
 * description. It has no methods or events of its own, so everything visible comes from the
 * renderer reading these properties.
 */
import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import { Control } from '../../../ui/core/Control.ts';
import KpiTileRenderer from './KpiTileRenderer.ts';
import './library.ts';

/** A key figure with what it means, in the colour of its status. */
export class KpiTile extends Control {
  static {
    // One description serves all four text properties; as the default is null, the renderer has to
    // handle missing texts.
    const text = { type: 'string', defaultValue: null };
    declareClass(this, 'kaw.suite.ui.commons.KpiTile', {
      metadata: {
        deprecated: true,
        library: 'kaw.suite.ui.commons',
        properties: {
          value: text,
          valueScale: text,
          valueUnit: text,
          valueStatus: { type: 'kaw.suite.ui.commons.ValueStatus', defaultValue: 'Neutral' },
          description: text,
          doubleFontSize: { type: 'boolean', defaultValue: true },
        },
      },
      renderer: KpiTileRenderer,
    });
  }

  constructor(...args: Arguments<KpiTile>) {
    super(...args);
  }
}
export default KpiTile;
