/** The text by which a target filter knows a value. */
function keyOf(value: unknown): string {
  return String(value ?? '');
}

export default keyOf;
