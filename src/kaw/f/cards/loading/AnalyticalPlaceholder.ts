/** Stands in for a chart. */
import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import AnalyticalPlaceholderRenderer from './AnalyticalPlaceholderRenderer.ts';
import { PlaceholderBase } from './PlaceholderBase.ts';

/**
 * Carries two strings for its renderer, which puts both on a single block: the chart type as a
 * data attribute and the minimum height as a style. Nothing is measured or computed here.
 */
export class AnalyticalPlaceholder extends PlaceholderBase {
  static {
    declareClass(this, 'kaw.f.cards.loading.AnalyticalPlaceholder', {
      metadata: {
        library: 'kaw.f',
        properties: {
          chartType: { type: 'string', defaultValue: '' },
          minHeight: { type: 'string', defaultValue: '' },
        },
      },
      renderer: AnalyticalPlaceholderRenderer,
    });
  }

  constructor(...args: Arguments<AnalyticalPlaceholder>) {
    super(...args);
  }
}

export default AnalyticalPlaceholder;
