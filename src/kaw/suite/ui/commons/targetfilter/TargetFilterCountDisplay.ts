/*
 * Renders a single text, while the bound counts only carry what the service has found and aren't
 * rendered themselves. Calling filter narrows the rows that are counted, and updateCounts takes
 * over the new counts and reports when there are none.
 */
import { declareClass } from '../../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../../ui/base/declared.ts';
import { Control } from '../../../../ui/core/Control.ts';
import type { RendererInterface } from '../../../../ui/core/rendering/RendererInterface.ts';
import type { Filter } from '../../../../ui/model/Filter.ts';
import type { ListBinding } from '../../../../ui/model/ListBinding.ts';
import '../library.ts';

/** Shows in the middle of a target filter how many rows pass. */
export class TargetFilterCountDisplay extends Control {
  static {
    declareClass(this, 'kaw.suite.ui.commons.targetfilter.TargetFilterCountDisplay', {
      metadata: {
        library: 'kaw.suite.ui.commons',
        /** The number, or a dash where the service has failed to count. */
        properties: { text: { type: 'string', defaultValue: '0' } },
        aggregations: {
          counts: {
            type: 'kaw.suite.ui.commons.targetfilter.TargetFilterCount',
            multiple: true,
            singularName: 'count',
          },
        },
        events: {
          /** The service has found no row to count. */
          emptied: {},
        },
      },
      renderer: { apiVersion: 2, render },
    });
  }

  constructor(...args: Arguments<TargetFilterCountDisplay>) {
    super(...args);
  }

  updateCounts(reason?: string): void {
    this.updateAggregation('counts', reason);
    // Looked at after the update, as before it the aggregation still holds the counts of the
    // former answer.
    if (this.getCounts().length === 0) {
      this.fireEmptied();
    }
  }

  filter(filters: Filter[]): void {
    // Without a binding there is nothing to filter. Filters of the application are kept apart from
    // those that a control sets for itself.
    this.getBinding<ListBinding>('counts')?.filter(filters, 'Application');
  }
}
export default TargetFilterCountDisplay;

function render(rm: RendererInterface, display: TargetFilterCountDisplay): void {
  rm.openStart('div', display).class('kawSuiteUiTFCentralLabel').openEnd();
  rm.text(display.getText()).close('div');
}
