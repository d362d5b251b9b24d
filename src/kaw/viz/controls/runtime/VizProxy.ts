import Event from '../common/events/Event.ts';
import ProxyBase from '../common/ProxyBase.ts';
import type { ChartRequest, ChartRequests } from './chartRequests.ts';
import REQUESTS from './chartRequests.ts';
import type VizModel from './VizModel.ts';

export interface VizProxy extends ChartRequests {}

/**
 * The chart, as the controls around it see it: each operation goes out as an event of the definition,
 * and the chart control that owns the definition answers within the call. Without one there is no
 * answer.
 */
// biome-ignore lint/suspicious/noUnsafeDeclarationMerging: the static block adds the operations
export class VizProxy extends ProxyBase<VizModel> {
  static readonly EVENT = 'vizProxyEvent';

  static {
    for (const name of REQUESTS) {
      Object.assign(VizProxy.prototype, {
        [name](this: VizProxy, ...given: unknown[]) {
          const request: ChartRequest = { name, given };
          this._client()._dispatchEvent(new Event(VizProxy.EVENT, this, request));
          return request.answer;
        },
      });
    }
  }
}
export default VizProxy;
