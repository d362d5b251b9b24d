/**
 * Of a value of data, or one to compare it with: a whole number of four digits is a year, and comes as its
 * text, which reads as a date. As milliseconds all years would be one moment of 1970.
 */
function yearAsText<T>(value: T): T | string {
  return Number.isInteger(value) && Number(value) >= 1000 && Number(value) <= 9999
    ? String(value)
    : value;
}

export default yearAsText;
