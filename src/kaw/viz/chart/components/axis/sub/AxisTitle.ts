import type Selection from '../../../../framework/common/svg/Selection.ts';
import Constants from '../../../../framework/common/util/Constants.ts';
import NumberUtils from '../../../../framework/common/util/NumberUtils.ts';
import PropertyUtils from '../../../util/PropertyUtils.ts';
import Scaling from '../../util/Scaling.ts';
import StyleUtils, { type TextStyle } from '../../util/StyleUtils.ts';
import TextUtils from '../../util/TextUtils.ts';
import AxisText from '../renderer/AxisText.ts';
import AxisComponent, { type AxisPreferredSize } from './AxisComponent.ts';

/** The name of one field in a title; from the second on it begins with the separator. */
export interface TitleItem {
  text: string;
  isHidden: boolean;
}

export interface AxisTitleData {
  text?: string;
  /** The text was given, not built from the fields. */
  isCustomized: boolean;
  items: TitleItem[];
  /** A given text keeps its colour although the axis shows no labels. */
  isCustomizedColor?: boolean;
  noNeedApplyHiddenTitleColor?: boolean;
}

const HIDDEN_COLOR = Constants.AXIS.HIDDEN_TITLE.COLOR;

/** The name of an axis, which runs along it. The fields whose labels have found no room are greyed. */
export class AxisTitle extends AxisComponent<AxisTitleData> {
  private _visibleItemsNumber: number | undefined = -1;

  /** How many fields the body shows; without a count, all. */
  setTitleHiddenItems(count?: number): void {
    this._visibleItemsNumber = count;
  }

  /** Any length from the first character with dots up to the whole text will do. */
  override getPreferredSize(): AxisPreferredSize {
    if (!this._isShown()) {
      return this._preferredSize();
    }
    const style = this._style();
    const text = this._data!.text + this._getPostFix();
    const { width, height } = this._properties.origin.get('general.layout.isFixedPadding')
      ? this._measureTextSizeForFixPadding(text, style)
      : this._measureTextSize(text, style);

    return this._preferredSize(
      [this._getMinTextWidth(text, style), width],
      [height, height],
      [{ interval: height, type: 'step' }],
    );
  }

  override render(selection: Selection): void {
    super.render(selection);
    selection.empty();
    if (!this._isShown() || !this._size.width || !this._size.height) {
      return;
    }
    const { items, text: title = '' } = this._data!;
    this._adjustTitleItems(items, this._visibleItemsNumber);

    const canvas = this._canvas({});
    const style = this._style();
    const postfix = this._getPostFix();
    const centre = canvas.point(canvas.length / 2, canvas.thickness / 2);
    const text = selection.append('text', {
      class: Constants.CSS.CLASS.AXIS.TITLE,
      ...AxisText.attributes(style, canvas.paint(this._convertStyleColor(style.color))),
      'text-anchor': 'middle',
      x: centre.x,
      y: NumberUtils.round(AxisText.baseline(centre.y, style)),
      transform: canvas.isVertical ? `rotate(-90 ${centre.x} ${centre.y})` : null,
    });

    if (this._measureTextSize(title + postfix, style).width > canvas.length) {
      const css = StyleUtils.convertToCss(style);
      const options = { reverseDots: canvas.reverseDots };
      TextUtils.ellipsis(title, text.node, canvas.length, css, options, postfix);
    } else if (items.some(({ isHidden }) => isHidden) && this._greysSingleItems()) {
      for (const item of items) {
        text
          .append('tspan', { fill: item.isHidden ? canvas.paint(HIDDEN_COLOR) : null })
          .text(item.text);
      }
    } else {
      text.text(title + postfix);
    }
  }

  _adjustTitleItems(items: TitleItem[], count: number | undefined): void {
    items.forEach((item, index) => {
      item.isHidden = count !== undefined && index >= count;
    });
  }

  _convertStyleColor(color: TextStyle['color']): TextStyle['color'] {
    if (this._isAllHidden()) {
      return HIDDEN_COLOR;
    }
    return this._isApplyAxisLineColor() ? this._forValueAxes<string>('color') : color;
  }

  _isApplyAxisLineColor(): boolean {
    return !this._hasOwnColor() && this._forValueAxes('title.applyAxislineColor') === true;
  }

  _isAllHidden(): boolean {
    const data = this._data;

    if (!data || this._hasOwnColor() || data.noNeedApplyHiddenTitleColor) {
      return false;
    }
    return data.isCustomized
      ? !data.isCustomizedColor && this._visibleItemsNumber === 0
      : !this._isApplyAxisLineColor() && data.items.every(({ isHidden }) => isHidden);
  }

  /** The unit by which the values of a value axis are scaled, unless the chart's title names it. */
  _getPostFix(): string {
    const scaling = Scaling.of(this._runtime);
    return scaling?.onlyChartTitle
      ? ''
      : Scaling.ofAxis(this._runtime, this.getName())?.postfix || '';
  }

  _getMinTextWidth(text: string, style: TextStyle): number {
    const { width } = this._measureTextSize(text, style);
    return width > 0
      ? Math.min(width, this._measureTextSize(AxisText.shortest(text), style).width)
      : 0;
  }

  private _isShown(): boolean {
    return (
      typeof this._data?.text === 'string' &&
      this._properties.get('visible') === true &&
      this._properties.get('title.visible') === true
    );
  }

  private _style(): TextStyle {
    const style = this._properties.get<TextStyle | undefined>('title.style');
    const spacing = String(style?.letterSpacing ?? 0);
    return { ...style, letterSpacing: spacing.includes('px') ? spacing : `${spacing}px` };
  }

  private _greysSingleItems(): boolean {
    return (
      !this._isAllHidden() &&
      !this._hasOwnColor() &&
      !this._isApplyAxisLineColor() &&
      !this._data?.noNeedApplyHiddenTitleColor
    );
  }

  private _hasOwnColor(): boolean {
    return this._properties.has('title.style.color', 'value');
  }

  /** A setting that may be a list: for charts with one value axis, and for those with more. */
  private _forValueAxes<T>(path: string): T {
    const index = (this._options.valueAxes?.length ?? 0) > 1 ? 1 : 0;
    return PropertyUtils.getComplexProperty(this._properties.get<T | T[]>(path), index);
  }
}

export default AxisTitle;
