/** Where the sections of a form, and the labels and fields of its rows, lie on their grids. */
import type { Control } from '../../core/Control.ts';
import gridCells, { type Cell, type GridSize } from '../grid/gridCells.ts';
import type { FormRow, FormSection } from './FormBase.ts';
import type { ResponsiveGridLayout } from './ResponsiveGridLayout.ts';

const { COLUMNS, SIZES } = gridCells;

/** At S the sections stand one below the other. */
const WIDE: GridSize[] = ['XL', 'L', 'M'];

const formCells = {
  /** A section with grid data of its own gets what that says. */
  ofSection(layout: ResponsiveGridLayout, sections: FormSection[], index: number): Cell {
    // Both -1 and 0 mean that XL has no column count of its own and uses that of L.
    const hasXL = layout.getColumnsXL() > 0;
    const counts = {
      XL: hasXL ? layout.getColumnsXL() : layout.getColumnsL(),
      L: layout.getColumnsL(),
      M: layout.getColumnsM(),
      S: 1,
    };
    // Two columns give a span of 6; five give 2 and leave two grid columns free. A count below 1
    // is treated as 1, which also avoids a division by zero.
    const spans = gridCells.spansBy((size) => Math.floor(COLUMNS / Math.max(counts[size], 1)));
    // A section that starts a new line makes the one before it the last in its line, so the grid
    // data of the next section is needed here. After the last section there is none and the list
    // is empty.
    const forced = gridCells.of(sections[index + 1]?.owner, { spans }).breaks ?? [];
    const position = index + 1;

    // With five sections in two columns, positions 1 and 2 are in the first row, 2 and 4 end a
    // line, and 5 is in the last row, as 5 > 2 * (3 - 1).
    const marks: Record<string, (columns: number, size: GridSize) => boolean> = {
      LastCont: (columns, size) => forced.includes(size) || position % columns === 0,
      LastRow: (columns, size) =>
        !forced.includes(size) && position > columns * (Math.ceil(sections.length / columns) - 1),
      FirstRow: (columns) => position <= columns,
    };
    const classes = Object.entries(marks).flatMap(([mark, holds]) =>
      WIDE.filter((size) => holds(counts[size], size)).map(
        (size) => `kawUiFormResGrid${mark}${size}`,
      ),
    );
    // With one column the remainder is 0 for each position, so no break is set; a span of 12 fills
    // the line anyway.
    const breaks = WIDE.filter((size) => (hasXL || size !== 'XL') && position % counts[size] === 1);
    return gridCells.of(sections[index].owner, { spans, breaks, classes });
  },

  /** The fields share what the label leaves; beside a label that takes a whole line, the next line. */
  ofRow(layout: ResponsiveGridLayout, { label, fields }: FormRow): [Control, Cell][] {
    const labelCell = gridCells.of(label ?? undefined, { spans: spansOf(layout, 'labelSpan') });
    const empty = spansOf(layout, 'emptySpan');
    const shown = fields.filter((field) => field.getVisible());

    const cells = shown.map((field, index): [Control, Cell] => {
      const spans = gridCells.spansBy((size) => {
        // The modulo turns a label span of 12 into 0, so the fields get the whole next line.
        const free = COLUMNS - (label ? labelCell.spans[size] % COLUMNS : 0) - empty[size];
        const share = Math.max(1, Math.floor(free / shown.length));
        // The first field takes the remainder: beside a label of 4, three fields share 8 columns
        // as 4, 2 and 2. At least 1 is kept even when there are more fields than columns.
        return index ? share : Math.max(1, free - share * (shown.length - 1));
      });
      return [field, gridCells.of(field, { spans })];
    });
    if (label) {
      cells.unshift([label, { ...labelCell, classes: ['kawUiFormElementLbl'] }]);
    }
    // Whatever comes first, the label or the first visible field, starts a line at every size,
    // even if its own grid data asks for no break.
    return cells.map(([control, cell], index) => [
      control,
      index ? cell : { ...cell, breaks: SIZES },
    ]);
  },
};

export default formCells;

function spansOf(layout: ResponsiveGridLayout, kind: 'labelSpan' | 'emptySpan') {
  return gridCells.spansBy((size) => {
    // A negative span follows L: labelSpanXL -1 with labelSpanL 4 gives 4.
    const span = layout.getProperty(`${kind}${size}`);
    return span < 0 ? layout.getProperty(`${kind}L`) : span;
  });
}
