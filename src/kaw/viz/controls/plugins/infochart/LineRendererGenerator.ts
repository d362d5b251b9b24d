import type { ParameterEntry } from '../../chart/adapters/renderer/RendererInfoBase.ts';
import getPropertiesByCtx, { type Item } from './getPropertiesByCtx.ts';

interface LineItem extends Item {
  graphic: { color?: string; width?: number; dash?: string };
}

/** Gives the lines of series colours, widths and dashes of their own. The engine still draws them. */
const LineRendererGenerator = {
  name: 'lineRenderer',

  fn:
    (entries: readonly ParameterEntry[]) =>
    (item: LineItem): void => {
      const { graphic } = item;
      const { color, width, dash } = getPropertiesByCtx(item, entries) ?? {};
      graphic.color = color ?? graphic.color;
      graphic.width = width ?? graphic.width;
      graphic.dash = dash ?? graphic.dash;
    },
};

export default LineRendererGenerator;
