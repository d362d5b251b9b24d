/*
 * Shares out the length of a legend area among the children in their map order. Each legend's size
 * limits are looked up by name, and their greatest lengths are summed to see whether all can be
 * had at once. A single pass then sizes the boxes, carrying the running offset and the length
 * still available from one legend to the next.
 */
import PositionUtil from '../../framework/common/util/PositionUtil.ts';
import type { Children, Edge, LayoutResult, SizeLimits } from '../components/contracts.ts';
import BaseLayout, { type BaseLayoutKeys } from './BaseLayout.ts';
import Edges from './Edges.ts';
import metrics from './metrics.ts';

export interface LegendLayoutKeys extends BaseLayoutKeys {
  position: Edge | '';
  spacing: number;
  /** By the legends' names. */
  legendPreferSizes: ReadonlyMap<string, SizeLimits> | null;
}

const NO_SIZE: SizeLimits = { minWidth: 0, maxWidth: 0, minHeight: 0, maxHeight: 0 };

/** Places legends one after another along their edge. One that does not fit gets a size of 0. */
export class LegendLayout extends BaseLayout<LegendLayoutKeys> {
  constructor() {
    super();
    this.config.add({ position: '', spacing: metrics.LEGEND.SPACING, legendPreferSizes: null });
  }

  override layout(children: Children): LayoutResult {
    const edge = PositionUtil.isHorizontal(this.config.get('position')) ? 'top' : 'left';
    const { along, length, minLength, maxLength, thickness, minThickness } =
      Edges.orientation(edge);
    const total = { width: this.config.get('totalWidth'), height: this.config.get('totalHeight') };
    const spacing = this.config.get('spacing');
    const names = [...children.keys()];
    const limits = names.map((name) => this.getLegendSizeLimits(name));
    const doAllFit = limits.reduce((sum, own) => sum + own[maxLength], 0) <= total[length];

    const result: LayoutResult = {};
    let available = total[length];
    let offset = 0;

    limits.forEach((own, index) => {
      // Stored before it is sized, so a legend that is passed over still has an entry in the
      // result.
      const box = (result[names[index]] = { x: 0, y: 0, width: 0, height: 0, [along]: offset });

      if (doAllFit && own[minThickness] < total[thickness]) {
        box[length] = own[maxLength];
      } else if (available < own[minLength] || own[minThickness] > total[thickness]) {
        // This ends only the callback: offset and available stay unchanged, so a later legend with
        // a smaller minimum can still take the place.
        return;
      } else {
        box[length] = Math.min(own[maxLength], available);
        // With a length of 100, spacing 12 and two legends of 20 to 60, the first takes 60 and
        // leaves 28, which the second gets at offset 72.
        available = available > own[maxLength] ? available - own[maxLength] - spacing : 0;
      }
      box[thickness] = total[thickness];
      offset += box[length] + spacing;
    });
    return result;
  }

  getLegendSizeLimits(name: string): SizeLimits {
    return this.config.get('legendPreferSizes')?.get(name) ?? NO_SIZE;
  }
}

export default LegendLayout;
