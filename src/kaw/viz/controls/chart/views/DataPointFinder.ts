import type { CrosstablePath } from '../../../framework/chartmodel/datasetTypes.ts';
import DataGraphics from '../../../framework/common/util/DataGraphics.ts';
import type { DataPoint, PointContext } from '../../common/chartContents.ts';

type Path = Partial<CrosstablePath>;

const PATH = ['mg', 'mi', 'dii_a1', 'dii_a2'] as const;

/** Finds where data points are drawn. */
const DataPointFinder = {
  /** Their boxes in the window. A point that is not drawn leaves a hole. */
  findDataPointsPosition(
    points: readonly DataPoint[] | null | undefined,
    chart: ParentNode = document,
  ): DOMRect[] {
    const boxes: DOMRect[] = [];
    for (const [index, point] of (points ?? []).entries()) {
      const element = DataPointFinder._findDataPointUI(point, chart);
      if (element) {
        boxes[index] = element.getBoundingClientRect();
      }
    }
    return boxes;
  },

  /** The colour that the chart shows for the first data point with these members. */
  findShownColor(
    members: Readonly<Record<string, unknown>>,
    chart: ParentNode = document,
  ): string | undefined {
    const element = [...chart.querySelectorAll('.v-datapoint')].find((one) => {
      const context = (DataGraphics.getContext(one) ?? {}) as Record<string, unknown>;
      return Object.keys(members).every((name) => context[name] === members[name]);
    });
    return element && DataPointFinder.colorOf(element);
  },

  colorOf: (dataPoint: Element): string | undefined =>
    dataPoint.closest('[fill]')?.getAttribute('fill') ??
    dataPoint.querySelector('[fill]')?.getAttribute('fill') ??
    undefined,

  _findDataPointUI({ ctx }: DataPoint, chart: ParentNode = document): Element | undefined {
    const wanted = pathOf([ctx].flat()[0]);
    return [...chart.querySelectorAll('.v-datapoint')].find((element) => {
      const datum = DataGraphics.getContext(element) as DataPoint | undefined;
      return datum?.ctx && isSame(pathOf([datum.ctx].flat()[0]), wanted);
    });
  },
};

function pathOf(context: PointContext | undefined): Path | undefined {
  return context?.path ?? context;
}

/** Saved comments hold copies of the paths, so their members count. */
function isSame(a: Path | undefined, b: Path | undefined): boolean {
  return (
    a === b ||
    (!!a &&
      !!b &&
      PATH.some((name) => name in Object(a)) &&
      PATH.every((name) => a[name] === b[name]))
  );
}

export default DataPointFinder;
