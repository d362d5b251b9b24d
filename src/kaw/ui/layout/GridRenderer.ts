/*
 * Writes the root and a cell around each control, with the spans read from the grid's default as a
 * fallback for the cells.
 */
import type { RendererInterface } from '../core/rendering/RendererInterface.ts';
import type { Grid } from './Grid.ts';
import gridCells from './grid/gridCells.ts';

const GridRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, grid: Grid): void {
    // A size that is not named gives NaN, which is falsy. For 'L3 M6 S12', XL therefore takes the
    // 3 of L; the word boundary keeps L from matching inside 'XL3'.
    const read = (size: string) =>
      Number(new RegExp(`\\b${size}(\\d+)`, 'i').exec(grid.getDefaultSpan())?.[1]);
    const spans = gridCells.spansBy(
      (size) => read(size) || (size === 'XL' && read('L')) || gridCells.COLUMNS,
    );

    rm.openStart('div', grid).class('kawUiRespGrid').style('width', grid.getWidth());
    // a form in a cell measures itself before the grid does
    const size = grid.getDomRef()?.className.match(/kawUiRespGridMedia\S+/)?.[0];
    if (size) {
      rm.class(size);
    }
    rm.openEnd();
    for (const control of grid.getContent()) {
      const cell = gridCells.of(control, { spans });
      gridCells.open(rm, cell).renderControl(control).close('div');
    }
    rm.close('div');
  },
};

export default GridRenderer;
