import LangManager from '../../../framework/common/lang/LangManager.ts';
import Logger from '../../../framework/common/log/Logger.ts';
import type Selection from '../../../framework/common/svg/Selection.ts';
import NumberUtils from '../../../framework/common/util/NumberUtils.ts';
import type PropertyManager from '../../../framework/property/PropertyManager.ts';
import type { Layout } from '../../layout/BaseLayout.ts';
import metrics from '../../layout/metrics.ts';
import BaseComponent, { type ComponentOptions } from '../BaseComponent.ts';
import type {
  Child,
  ChildOption,
  Children,
  LayoutResult,
  Margins,
  RenderOptions,
  Size,
  SizeSetting,
} from '../contracts.ts';

/** The paddings of the settings, with shares turned into pixels. What is not set stays so. */
export interface Paddings {
  constantPaddingInPX: number;
  propertyPaddingInPX?: number | null;
  propertyPaddingTopInPX?: number | null;
  propertyPaddingRightInPX?: number | null;
  propertyPaddingBottomInPX?: number | null;
  propertyPaddingLeftInPX?: number | null;
}

type SizeSettings = Partial<
  Record<'width' | 'height' | 'maxWidth' | 'maxHeight', SizeSetting | null>
>;

/**
 * A component that holds others by name, draws each into a group of the class "v-m-<name>" and places
 * them with its layout algorithm.
 */
export class UIContainer<
  Data = unknown,
  Options extends ComponentOptions = ComponentOptions,
  Algorithm extends Layout = Layout,
> extends BaseComponent<Data, Options> {
  readonly _children = new Map<string, Child>();
  readonly _selections = new Map<string, Selection>();
  _layoutAlgorithm: Algorithm | null = null;
  _layoutResult: LayoutResult | null = null;

  /** A name that is set again keeps its place in the order, and its group. */
  setChild(name: string, module: BaseComponent, option: ChildOption = {}): this {
    if (name && module instanceof BaseComponent) {
      module.alias = name;
      this._children.set(name, { module, option });
      if (module.supportFixedLayout) {
        this.addAutoLayoutProperties(name);
      }
    }
    return this;
  }

  /** The name may be a path: "main.plot". */
  override getChild<Module extends BaseComponent = BaseComponent>(
    name: string,
  ): Child<Module> | undefined {
    const dot = name.indexOf('.');
    const child =
      dot < 0
        ? this._children.get(name)
        : this._children.get(name.slice(0, dot))?.module.getChild(name.slice(dot + 1));
    return child as Child<Module> | undefined;
  }

  /** Forgets a child and removes its group. Ending the child is the caller's. */
  removeChild(name: string): void {
    this._selections.get(name)?.remove();
    this._selections.delete(name);
    this._children.delete(name);
  }

  setLayoutAlgorithm(algorithm: Algorithm): this {
    this._layoutAlgorithm = algorithm;
    return this;
  }

  /** Publishes the size that the last layout gave a child. */
  addAutoLayoutProperties(name: string): void {
    const definitionOf = (side: keyof Size) => ({
      defaultValue: 0,
      readonly: true,
      serializable: false,
      get: () => this._layoutResult?.[name]?.[side] ?? 0,
    });
    this._properties.origin.add(`${name}.layout`, {
      autoWidth: definitionOf('width'),
      autoHeight: definitionOf('height'),
    });
  }

  override layout(options?: RenderOptions): LayoutResult {
    const children = this._configLayout(options) ?? this._children;
    const algorithm = this._layoutAlgorithm;

    options ??= {};
    options.isRTL = this._isRTL();
    if (!algorithm) {
      return {};
    }
    algorithm.config.add({ isFixedPadding: this._isFixedPadding() });
    this._layoutResult = algorithm.layout(children, options);
    this._postLayout(this._layoutResult, options);
    return this._layoutResult;
  }

  /** Clears the children's sizes, and its own unless it is to be kept. */
  override clearSize(keep = false): this {
    if (!keep) {
      super.clearSize();
    }
    for (const { module } of this._children.values()) {
      module.clearSize();
    }
    return this;
  }

  /** A value between 0 and 1 is a share of the smaller side; 1 is one pixel. */
  calculatePaddingInPX(properties: PropertyManager, width: number, height: number): Paddings {
    const inPixels = (value: number) =>
      value > 0 && value < 1 ? value * Math.min(width, height) : value;
    const setting = (name: string) => inPixels(properties.get<number>(`general.layout.${name}`));

    return {
      constantPaddingInPX: inPixels(metrics.PADDING.DEFAULT),
      propertyPaddingInPX: setting('padding'),
      propertyPaddingTopInPX: setting('paddingTop'),
      propertyPaddingRightInPX: setting('paddingRight'),
      propertyPaddingBottomInPX: setting('paddingBottom'),
      propertyPaddingLeftInPX: setting('paddingLeft'),
    };
  }

  override destroy(): void {
    super.destroy();
    for (const selection of this._selections.values()) {
      selection.remove();
    }
    for (const { module } of this._children.values()) {
      module.destroy();
    }
    this._selections.clear();
    this._children.clear();
    this._layoutAlgorithm?.destroy();
    this._layoutAlgorithm = this._layoutResult = null;
  }

  /** Prepares the algorithm's settings. Answers the children to lay out, or nothing for all. */
  _configLayout(_options?: RenderOptions): Children | undefined {
    return undefined;
  }

  _postLayout(_result: LayoutResult, _options?: RenderOptions): void {}

  /** Makes a group for each child that has none yet. */
  _initRenderBase(selection: Selection): void {
    for (const [name, { module }] of this._children) {
      if (!this._selections.has(name)) {
        this._selections.set(name, this._appendHolder(selection, name, module.renderTo()));
      }
    }
  }

  _appendHolder(parent: Selection, name: string, renderTo: string): Selection {
    const isInDiv = parent.node.localName === 'div';
    const attributes = { class: `v-m-${name}` };
    const fullSize = { width: '100%', height: '100%' };

    if (renderTo.toLowerCase() === 'div' || renderTo === 'BorderDIVFlow') {
      if (!isInDiv) {
        Logger.error(LangManager.getLogMessage('IDS_ERROR_NODE_DIV_IN_SVG'));
      }
      return parent.append('div', attributes).styles(fullSize);
    }
    const host = isInDiv
      ? parent.append('svg').styles({ position: 'absolute', ...fullSize })
      : parent;
    return host.append('g', attributes);
  }

  /** Takes a child's fixed and largest sizes from its "layout" settings into its option. */
  _readSizeSettings(name: string, option: ChildOption): void {
    const read = (key: keyof SizeSettings) =>
      this._properties.origin.get<SizeSettings[typeof key]>(`${name}.layout.${key}`);

    option.width = read('width') ?? null;
    option.height = read('height') ?? null;
    option.maxWidth = read('maxWidth') ?? undefined;
    option.maxHeight = read('maxHeight') ?? undefined;
  }

  /** The chart's paddings for the rough size, and the size inside them. */
  _roughFrame(): { paddings: Margins; rootWidth: number; rootHeight: number } {
    const { width, height } = this._roughSize;
    const given = this.calculatePaddingInPX(this._properties.origin, width, height);
    const general = NumberUtils.getPositiveInt(
      given.propertyPaddingInPX,
      given.constantPaddingInPX,
    );
    const top = NumberUtils.getPositiveInt(given.propertyPaddingTopInPX, general);
    const right = NumberUtils.getPositiveInt(given.propertyPaddingRightInPX, general);
    const bottom = NumberUtils.getPositiveInt(given.propertyPaddingBottomInPX, general);
    const left = NumberUtils.getPositiveInt(given.propertyPaddingLeftInPX, general);

    return {
      paddings: { top, right, bottom, left },
      rootWidth: width - left - right,
      rootHeight: height - top - bottom,
    };
  }

  _isFixedPadding(): boolean {
    return Boolean(this._properties.origin.get('general.layout.isFixedPadding'));
  }
}

export default UIContainer;
