/*
 * Turns the first label column and up to two measures into tags, sorted by weight, and hands back
 * the columns themselves beside them.
 */
import type MultiAxesDataAdapter from '../../data/MultiAxesDataAdapter.ts';
import NumberUtils from '../../util/NumberUtils.ts';
import legendLabels from '../legend/legendLabels.ts';
import type { Tag, TagData } from './types.ts';

/** What is shown of the data. */
function readTags(adapter: MultiAxesDataAdapter): TagData & { tags: Tag[] } {
  const words = adapter.getAnalysisAxisDataByIdx(0)?.values[0];
  const [wordsSize, wordsFontFamily] = [0, 1].map(
    (index) => adapter.getMeasureValuesGroupDataByIdx(index)?.values[0],
  );

  // The order is the row in the data, counted before rows are dropped and sorted. With weights 5,
  // no cell and 9, the tags come out with orders 2 and 0.
  const tags = (words?.rows ?? []).flatMap((word, order): Tag | [] => {
    const wordSize = wordsSize?.rows[0]?.[order];
    const wordFontFamily = wordsFontFamily?.rows[0]?.[order];
    if (!word.val || !wordSize || NumberUtils.isNoValue(wordSize.val)) {
      return [];
    }
    const text = legendLabels.legendLabelText(word);
    // One entry or two, the weight first, so val, ctx and info run parallel.
    const values = [wordSize, ...(wordFontFamily ? [wordFontFamily] : [])];

    return {
      // layouts shorten the text, and others read the data too
      word: { ...word, val: text },
      wordSize,
      wordFontFamily,
      originalWord: text,
      order,
      val: values.map(({ val }) => val),
      ctx: values.map(({ ctx }) => ctx),
      info: values.map(({ info }) => info),
      ...{ fontSize: null, width: 0, height: 0 },
    };
  });

  // Fonts and layouts rely on this descending order. Equal weights keep their order in the data,
  // as the sort is stable.
  return {
    words,
    wordsSize,
    wordsFontFamily,
    tags: tags.sort((a, b) => b.wordSize.val! - a.wordSize.val!),
  };
}

export default readTags;
