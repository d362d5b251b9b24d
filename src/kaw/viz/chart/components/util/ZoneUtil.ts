import Geometry from '../../../../ui/dom/Geometry.ts';
import type Selection from '../../../framework/common/svg/Selection.ts';
import type Runtime from '../../../framework/core/Runtime.ts';

/** The outline of a part of the chart, for editors that let their user pick parts. */
export interface Zone {
  name: string;
  /** Polygons in the chart's coordinates; a rectangle runs clockwise from its upper left corner. */
  bound: [x: number, y: number][][];
}

const ZoneUtil = {
  /** Publishes the outline of what `find` answers. It is measured when it is read. */
  register(runtime: Runtime, name: string, find: () => Selection | null | undefined): void {
    runtime.zoneManager().add(`tempPropertyZone.${name}`, {
      defaultValue: [],
      readonly: true,
      serializable: false,
      get: (): Zone[] => {
        const element = find()?.node;
        return element ? [{ name, bound: [cornersOf(element)] }] : [];
      },
    });
  },
};

function cornersOf(element: Element): Zone['bound'][0] {
  const { x, y, width, height } = Geometry.boxOf(element);
  const origin = Geometry.boxOf(element.closest('svg') ?? element);
  const [left, top] = [x - origin.x, y - origin.y];

  return [
    [left, top],
    [left + width, top],
    [left + width, top + height],
    [left, top + height],
  ];
}

export default ZoneUtil;
