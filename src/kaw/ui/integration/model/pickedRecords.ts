interface PickedRecord {
  /** As it was before the user has picked another one. */
  former: Record<string, unknown>;
  /** The id to which its other members belong. */
  filledFor: string;
}

/**
 * Those that have their id from a field of the form, as where its user picks the customer of an order. They have no data
 * of that customer, and are still known as a part of that order.
 */
const pickedRecords = new WeakMap<object, PickedRecord>();

export default pickedRecords;
