/** Tags as the user types them: words with blanks between them. */
const tagTexts = {
  /** Each tag once. */
  parse(text: string): string[] {
    return [...new Set(text.split(/\s+/).filter(Boolean))];
  },

  /** Ready for one more tag to be typed. */
  write(tags: string[]): string {
    return tags.map((tag) => `${tag} `).join('');
  },

  /** Puts the tag in place of the word that is being typed. */
  complete(text: string, tag: string): string {
    return [...text.split(' ').slice(0, -1), tag, ''].join(' ');
  },
};

export default tagTexts;
