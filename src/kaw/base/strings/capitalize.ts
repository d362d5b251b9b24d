/** The text with the character at the index (the first by default) in upper case. */
function capitalize(text: string, index = 0): string {
  return text.slice(0, index) + text.charAt(index).toUpperCase() + text.slice(index + 1);
}

export default capitalize;
