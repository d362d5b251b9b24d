import { declareClass } from '../../base/declareClass.ts';
import type { Arguments } from '../../base/declared.ts';
import { Control } from '../../core/Control.ts';
import type { LayoutData } from '../../core/LayoutData.ts';
import ResizeHandler from '../../core/ResizeHandler.ts';
import { GridData } from '../GridData.ts';
import gridCells from '../grid/gridCells.ts';
import type { FormBase } from './FormBase.ts';
import gridProperties from './gridProperties.ts';
import ResponsiveGridLayoutRenderer from './ResponsiveGridLayoutRenderer.ts';

/** The columns that the fields of one semantic value share, with one between neighbours. */
const SEMANTIC_COLUMNS = 8;

/** Arranges the sections of its form on a grid, and the labels and fields of each on another. */
export class ResponsiveGridLayout extends Control {
  static {
    declareClass(this, 'kaw.ui.layout.form.ResponsiveGridLayout', {
      metadata: { library: 'kaw.ui.layout', properties: gridProperties },
      renderer: ResponsiveGridLayoutRenderer,
    });
  }

  constructor(...args: Arguments<ResponsiveGridLayout>) {
    super(...args);
  }

  declare _resizeId: string | undefined;

  override exit(): void {
    ResizeHandler.deregister(this._resizeId);
  }

  override onAfterRendering(): void {
    this._resizeId ??= ResizeHandler.register(this, () => this._onResize());
    this._onResize();
  }

  hasLabelledContainers(): boolean {
    return !!this._getForm()
      ?._getSections()
      .some(({ header }) => header);
  }

  /** The index counts from 1. The last field takes what is left; layout data of another kind is destroyed. */
  getLayoutDataForSemanticField(count: number, index: number, given?: LayoutData | null): GridData {
    const free = SEMANTIC_COLUMNS - (count - 1);
    const share = Math.floor(free / count);
    const span = index === count ? free - (count - 1) * share : share;
    if (!(given instanceof GridData)) {
      given?.destroy();
    }
    const data = given instanceof GridData ? given : new GridData();
    return data.setSpanS(11).setSpanM(span).setSpanL(span).setSpanXL(span);
  }

  _getForm(): FormBase | undefined {
    return this.getParent<FormBase>() ?? undefined;
  }

  /** All grids take the size of the whole form, so that the labels of all sections stand alike. */
  _onResize(): void {
    const root = this.getDomRef();
    if (root) {
      const grids = root.querySelectorAll<HTMLElement>(`[data-form-grid="${this.getId()}"]`);
      gridCells.showMedia(grids, root.clientWidth, [
        this.getBreakpointM(),
        this.getBreakpointL(),
        this.getBreakpointXL(),
      ]);
    }
  }
}
export default ResponsiveGridLayout;
