/**
 * Those that have their id from a field of the form, as where its user picks the customer of an order. They have no data
 * of that customer, and are still known as a part of that order. With each is the id that it had before.
 */
const pickedRecords = new WeakMap<object, unknown>();

export default pickedRecords;
