/** Puts the values in the places "{0}", "{1}" and so on. A place without a value stays as it is. */
function fillPlaceholders(template: string, values: readonly unknown[]): string {
  return template.replace(/\{(\d+)\}/g, (place, index) =>
    Number(index) < values.length ? String(values[Number(index)]) : place,
  );
}

export default fillPlaceholders;
