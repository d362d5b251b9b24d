import type { DataRequest } from '../../manifest.ts';
import type { Card } from '../../widgets/Card.ts';
import requestPlaceholders from './requestPlaceholders.ts';
import typedText from './typedText.ts';

/** A request as a manifest writes it, made ready for values from outside to come into it. */
function prepareRequest(request: DataRequest, card: Card): DataRequest {
  const { filters } = card._processing.getConfiguration();
  return typedText.encodeBindings(requestPlaceholders.seal(request), filters);
}

export default prepareRequest;
