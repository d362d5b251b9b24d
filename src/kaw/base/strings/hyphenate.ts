/** The opposite of `camelize`: "backgroundColor" gives "background-color". */
function hyphenate(text: string): string {
  return text.replace(/[A-Z]/g, (capital) => `-${capital.toLowerCase()}`);
}

export default hyphenate;
