/*
 * Holds the texts, style classes and flags of one filter as the bar displays it. The constructor
 * fills underscored fields, and accessors generated on the prototype read and write them under the
 * names in the merged interface. Writing to an item does not redraw it, because its renderer reads
 * the values only while it is built.
 */
import className from '../common/utils/className.ts';
import Utils from '../common/utils/Utils.ts';

export interface FilterItem {
  id(): string;
  id(id: string): this;
  displayName(): string;
  displayName(text: string): this;
  displayValue(): string;
  displayValue(text: string): this;
  customData(): unknown;
  customData(data: unknown): this;
  cssClass(): string;
  cssClass(name: string): this;
  valueCssClass(): string;
  valueCssClass(name: string): this;
  disableRemoval(): boolean;
  disableRemoval(isDisabled: boolean): this;
  valueCount(): number;
  valueCount(count: number): this;
}

/** What the filter bar shows of a filter. */
// biome-ignore lint/suspicious/noUnsafeDeclarationMerging: the static block adds the accessors
export class FilterItem {
  static {
    className(this, 'kaw.viz.controls.filterbar.FilterItem');
    // Each entry matches a field below and an accessor in the interface. A new property needs all
    // three, as the compiler does not compare this list with them.
    Utils.genGetterSetters(FilterItem.prototype, [
      '_id',
      '_displayName',
      '_displayValue',
      '_customData',
      '_cssClass',
      '_valueCssClass',
      '_disableRemoval',
      '_valueCount',
    ]);
  }

  readonly _id: string;
  readonly _displayName: string;
  readonly _displayValue: string;
  readonly _customData: unknown;
  /**
   * May be undefined although the accessor is typed as a string, so readers fall back to an empty
   * class.
   */
  readonly _cssClass: string | undefined;
  readonly _valueCssClass: string | undefined;
  readonly _disableRemoval: boolean;
  readonly _valueCount: number;

  constructor(
    id: string,
    displayName: string,
    displayValue: string,
    customData?: unknown,
    cssClass?: string,
    valueCssClass?: string,
    disableRemoval?: boolean,
    valueCount?: number,
  ) {
    this._id = id;
    this._displayName = displayName;
    this._displayValue = displayValue;
    this._customData = customData;
    this._cssClass = cssClass;
    this._valueCssClass = valueCssClass;
    this._disableRemoval = disableRemoval === true;
    // A missing count becomes 0, which is displayed as no count at all.
    this._valueCount = typeof valueCount === 'number' ? valueCount : 0;
  }
}
export default FilterItem;
