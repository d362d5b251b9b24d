import Constants from '../../../framework/common/util/Constants.ts';
import type Runtime from '../../../framework/core/Runtime.ts';
import Edges from '../../layout/Edges.ts';

import type CategoryScale from '../../scales/CategoryScale.ts';
import type { Size } from '../contracts.ts';
import type { LabelCell, OtherSizes } from '../util/labelLayers/types.ts';
import type { TextStyle } from '../util/StyleUtils.ts';
import TextUtils from '../util/TextUtils.ts';
import AxisContainer, { type AxisData } from './AxisContainer.ts';
import AxisText from './renderer/AxisText.ts';
import type { AxisOptions } from './sub/AxisComponent.ts';
import CategoryAxisBody from './sub/CategoryAxisBody.ts';

export interface CategoryAxisData extends AxisData {
  scale?: CategoryScale;
}

/** The axis of a chart's categories, with one layer of labels for each of their fields. */
export class CategoryAxis extends AxisContainer<CategoryAxisData, CategoryAxisBody> {
  private _hasNegativeValue = false;
  private _isAxisBodyOptional = false;

  constructor(
    runtime: Runtime,
    options: AxisOptions,
    body = new CategoryAxisBody(runtime, options),
  ) {
    super(runtime, options, body);
  }

  override setData(data: CategoryAxisData, hasNegativeValue = false): this {
    this._hasNegativeValue = hasNegativeValue;
    return super.setData(data);
  }

  /** An optional body is fed by the axis' owner. */
  isAxisBodyOptional(isOptional: boolean): this {
    this._isAxisBodyOptional = isOptional;
    return this;
  }

  setOtherSize(sizes: OtherSizes): void {
    this._body._setOtherSize(sizes);
  }

  getOverhang(): { start: number; end: number } {
    return this._body.getOverhang();
  }

  /** Until one category fills the plot. */
  getMaxZoomRatio(): number {
    return this._data?.scale?.getDomain().length ?? 1;
  }

  /** The innermost names that are shown. Where the categories are crowded, some have none. */
  getShownCells(): LabelCell[] {
    const cells = this._body._getAvailableLayers().at(-1)?.cells ?? [];
    return cells.filter(({ isVisible }) => isVisible);
  }

  /** The base line of the first label that the innermost layer shows; 0 without one. */
  getLabelOffset(): number {
    const [first] = this.getShownCells();
    const style = this._properties.get<TextStyle>('label.style');

    return first
      ? first.middle -
          AxisText.measure('', style).height / 2 +
          TextUtils.getAbsoluteTextBaselineOffset(style)
      : 0;
  }

  override _updateData(size: Size): void {
    const scale = this._data?.scale;
    const { length } = Edges.orientation(this._position);

    super._updateData(size);
    if (scale && !this._isAxisBodyOptional) {
      this._body
        .setSize({ [length]: this._size[length] })
        .setRealSize({ [length]: size[length] })
        .setData(scale)
        .setBindingFields(this._bindingFields)
        .setHasNegativeValue(this._hasNegativeValue);
    }
  }

  override _renderSub(): void {
    const delta = this._body._deltaBound;

    super._renderSub();
    if (delta && this._body._needExtened()) {
      this._parent?.child('v-bound')?.attrs({ x: delta.x, width: this._size.width + delta.width });
    }
  }

  /** While data is paged, the view draws a scroll bar of its own in the place of this one. */
  override _isRendered(childName: string): boolean {
    return childName !== Constants.AXIS.SCROLLBAR_NAME || !this.paginationOptions();
  }
}

export default CategoryAxis;
