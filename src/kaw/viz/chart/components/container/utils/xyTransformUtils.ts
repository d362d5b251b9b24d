import type Selection from '../../../../framework/common/svg/Selection.ts';
import DataGraphics from '../../../../framework/common/util/DataGraphics.ts';
import type { PropertyDefinition } from '../../../../framework/property/PropertyManager.ts';
import type { Point } from '../../contracts.ts';
import type XYContainer from '../XYContainer.ts';
import type { PageRequest } from '../XYContainer.ts';

/** A plot's zoom and scroll as statuses, and the moving of what must follow them. */

export interface Translation extends Partial<Point> {
  /** Read: the place of the pagination thumb, from 0 to 1. */
  position?: number;
  /** Written in place of an offset. */
  translateByPage?: PageRequest;
}

const xyTransformUtils = {
  /** The definitions of "scale" and "translate", which read and drive the container. */
  defstatus(container: XYContainer<unknown>) {
    const scale: PropertyDefinition<Partial<Point> | null> = {
      get: () => readPlotScale(container),
      set(ratio) {
        container.zoom(ratio ?? {});
        container.getPlot()?.update();
        return readPlotScale(container);
      },
    };
    const translate: PropertyDefinition<Translation | undefined> = {
      get() {
        const bar = container._paginationScrollbar;
        const position = (bar && bar._thumbPosition / bar._maxThumbPosition) || 0;
        return { ...container.getPlot()?.getOffset(), position };
      },
      set(value) {
        if (value && (value.x ?? value.y ?? null) !== null) {
          container.scroll(value);
        } else if (value?.translateByPage) {
          container.scrollByPage(value.translateByPage);
        }
        return value;
      },
    };
    return { scale, translate };
  },

  /** Moves a node whose data holds its unzoomed place, `initPosX` or `initPosY`. */
  adjustXYTranslate(
    node: Selection,
    scale: Point | null | undefined,
    translate?: Translation,
  ): void {
    const data = DataGraphics.getData<{ initPosX?: number; initPosY?: number }>(node.node);
    if (!data || !scale) {
      return;
    }
    const moved = { x: 0, y: 0 };

    if (typeof data.initPosX === 'number') {
      moved.x = data.initPosX * scale.x + (translate?.x ?? 0);
    } else if (typeof data.initPosY === 'number') {
      moved.y = data.initPosY * scale.y + (translate?.y ?? 0);
    }
    node.attr('transform', `translate(${moved.x},${moved.y})`);
  },
};

/** Null for a plot that has a real size but no visible one. */
function readPlotScale(container: XYContainer<unknown>): Point | null {
  const plot = container.getPlot();
  if (!plot) {
    return null;
  }
  const [size, real] = [plot.getSize(), plot.getRealSize()];
  const ratioOf = (side: 'width' | 'height') =>
    !size[side] && !real[side] ? 1 : real[side] / size[side];
  const ratio = { x: ratioOf('width'), y: ratioOf('height') };

  return Number.isFinite(ratio.x + ratio.y) ? ratio : null;
}

export default xyTransformUtils;
