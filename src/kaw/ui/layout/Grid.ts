/*
 * Declares a grid that adapts to its own width, not to that of the window. After each rendering,
 * and whenever the resize handler reports a change, it measures its root and has gridCells show
 * the matching size on it. The renderer gives the cells their spans.
 */
import { declareClass } from '../base/declareClass.ts';
import type { Arguments } from '../base/declared.ts';
import { Control } from '../core/Control.ts';
import ResizeHandler from '../core/ResizeHandler.ts';
import GridRenderer from './GridRenderer.ts';
import gridCells, { type Breakpoints } from './grid/gridCells.ts';

/**
 * Widths of the grid in pixels, in ascending order.
 */
const BREAKPOINTS: Breakpoints = [600, 1024, 1440];

/** Places its content on twelve columns, of which each control takes more the narrower the grid is. */
export class Grid extends Control {
  static {
    declareClass(this, 'kaw.ui.layout.Grid', {
      metadata: {
        library: 'kaw.ui.layout',
        properties: {
          width: { type: 'kaw.ui.core.CSSSize', defaultValue: '100%' },
          /** For controls without grid data. */
          defaultSpan: { type: 'string', defaultValue: 'L3 M6 S12' },
        },
        defaultAggregation: 'content',
        aggregations: {
          content: { type: 'kaw.ui.core.Control', multiple: true, singularName: 'content' },
        },
      },
      renderer: GridRenderer,
    });
  }

  constructor(...args: Arguments<Grid>) {
    super(...args);
  }

  declare _resizeId: string | undefined;

  override exit(): void {
    ResizeHandler.deregister(this._resizeId);
  }

  override onAfterRendering(): void {
    // Rendering happens many times, but one registration on the control serves until exit, hence
    // the ??=.
    this._resizeId ??= ResizeHandler.register(this, () => this._onResize());
    // The size has to be shown at once, without waiting for a first change of width.
    this._onResize();
  }

  _onResize(): void {
    const root = this.getDomRef();
    if (root) {
      gridCells.showMedia([root], root.clientWidth, BREAKPOINTS);
    }
  }
}
export default Grid;
