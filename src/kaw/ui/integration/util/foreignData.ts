import { ClientModel } from '../../model/ClientModel.ts';
import type { Model } from '../../model/Model.ts';
import type { DataError } from './dataTypes.ts';

/**
 * What is wrong where all that a model has is a text or an XML document, as from a server that answers in a
 * type other than JSON: that must not look as if values or entries were empty. A text within JSON may say so.
 */
function foreignData(model: Model | undefined): DataError | undefined {
  const data: unknown = model instanceof ClientModel && model.getData();
  const isForeign = data instanceof Node || (typeof data === 'string' && data.trim() !== '');
  return isForeign ? { message: 'The data is a text or XML in place of JSON' } : undefined;
}

export default foreignData;
