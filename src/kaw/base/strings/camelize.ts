/** Joins words separated by hyphens: "background-color" gives "backgroundColor". */
function camelize(text: string): string {
  return text.replace(/-(.)/g, (_hyphen, first: string) => first.toUpperCase());
}

export default camelize;
