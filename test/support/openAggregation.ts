/** A V4 model over a service in memory that adds up sales and knows a tree of nodes. */
import { ODataModel, type ODataModelSettings } from '../../src/kaw/ui/model/odata/v4/ODataModel.ts';
import { AggregationStore, METADATA } from './AggregationStore.ts';
import { rememberRows } from './EntityStore.ts';
import { ODataService, type ServiceRequest } from './ODataService.ts';
import { platform } from './platform.ts';

const ROOT = 'https://service.example/figures/';

export function openAggregation(settings: Partial<ODataModelSettings> = {}) {
  const store = new AggregationStore();
  const failures: number[] = [];
  const respond = (request: ServiceRequest) => {
    const status = failures.shift();
    return status ? { status, json: { error: { message: 'Refused' } } } : store.respond(request);
  };
  const service = new ODataService(ROOT, respond, () => rememberRows(store.nodes)).listen(
    'GET Nodes',
    "GET Nodes('new1')",
  );
  platform.network.answer(`${ROOT}$metadata`, { body: METADATA });

  return {
    store,
    /** The next requests fail with these states; 0 lets one pass. */
    failures,
    model: new ODataModel({ serviceUrl: ROOT, operationMode: 'Server', ...settings }),
    /** What was asked for since the last call. */
    urls: () =>
      service.requests.splice(0).map(({ method, url }) => `${method} ${decodeURIComponent(url)}`),
  };
}
