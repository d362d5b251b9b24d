const InitialsFormatter = {
  /** Two initials are those of the first and the last word; any other number those of the first words. */
  initials(text: unknown, length?: number): string {
    const words = typeof text === 'string' ? text.split(' ').filter(Boolean) : [];
    const letters = words.map(([first]) => first);
    const chosen =
      !length || length === 2 ? [letters[0], letters.at(-1)] : letters.slice(0, length);
    return chosen.join('').toUpperCase();
  },
};

export default InitialsFormatter;
