/** The cells of a twelve-column grid, and the size by which they are laid out. */
import type { Element } from '../../core/Element.ts';
import type { RendererInterface } from '../../core/rendering/RendererInterface.ts';
import { GridData } from '../GridData.ts';

export type GridSize = 'XL' | 'L' | 'M' | 'S';
export type Spans = Record<GridSize, number>;

export interface Cell {
  spans: Spans;
  /** The sizes at which it starts a row. */
  breaks?: GridSize[];
  classes?: string[];
}

/** The greatest widths of the sizes S, M and L, in pixels. */
export type Breakpoints = [number, number, number];

const SIZES: GridSize[] = ['XL', 'L', 'M', 'S'];
const MEDIA = ['Phone', 'Tablet', 'Desktop', 'LargeDesktop'];

const gridCells = {
  COLUMNS: 12,
  SIZES,

  spansBy(spanAt: (size: GridSize) => number): Spans {
    return { XL: spanAt('XL'), L: spanAt('L'), M: spanAt('M'), S: spanAt('S') };
  },

  dataOf(element: Element | null | undefined): GridData | undefined {
    const data = element?.getLayoutData();
    return data instanceof GridData ? data : undefined;
  },

  /** The cell that an element asks for by its layout data, else the given one. */
  of(element: Element | undefined, standard: Cell): Cell {
    const data = gridCells.dataOf(element);
    if (!data) {
      return standard;
    }
    const own = {
      XL: data.getSpanXL() || data.getSpanL(),
      L: data.getSpanL(),
      M: data.getSpanM(),
      S: data.getSpanS(),
    };
    const breaks = {
      XL: data.getLinebreakXL(),
      L: data.getLinebreakL(),
      M: data.getLinebreakM(),
      S: false,
    };
    return {
      spans: gridCells.spansBy((size) => own[size] || standard.spans[size]),
      breaks: SIZES.filter((size) => data.getLinebreak() || breaks[size]),
    };
  },

  /** Writes the start tag; the caller closes the `div`. */
  open(rm: RendererInterface, { spans, breaks = [], classes = [] }: Cell): RendererInterface {
    const names = [
      ...SIZES.map((size) => `kawUiRespGridSpan${size}${spans[size]}`),
      ...breaks.map((size) => `kawUiRespGridBreak${size}`),
      ...classes,
    ];
    rm.openStart('div');
    for (const name of names) {
      rm.class(name);
    }
    return rm.openEnd();
  },

  /** Gives the grids the class of the size that the width has. An unknown width changes nothing. */
  showMedia(grids: Iterable<HTMLElement>, width: number, breakpoints: Breakpoints): void {
    const index = [...breakpoints, Infinity].findIndex((greatest) => width <= greatest);
    for (const grid of width ? grids : []) {
      for (const media of MEDIA) {
        grid.classList.toggle(`kawUiRespGridMedia-Std-${media}`, media === MEDIA[index]);
      }
    }
  },
};

export default gridCells;
