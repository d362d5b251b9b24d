/** Where the widths of texts come from. Everything else about a text follows from its font size. */
export interface TextRuler {
  /** The length of a text in a style, trailing blanks and letter spacing included. */
  length(text: string, css: string): number;
  /** The width of a text by the cheapest means, for a font without letter spacing. */
  width(text: string, size: string, weight: string, family: string): number;
  /** Gives back what measuring has put into the document. */
  release(): void;
}
