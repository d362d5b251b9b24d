import Geometry, { type Box } from '../../../../ui/dom/Geometry.ts';
import type { Point } from '../../../chart/components/contracts.ts';
import ObjectUtils from '../../../framework/common/util/ObjectUtils.ts';
import type { PropertyTree } from '../../../framework/core/options.ts';
import scaleOf from '../../../framework/interaction/scaleOf.ts';
import type { ModuleContext, ResolvedModuleManifest } from '../../modules/contract.ts';
import formatRows from './tooltip/formatRows.ts';
import hasStyleRule from './tooltip/hasStyleRule.ts';
import Popup from './tooltip/Popup.ts';
import tooltipContainer from './tooltip/tooltipContainer.ts';
import type { Detail, DetailMode } from './tooltip/types.ts';

/** From each direction to the style that it changes, and to the sides that must stay within the chart. */
const DIRECTIONS = { X: ['left', 'x', 'width'], Y: ['top', 'y', 'height'] } as const;

/** Tells of data points in a box over the chart. The chart's interaction says when. */
export class Tooltip {
  private readonly _context: ModuleContext;
  private readonly _properties: PropertyTree;
  /** Those of the popup, for what it shows. */
  private _settings: PropertyTree = {};
  private readonly _popup = new Popup(() => this._settings);
  private _container: HTMLElement | null = null;
  private _mode?: DetailMode;
  private _isAnchored = false;
  /** Of the chart, when the tooltip was shown. */
  private _limit: Box = { x: 0, y: 0, width: 0, height: 0 };

  constructor(manifest: ResolvedModuleManifest, context: ModuleContext) {
    this._context = context;
    this._properties = manifest.props();
  }

  /** Without an argument it reads. */
  properties(values?: PropertyTree | null): unknown {
    if (values === undefined) {
      return this._properties;
    }
    ObjectUtils.extendByRepalceArray(true, this._properties, values);
    return this;
  }

  /** Makes the tooltip's elements in the one around the chart. */
  render(outer: HTMLElement): this {
    this._container = tooltipContainer(outer);
    this._popup.createNode(this._container);
    return this;
  }

  /** Takes the place of what is shown. The rows are changed. */
  showTooltip(detail: Detail): void {
    const { data, container: outer, mode, position, selectedNumber, isAnchored } = detail;
    if (!this._container && outer) {
      this.render(outer);
    }
    if (!this._container) {
      return;
    }

    this._mode = mode;
    this._settings = this._readSettings();
    this._isAnchored = Boolean(isAnchored);
    const around = outer ?? this._container.parentElement!;
    const scale = scaleOf(around);
    this._limit = Geometry.boxOf(around);
    this._container.setAttribute('actualWidth', String(this._limit.width / scale.x));
    this._container.setAttribute('actualHeight', String(this._limit.height / scale.y));
    if (data) {
      formatRows(data, this._properties.formatString);
    }
    this._popup.showTooltip({
      ...{ mode, position, selectedNumber, isAnchored, container: this._container },
      data: data?.map(({ type, id, name, value }) => ({
        type: type === 'measure' ? 'Measure' : 'Dimension',
        ...{ id, name, value },
      })),
    });
  }

  /** Only a tooltip that is shown in the mode. */
  hideTooltip(mode: DetailMode): void {
    if (mode === this._mode) {
      this._popup.hideTooltip();
      this._mode = undefined;
    }
  }

  /** Follows a part of the chart that moves, and is not seen while it sticks out of the chart. */
  moveTo({ direction, offset }: { direction: 'X' | 'Y'; offset: Point }): void {
    const [side, axis, length] = DIRECTIONS[direction];
    const node = this._container?.querySelector<HTMLElement>('.v-m-tooltip');
    if (!node || !this._mode || this._isAnchored) {
      return;
    }

    node.style[side] = `${(Number.parseFloat(node.style[side]) || 0) + offset[axis]}px`;
    const [box, limit] = [Geometry.boxOf(node), this._limit];
    const isWithin =
      box[axis] >= limit[axis] && box[axis] + box[length] <= limit[axis] + limit[length];
    node.style.visibility = isWithin ? 'visible' : 'hidden';
  }

  destroy(): void {
    this._popup.hideTooltip();
    this._container?.remove();
    this._container = null;
    this._context.destroy?.();
  }

  /** The colours of texts can be set for names and values as a whole. A style sheet wins over two others. */
  private _readSettings(): PropertyTree {
    const { bodyLabel, bodyValue, separationLine, footerLabel, ...others } = this._properties;
    const [label, value] = [bodyLabel, bodyValue].map((one) => (one?.color ? one : null));
    const unlessRuled = (name: string, color?: string | null) =>
      color && this._mode === 'actionMode' && !hasStyleRule(name) ? { color } : null;

    return {
      ...others,
      ...(label && { bodyDimensionLabel: label, bodyMeasureLabel: label }),
      ...(value && { bodyDimensionValue: value, bodyMeasureValue: value }),
      separationLine: unlessRuled('v-separationline', separationLine?.borderBottomColor),
      footerLabel: unlessRuled('v-footer-label', footerLabel?.color),
    };
  }
}

export default Tooltip;
