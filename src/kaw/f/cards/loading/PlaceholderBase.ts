/** The base of what a card shows while it loads: grey blocks in the shape of what is coming. */
import '../../library.ts';
import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import { Control } from '../../../ui/core/Control.ts';
import PlaceholderBaseRenderer from './PlaceholderBaseRenderer.ts';

export class PlaceholderBase extends Control {
  static {
    declareClass(this, 'kaw.f.cards.loading.PlaceholderBase', {
      metadata: {
        library: 'kaw.f',
        properties: {
          /** The tooltip says that the card is busy. */
          renderTooltip: { type: 'boolean', defaultValue: true },
          /** Without content nothing is rendered. */
          hasContent: { type: 'boolean', defaultValue: true },
        },
      },
      renderer: PlaceholderBaseRenderer,
    });
  }

  constructor(...args: Arguments<PlaceholderBase>) {
    super(...args);
  }
}

export default PlaceholderBase;
