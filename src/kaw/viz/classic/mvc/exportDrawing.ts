import type { Size } from '../../../ui/dom/Geometry.ts';
import XMLHelper from '../../../ui/util/XMLHelper.ts';
import type { DrawnElement } from '../../framework/common/svg/Selection.ts';
import Selection from '../../framework/common/svg/Selection.ts';
import type { ExportOptions } from '../../framework/core/options.ts';
import copyDrawing from '../../framework/export/copyDrawing.ts';
import ExportTooltips from '../../framework/export/ExportTooltips.ts';
import SvgText from '../../framework/export/SvgText.ts';

interface Chart {
  /** The class for which the chart's styles hold. */
  scope: string;
  /** What has been set over the styles that the elements carry. */
  styles: string;
  size: Size;
  options?: ExportOptions;
}

/** A drawn chart as SVG text that stands alone, or beside others: its styles hold for it only. */
function exportDrawing(
  container: Element,
  root: Element,
  { scope, styles, size, options }: Chart,
): string {
  const svg = copyDrawing(new Selection(root as DrawnElement), size, options);
  const { node } = svg;

  // a chart of which a canvas shows a picture is hidden itself
  svg.attrs({ visibility: null, class: `${scope} ${root.getAttribute('class') ?? ''}`.trim() });
  node.removeAttribute('style');
  if (styles) {
    const sheet = Selection.create('style');
    sheet.node.textContent = scoped(styles, scope);
    node.prepend(sheet.node);
  }
  addTooltip(container, svg);

  const ids = Array.from(node.getElementsByTagName('clipPath'), ({ id }) => id);
  const text = XMLHelper.serialize(node);
  return SvgText.declareXLink(SvgText.cleanRootTag(SvgText.renewClipPathIds(text, ids)));
}

/** The scope is a class of the root, with which all selectors begin. */
function scoped(styles: string, scope: string): string {
  return styles.replace(/([^{}]+)(\{[^{}]*\})/g, (_, selectors: string, declarations: string) => {
    const all = selectors.split(',').map((selector) => `.${scope}${selector.trim()}`);
    return all.join(',') + declarations;
  });
}

function addTooltip(container: Element, svg: Selection): void {
  const { style } = container.querySelector<HTMLElement>('.v-m-tooltip') ?? {};

  if (style && style.visibility !== 'hidden' && style.display !== 'none') {
    ExportTooltips(container, svg.append('g').node);
  }
}

export default exportDrawing;
