/*
 * Fills rows from left to right with the words in descending weight, then centres each row and the
 * whole block.
 */
import type { Box } from '../../../chart/components/contracts.ts';
import tagLayout from './tagLayout.ts';
import type { Tag } from './types.ts';

interface Row {
  tags: Tag[];
  width: number;
  /** Of the first word, which is the largest. */
  box: Box;
}

/** Words side by side in rows, which stand in the middle of the plot. */
const rowLayout = tagLayout.by((settings) => {
  const { data, width, height } = settings;
  const rows: Row[] = [];
  let total = 0;

  for (const [index, tag] of data.entries()) {
    // A word too wide even when cut gives null and is skipped, while later ones are still tried.
    const box = tag.fontSize === null ? null : tagLayout.fit(tag, index, width, settings);
    let row = rows.at(-1);

    if (box && (!row || row.width + box.width > width)) {
      // Once a new row would not fit, this word and all after it stay without a place.
      if (total + box.height > height) {
        break;
      }
      row = { tags: [], width: 0, box };
      rows.push(row);
      total += box.height;
    }
    if (box) {
      row!.tags.push(tag);
      row!.width += box.width;
    }
  }

  // Rows of 60 and 50 in a height of 200 leave 45 above and below.
  let top = (height - total) / 2;
  for (const { tags, box, width: length } of rows) {
    let left = (width - length) / 2;

    for (const tag of tags) {
      tag.x = left;
      // The first word's box serves the whole row, so its words share one baseline.
      tag.y = top - box.y;
      left += tag.width;
    }
    top += box.height;
  }
});

export default rowLayout;
