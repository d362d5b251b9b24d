import type { ControlEvent } from '../../events/ControlEvent.ts';

/** Reads what spreadsheets put into the clipboard: a line for each row, tabs between cells. */
const PasteHelper = {
  /** The pasted cells, row by row, or undefined when no text was pasted. */
  getPastedDataAs2DArray(event: ClipboardEvent | ControlEvent): string[][] | undefined {
    const { clipboardData } = ((event as ControlEvent).originalEvent ?? event) as ClipboardEvent;
    const text = clipboardData?.getData('text/plain');
    return text ? readRows(text.replace(/(\r\n|\r|\n)$/, '')) : undefined;
  },
};

/** A cell and what ends it. In quotes it may hold tabs, line breaks and, doubled, quotes. */
const CELL = /(?:"((?:[^"]|"")*)"|([^\t\r\n]*))(\t|\r\n|\r|\n|$)/y;

function readRows(text: string): string[][] {
  let row: string[] = [];
  const rows = [row];
  CELL.lastIndex = 0;

  for (let end: string | undefined = '\t'; end; ) {
    const [, quoted, plain, delimiter] = CELL.exec(text)!;
    row.push(quoted?.replaceAll('""', '"') ?? plain!);
    end = delimiter;
    if (end && end !== '\t') {
      row = [];
      rows.push(row);
    }
  }
  return rows;
}

export default PasteHelper;
