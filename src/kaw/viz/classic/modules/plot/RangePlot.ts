import type { Box } from '../../../chart/components/contracts.ts';
import LangManager from '../../../framework/common/lang/LangManager.ts';
import DataGraphics from '../../../framework/common/util/DataGraphics.ts';
import type { PropertyTree } from '../../../framework/core/options.ts';
import type MultiAxesDataAdapter from '../../data/MultiAxesDataAdapter.ts';
import type { MeasureColumn } from '../../data/types.ts';
import type NodeSelection from '../../svg/NodeSelection.ts';
import type { RangeLegendInfo } from '../legend/common.ts';
import type { LegendLabel } from '../legend/types.ts';
import BasePlot, { type RenderOptions } from './BasePlot.ts';
import hoverFrame from './hoverFrame.ts';
import type { MarkLook } from './markStates.ts';
import RangeColors from './RangeColors.ts';

/** What a rectangle is bound to, as far as all these plots have it. */
export interface RangeMark {
  /** In the plot. */
  box: Box;
  /** By which it has its colour. */
  colorValue: number | null;
}

const STATE_BORDERS = { hover: '#999999', selected: '#000000' };

/** The base of plots of rectangles that are coloured by the range in which a value lies. */
export abstract class RangePlot extends BasePlot {
  private _colors: RangeColors | null = null;

  /** The one that colours the marks, if there is any. */
  abstract colorMeasure(): MeasureColumn | undefined;

  /** They have been worked out for the present data and properties. */
  get rangeColors(): RangeColors | null {
    if (!this._colors) {
      const cells = this.colorMeasure()?.rows.flat();
      this._colors = cells ? new RangeColors(cells, this._props) : null;
    }
    return this._colors;
  }

  /** Between the edge of a rectangle and what is drawn of it, in pixels. */
  get gap(): number {
    return this._props.border?.visible ? 1 : 0;
  }

  override data(adapter?: MultiAxesDataAdapter | null): unknown {
    this._colors = adapter === undefined ? this._colors : null;
    return super.data(adapter);
  }

  override properties(values?: PropertyTree | null): unknown {
    this._colors = values === undefined ? this._colors : null;
    return super.properties(values);
  }

  /** For the legend. */
  mbcLegendInfo(): RangeLegendInfo {
    const title = this.colorMeasure()?.col ?? LangManager.get('IDS_ISNOVALUE');
    return { colorScale: this.rangeColors?.scale ?? null, title };
  }

  /** The marks for which an item of the legend stands. */
  getDatapointsByRange(item: LegendLabel): Element[] {
    return this.marks().filter((node) =>
      RangeColors.covers(item, DataGraphics.getContext<RangeMark>(node)!.colorValue),
    );
  }

  override render(selection: NodeSelection, options?: RenderOptions): this {
    hoverFrame.hide(selection);
    return super.render(selection, options);
  }

  fillOf(fillColor: string): string {
    return this._effectManager.register({ drawingEffect: 'normal', fillColor });
  }

  override get markLook(): MarkLook {
    return { ...super.markLook, stateBorders: STATE_BORDERS };
  }

  override highlight(nodes: Element | readonly Element[], isHover = false): void {
    const [mark] = [nodes].flat().map((node) => DataGraphics.getContext<RangeMark>(node)!);

    super.highlight(nodes, isHover);
    if (isHover && mark.colorValue !== null) {
      hoverFrame.show(this._rootSelection!, mark.box);
    }
  }

  override unhighlight(...given: Parameters<BasePlot['unhighlight']>): void {
    super.unhighlight(...given);
    hoverFrame.hide(this._rootSelection);
  }
}

export default RangePlot;
