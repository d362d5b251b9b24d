import type { FeedValueCell, LabelColumn, MeasureColumn, ValueCell } from '../../data/types.ts';

/** What a tag cloud has of the data. */
export interface TagData {
  words?: LabelColumn;
  /** The weights, one for each word. */
  wordsSize?: MeasureColumn;
  /** The values that colour the words. */
  wordsFontFamily?: MeasureColumn;
}

/** A word that has a weight. The layouts say what is drawn of it, and where. */
export interface Tag {
  /** Its own record, whose text may be shorter than that of the data. */
  word: FeedValueCell;
  wordSize: ValueCell;
  wordFontFamily?: ValueCell;
  originalWord: string;
  /** Its row in the data. */
  order: number;
  // of the weight, and of the colour's value if there is one
  val: (number | null)[];
  ctx: ValueCell['ctx'][];
  info: ValueCell['info'][];
  /** In pixels; null without a weight. */
  fontSize: number | null;
  /** Where the text's baseline begins. A word without a place is not drawn. */
  x?: number;
  y?: number;
  width: number;
  height: number;
  /** In degrees, for a word that does not lie. */
  rotate?: number;
  originalColor?: string;
}
