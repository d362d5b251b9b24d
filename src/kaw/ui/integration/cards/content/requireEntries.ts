import { ClientModel } from '../../../model/ClientModel.ts';
import type { ListBinding } from '../../../model/ListBinding.ts';

/**
 * Throws where all that the entries are looked for in is a text or an XML document, as from a server that
 * answers in a type other than JSON: that must not look as if there were none. A text within JSON may say so.
 */
function requireEntries(binding: ListBinding | undefined): void {
  const model = binding?.getModel();
  const data: unknown = model instanceof ClientModel && model.getData();
  if (data instanceof Node || (typeof data === 'string' && data.trim())) {
    throw new Error('The data is a text or XML in place of JSON');
  }
}

export default requireEntries;
