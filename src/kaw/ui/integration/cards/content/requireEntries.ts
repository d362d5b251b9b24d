import type { ListBinding } from '../../../model/ListBinding.ts';

/**
 * Throws for a text or an XML document in the place of the entries, as from a server that answers in a type
 * other than JSON: that must not look as if there were none.
 */
function requireEntries(binding: ListBinding | undefined): void {
  const data = binding?.getModel()?.getObject(binding.getPath(), binding.getContext());
  if (data instanceof Node || (typeof data === 'string' && data)) {
    throw new Error('The data is a text or XML in place of JSON');
  }
}

export default requireEntries;
