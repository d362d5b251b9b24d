/** Stands in for the entries of a timeline, shaped after their template. */
import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import { PlaceholderBase } from './PlaceholderBase.ts';
import TimelinePlaceholderRenderer from './TimelinePlaceholderRenderer.ts';

/**
 * The item serves only as a switch: the renderer tests whether it is set and reads nothing from
 * it. Without it the entries keep their height but stay empty.
 */
export class TimelinePlaceholder extends PlaceholderBase {
  static {
    // With the default of 0 for minItems the outer element is drawn without entries, as a timeline
    // has no header row to add.
    declareClass(this, 'kaw.f.cards.loading.TimelinePlaceholder', {
      metadata: {
        library: 'kaw.f',
        properties: {
          minItems: { type: 'int', defaultValue: 0 },
          item: { type: 'any' },
          itemHeight: { type: 'kaw.ui.core.CSSSize' },
        },
      },
      renderer: TimelinePlaceholderRenderer,
    });
  }

  constructor(...args: Arguments<TimelinePlaceholder>) {
    super(...args);
  }
}

export default TimelinePlaceholder;
