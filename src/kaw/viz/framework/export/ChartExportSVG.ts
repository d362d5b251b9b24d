/*
 * Exports by one of two ways: a view that can write SVG itself is asked for its text, and any
 * other chart has its drawing copied from the DOM, given its visible tooltip, serialized and
 * cleaned as text. The output of the customization is spliced in only on the second way. The
 * chart's root is changed for the time of the export and restored afterwards, and failures to
 * serialize end in an empty picture.
 */
import XMLHelper from '../../../ui/util/XMLHelper.ts';
import Logger from '../common/log/Logger.ts';
import type Selection from '../common/svg/Selection.ts';
import guid from '../common/util/guid.ts';
import ObjectUtils from '../common/util/ObjectUtils.ts';
import type ChartApp from '../core/ChartApp.ts';
import ChartViewRegistry from '../core/ChartViewRegistry.ts';
import type { ExportOptions } from '../core/options.ts';
import type { View } from '../core/seams.ts';
import copyDrawing from './copyDrawing.ts';
import ExportTooltips from './ExportTooltips.ts';
import SvgText from './SvgText.ts';

/** Turns a drawn chart into one SVG text that stands alone, with its tooltip and its customization. */
const ChartExportSVG = {
  exportToSVGString(app: ChartApp, options?: ExportOptions): string {
    const { _chartView: view, _nodes: nodes } = app;
    if (!view?._initialized || !nodes) {
      Logger.warn('cannot export to svg, the viz has not been initialized.');
      return SvgText.EMPTY;
    }

    try {
      // The root carries its size as attributes only while the export runs. The finally block
      // restores the layout even if a step throws, so keep this call inside the try.
      sizeByAttributes(nodes.rootElement);
      return ChartExportSVG._supportCustomSVG(view)
        ? ChartExportSVG._getCustomSvg(options, view)
        : exportDrawing(app, options);
    } finally {
      nodes.fillContainer();
    }
  },

  supportExportToSVG({ _type: type, _chartView: view, _nodes: nodes }: ChartApp): boolean {
    return (
      !!view &&
      (ChartExportSVG._supportCustomSVG(view) ||
        ChartViewRegistry.getBindingDefinition(type)?.vender === 'kaw.viz' ||
        nodes?.rootElement.node.localName === 'svg')
    );
  },

  _supportCustomSVG(view: View): boolean {
    return view.supportExportToContentType?.('svg') === true;
  },

  _getCustomSvg(options: ExportOptions | undefined, view: View): string {
    return (
      view.exportContent?.(ObjectUtils.extend(true, { type: 'svg' }, options)) || SvgText.EMPTY
    );
  },

  /** A copy of the drawing, scaled to the size that the options ask for. */
  _getSvgFromDom(app: ChartApp, options?: ExportOptions): Selection {
    const { rootElement, rootContainer } = app._nodes!;
    // The copy leaves the container from which the drawing inherits its font size, so the size is
    // written on the copy itself.
    return copyDrawing(rootElement, app.size(), options).attr(
      'font-size',
      rootContainer.style('font-size'),
    );
  },

  _postProcessSvgStr(text: string): string {
    return SvgText.declareXLink(SvgText.removeFilterEffects(SvgText.cleanRootTag(text)));
  },
};

function sizeByAttributes(root: Selection): void {
  for (const side of ['width', 'height']) {
    // The style is read before it is cleared: "300px" becomes the attribute 300, while "auto" or a
    // zero gives null instead of a number.
    root.attr(side, Number.parseFloat(root.style(side)) || null).style(side, null);
  }
}

function exportDrawing(app: ChartApp, options?: ExportOptions): string {
  const svg = ChartExportSVG._getSvgFromDom(app, options);
  addVisibleTooltip(app, svg);

  // The ids come from the finished copy, before it is turned into text. Renewing them keeps two
  // exported charts on one page from referring to each other's clip paths.
  const ids = Array.from(svg.node.getElementsByTagName('clipPath'), ({ id }) => id);
  const text = ChartExportSVG._postProcessSvgStr(SvgText.renewClipPathIds(serialize(svg), ids));
  const custom = app._customization.module?._exportToSVGString(options);
  const end = text.lastIndexOf('</svg>');

  // Inserted before the last closing tag, the custom part is painted over the chart. The empty
  // picture closes itself and has no such tag, so there the custom part is left out.
  return custom && end >= 0 ? text.slice(0, end) + custom + text.slice(end) : text;
}

function addVisibleTooltip(app: ChartApp, svg: Selection): void {
  const container = app._nodes!.tooltipContainer;

  if (container.select('.v-m-tooltip')?.style('visibility') === 'visible') {
    const group = svg.append('g', {
      class: `v-m-tooltip-container-${guid()}`,
      direction: app._setupRTL() ? 'rtl' : null,
    });
    ExportTooltips(container.node, group.node, app._runtime.envManager());
  }
}

function serialize(svg: Selection): string {
  try {
    return XMLHelper.serialize(svg.node);
  } catch (error) {
    Logger.error(`error on exporting the svg document : ${(error as Error).message}`);
    return SvgText.EMPTY;
  }
}

export default ChartExportSVG;
