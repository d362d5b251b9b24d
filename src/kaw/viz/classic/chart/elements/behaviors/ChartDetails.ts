import type { Point } from '../../../../chart/components/contracts.ts';
import DataGraphics from '../../../../framework/common/util/DataGraphics.ts';
import type { Module } from '../../../modules/contract.ts';
import type { Detail, DetailMode, DetailRows } from '../tooltip/types.ts';
import eventPayloads from './eventPayloads.ts';
import type Interaction from './Interaction.ts';
import InteractionHelper from './InteractionHelper.ts';
import keptPoints, { type KeptDetail } from './keptPoints.ts';
import memberPoints from './memberPoints.ts';
import readDetailRows, { type PointRecord } from './readDetailRows.ts';

/** Puts together what is told of a data point or of the selection. The chart's tooltip shows it. */
export class ChartDetails {
  private readonly _interaction: Interaction;
  private _shown: { node: Element | null; mode: DetailMode; position: Point } | null = null;

  constructor(interaction: Interaction) {
    this._interaction = interaction;
  }

  /** Without a node it tells how many data points are selected. */
  show(node: Element | null, mode: DetailMode, position: Point): void {
    const interaction = this._interaction;
    const plot = node
      ? InteractionHelper.findPlotModuleByNode(interaction._selb_plots, node)
      : undefined;
    const { enabled, visible } = plot?.properties?.()?.tooltip ?? {};
    if (enabled === false || visible === false) {
      return;
    }
    const record = node && this._recordOf(node, plot);
    const { timeMeasure } = DataGraphics.getContext<PointRecord>(node) ?? {};
    const shareMeasure = plot?.isPercentage?.() ? 0 : undefined;
    const data = record ? readDetailRows({ timeMeasure, shareMeasure, ...record }) : undefined;
    const detail: Detail = {
      ...{ data, mode, position },
      selectedNumber: this._countSelected(),
      container: interaction._rootNode?.node()?.closest('.v-viz') ?? null,
    };

    this._shown = { node, mode, position };
    interaction.runDecoration('showDetail', { ...detail, data: data && copyOf(data) });
    interaction.tellLater('showTooltip', {
      name: 'showTooltip',
      data: eventPayloads.ofDetail(detail, plot?.parent?.()?.node()),
    });
  }

  /** The detail is not seen any more, whoever has hidden it. */
  noteHidden(mode: DetailMode): void {
    if (mode === this._shown?.mode) {
      this._shown = null;
      this._interaction.tellLater('hideTooltip', { name: 'hideTooltip' });
    }
  }

  /** What is told of a data point now. To be asked for while the chart has the data that it shows. */
  keep(): KeptDetail | undefined {
    if (!this._shown?.node) {
      return undefined;
    }
    const { node, mode, position } = this._shown;
    const [point] = keptPoints.of(this._interaction.data(), [node]);
    return point && { point, mode, position };
  }

  private _recordOf(node: Element, plot: Module | undefined): PointRecord | null {
    const interaction = this._interaction;
    const datum = DataGraphics.getContext<{ ctx?: unknown }>(node);
    const [member] = Object.entries(memberPoints.read(interaction.data(), node) ?? {});

    return (
      interaction.extensionPoint('convertData')?.call(interaction, plot, node) ??
      (member && { dimension: Object.fromEntries([member]) }) ??
      plot?.getDataOfDataPoint?.(node) ??
      interaction.rawData()?.ctx2ArrayData?.(datum?.ctx) ??
      null
    );
  }

  /** Several nodes can stand for the same data. */
  private _countSelected(): number {
    const interaction = this._interaction;
    const nodes = interaction._lastSelected;
    const isEqual = interaction.extensionPoint('isEqual');
    const isKnown = (node: Element, index: number) =>
      nodes.slice(0, index).some((other) => isEqual?.call(interaction, node, other));

    return isEqual ? nodes.filter((node, index) => !isKnown(node, index)).length : nodes.length;
  }
}

/** Who shows the rows formats them in place. */
function copyOf(rows: DetailRows): DetailRows {
  const { _context, timeMeasure, shareMeasure } = rows;
  return Object.assign(
    rows.map((row) => ({ ...row })),
    { _context, timeMeasure, shareMeasure },
  );
}

export default ChartDetails;
