import Geometry from '../../../../../ui/dom/Geometry.ts';
import Selection from '../../../../framework/common/svg/Selection.ts';
import DataGraphics from '../../../../framework/common/util/DataGraphics.ts';
import NumberUtils from '../../../../framework/common/util/NumberUtils.ts';
import type InteractionService from '../../../../framework/interaction/InteractionService.ts';
import type { Box } from '../../../components/contracts.ts';
import measureValueOf from '../../../components/plots/measureValueOf.ts';

type Corner = [x: number, y: number];

interface Slice {
  shape: 'sector';
  startAngle: number;
  endAngle: number;
  innerRadius: number;
  r: number;
}

const MARK = 'v-m-highlight';
/** So that the mark shows around a small marker, and beside the axis line for a zero. */
const LEAST_THICKNESS = 12;
/** Of the pieces in which an arc is drawn, in radians. */
const ARC_STEP = 0.05;

/**
 * The dotted outline that shows the keyboard's focus. It lies in the element, and so turns and scrolls
 * with it. It is a polygon, since the behaviours paint every rectangle and path that they find there.
 */
const FocusMark = {
  draw(service: InteractionService, element: Element): void {
    if (!(element instanceof SVGElement)) {
      return;
    }
    const look = service
      .getProperties()
      .get<{ color: string; width: number }>('interaction.keyboard');
    const data = DataGraphics.getData<Partial<Slice>>(element);
    const box = Geometry.svgBoxOf(element as SVGGraphicsElement);
    const corners = data?.shape === 'sector' ? outlineOf(data as Slice) : cornersOf(box);
    const mark = Selection.create('polygon', {
      class: MARK,
      points: corners.map((corner) => corner.map((value) => NumberUtils.round(value))).join(' '),
      fill: 'none',
      stroke: service.getEffectManager().register({ fillColor: look.color }),
      'stroke-width': look.width,
      'stroke-opacity': 1,
      'stroke-dasharray': '2,2',
      'pointer-events': 'none',
      visibility: 'visible',
    });
    const isZeroValue = measureValueOf(DataGraphics.getContext(element) ?? {}) === 0;

    DataGraphics.setData(mark.node, { isZeroValue });
    (element.localName === 'g' ? element : element.parentNode)?.appendChild(mark.node);
    service.setStatus('focusMarks', [...(service.getStatus('focusMarks') ?? []), mark.node]);
  },

  /** Without force, a zero keeps its mark: a bar without extent has nothing else to show. */
  remove(service: InteractionService, force: boolean): void {
    const marks = service.getStatus('focusMarks') ?? [];
    const kept = force ? [] : marks.filter(FocusMark.isOfZero);

    for (const mark of marks) {
      if (!kept.includes(mark)) {
        mark.remove();
      }
    }
    service.setStatus('focusMarks', kept);
  },

  isOfZero(mark: Element): boolean {
    return Boolean(DataGraphics.getData(mark)?.isZeroValue);
  },
};

function cornersOf({ x, y, width, height }: Box): Corner[] {
  const [left, right] = widened(x, width);
  const [top, bottom] = widened(y, height);

  return [
    [left, top],
    [right, top],
    [right, bottom],
    [left, bottom],
  ];
}

function widened(start: number, extent: number): [number, number] {
  const more = Math.max(LEAST_THICKNESS - extent, 0) / 2;
  return [start - more, start + extent + more];
}

function outlineOf({ startAngle, endAngle, innerRadius, r }: Slice): Corner[] {
  const count = Math.ceil((endAngle - startAngle) / ARC_STEP) || 1;
  const arc = (radius: number) =>
    Array.from({ length: count + 1 }, (_, index): Corner => {
      const angle = startAngle + ((endAngle - startAngle) * index) / count;
      return [radius * Math.sin(angle), -radius * Math.cos(angle)];
    });

  return [...arc(r), ...(innerRadius > 0 ? arc(innerRadius).reverse() : [[0, 0] as Corner])];
}

export default FocusMark;
