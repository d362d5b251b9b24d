/** Stands in for the groups of an object card, with as many rows and columns as fit. */
import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import ResizeHandler from '../../../ui/core/ResizeHandler.ts';
import Geometry from '../../../ui/dom/Geometry.ts';
import Rem from '../../../ui/dom/Rem.ts';
import ObjectPlaceholderRenderer from './ObjectPlaceholderRenderer.ts';
import { PlaceholderBase } from './PlaceholderBase.ts';

/**
 * The height of one row, which the renderer draws as two blocks. At a root font size of 16 pixels
 * it comes to 52 pixels.
 */
const ROW_HEIGHT_REM = 3.25;
/**
 * In pixels and inclusive: a width of 400 gives one column, 401 gives two.
 */
const ONE_COLUMN_MAX_WIDTH = 400;

/**
 * Worked out at the first measurement and then shared by all instances.
 */
let rowHeight: number | undefined;

/**
 * Fits its rows and columns to its own size. After each rendering it measures its element, and if
 * the counts have changed it invalidates itself, so that the renderer draws with the new ones.
 */
export class ObjectPlaceholder extends PlaceholderBase {
  static {
    declareClass(this, 'kaw.f.cards.loading.ObjectPlaceholder', {
      metadata: {
        library: 'kaw.f',
        properties: { groups: { type: 'object' }, configuration: { type: 'object' } },
        aggregations: {
          _rootLayout: { type: 'kaw.ui.core.Control', multiple: false, visibility: 'hidden' },
        },
      },
      renderer: ObjectPlaceholderRenderer,
    });
  }

  /**
   * These lines only declare types. Real fields would be set up after super() returns and would
   * wipe out anything init had stored by then.
   */
  declare _columnCount: number;
  declare _rowCount: number;
  declare _resizeListenerId: string | undefined;

  constructor(...args: Arguments<ObjectPlaceholder>) {
    super(...args);
  }

  /**
   * With no rows yet, the first rendering yields an empty column that can be measured.
   */
  override init(): void {
    this._columnCount = 1;
    this._rowCount = 0;
  }

  override exit(): void {
    this._deregisterResizeHandler();
  }

  /**
   * The listener belongs to the element of the last rendering, so it goes before a new one is
   * registered.
   */
  override onBeforeRendering(): void {
    this._deregisterResizeHandler();
  }

  override onAfterRendering(): void {
    const root = this.getDomRef();
    if (root) {
      this._resizeListenerId = ResizeHandler.register(root, () => this._handleResize());
      // Measures at once, without waiting for a first change of size.
      this._handleResize();
    }
  }

  _handleResize(): void {
    const root = this.getDomRef();
    const { width = 0, height = 0 } = root ? Geometry.boxOf(root) : {};
    // A missing element or an empty box says nothing about the space, so the former counts stay.
    if (!width && !height) {
      return;
    }
    rowHeight ??= Rem.toPx(ROW_HEIGHT_REM);
    const rows = Math.floor(height / rowHeight);
    const columns = width > ONE_COLUMN_MAX_WIDTH ? 2 : 1;

    // This check ends the cycle of rendering and measuring. A box of 420 by 170 pixels with rows
    // of 52 gives 3 rows and 2 columns, and measuring it again changes nothing.
    if (rows !== this._rowCount || columns !== this._columnCount) {
      this._rowCount = rows;
      this._columnCount = columns;
      this.invalidate();
    }
  }

  _deregisterResizeHandler(): void {
    ResizeHandler.deregister(this._resizeListenerId);
    this._resizeListenerId = undefined;
  }
}

export default ObjectPlaceholder;
