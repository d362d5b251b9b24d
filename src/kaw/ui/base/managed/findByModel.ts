/**
 * What a managed object has for a model, from a record by model names. The names come from outside
 * too, and "constructor" is none that every record has.
 */
function findByModel<Entry>(entries: Record<string, Entry>, modelName?: string): Entry | undefined {
  const key = String(modelName);
  return Object.hasOwn(entries, key) ? entries[key] : undefined;
}

export default findByModel;
