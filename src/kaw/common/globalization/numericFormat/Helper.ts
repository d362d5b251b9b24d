/** Tests on the text of a format code. */
const Helper = {
  isThousandsSeparator(text: string, offset: number, separator: string): boolean {
    return separator !== '' && text.startsWith(separator, offset);
  },

  isPlaceholder(character: string | undefined): boolean {
    return character === '0' || character === '#' || character === '?';
  },

  /** How many characters at the start of the text are among the letters. */
  runLength(text: string, letters: string): number {
    let length = 0;
    while (length < text.length && letters.includes(text[length])) {
      length++;
    }
    return length;
  },
};

export default Helper;
