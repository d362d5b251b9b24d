/** By the ids of inputs. Each stands for what its input has shown, until the data shows something else there. */
export type SentValues = ReadonlyMap<string, { shown: string[]; value: unknown }>;

/**
 * What the user has saved for a record where an input computes what it shows, so that the data can't tell. It goes with
 * the record when the data comes anew.
 */
const sentValues = new WeakMap<object, SentValues>();

export default sentValues;
