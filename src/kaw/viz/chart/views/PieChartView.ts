import type { DataContext } from '../../framework/chartmodel/types.ts';
import type Selection from '../../framework/common/svg/Selection.ts';
import type { RenderOptions } from '../components/contracts.ts';
import createPlot from '../components/plotareas/createPlot.ts';
import XYPlotFactory from '../components/plots/XYPlotFactory.ts';
import ContextUtil from '../components/util/ContextUtil.ts';
import ChartView from './ChartView.ts';

interface Highlight {
  /** Slices with a colour of their own. */
  contextInfos?: { ctx?: DataContext; paras?: { color?: string } }[] | null;
  /** Of a donut: the first is the slice that stands out. */
  highlightContext?: DataContext[] | null;
  unhighlightSliceColor?: string;
}

const DATA_ITEMS = [
  'size',
  'categoryAxis',
  'color',
  'dataFrame',
  'series',
  'trellisRow',
  'trellisColumn',
];

/** The view of pies and donuts, whose plot stands alone. */
export class PieChartView extends ChartView {
  override _supportLazyRender = true;

  override render(root: Selection, reasons?: RenderOptions): void {
    this._overrideColors();
    super.render(root, reasons);
  }

  _getDataItems(): readonly string[] {
    return DATA_ITEMS;
  }

  _createPlotContainer() {
    const type = this._renderType;
    return {
      key: 'plot',
      module: createPlot(type, XYPlotFactory.getPlotClazz(type), this._runtime),
    } as const;
  }

  /** The colours go into the scale, so that the legend shows them too; they stay until it is rebuilt. */
  private _overrideColors(): void {
    const color = this._data?.color;
    const highlight = this._properties.get<Highlight | undefined>('plotArea.highlight');
    const infos = Array.isArray(highlight?.contextInfos) ? highlight.contextInfos : [];
    const highlighted = this._chartType.includes('donut')
      ? highlight?.highlightContext?.[0]
      : undefined;

    if (!color?.scale || (infos.length === 0 && !highlighted)) {
      return;
    }
    const colors = color.scale.getRange();

    color.scale.getDomain().forEach((member, index) => {
      const names = (context?: DataContext) =>
        context && ContextUtil.equalCtxExtend(context, member, color.metaData);
      const own =
        highlighted && !names(highlighted)
          ? highlight?.unhighlightSliceColor
          : infos.findLast(({ ctx }) => names(ctx))?.paras?.color;
      colors[index] = own ?? colors[index];
    });
  }
}

export default PieChartView;
