/*
 * Shapes nodes and tooltip details into the plain objects that listeners receive. The entries of
 * ofPoints also serve keptPoints, which stores them with a selection and tells empty marks by
 * their values.
 */
import Geometry, { type Box } from '../../../../../ui/dom/Geometry.ts';
import type { Point } from '../../../../chart/components/contracts.ts';
import DataGraphics from '../../../../framework/common/util/DataGraphics.ts';
import type { PointDatum } from '../../../modules/util/selectionUtil.ts';
import type { Detail } from '../tooltip/types.ts';

export interface PointEntry {
  target: Element;
  data: { val: unknown; ctx: unknown }[];
}

/** What listeners to a chart's interaction are told. */
const eventPayloads = {
  /** A mark that shows several values tells of each. */
  ofPoints(nodes: readonly Element[]): PointEntry[] {
    // One entry for each node in the same order, even for a node without data: keptPoints matches
    // entries to keys by index.
    return nodes.map((target) => {
      const datum = DataGraphics.getContext<PointDatum | PointDatum[]>(target) ?? {};
      // Values and contexts are paired by index: val [3, 5] with ctx [a, b] gives 3 with a and 5
      // with b. A lone context goes to the first value only, and an empty val list leaves no data.
      const data = [datum]
        .flat()
        .flatMap(({ val, ctx }) =>
          Array.isArray(val)
            ? val.map((one, index) => ({ val: one, ctx: [ctx].flat()[index] }))
            : { val, ctx },
        );
      return { target, data };
    });
  },

  /** Measures are the body of a tooltip, dimensions its footer. */
  ofDetail({ data = [], position, selectedNumber }: Detail, plot: Element | null | undefined) {
    const rowsOf = (type: string) => data.filter((row) => row.type === type);
    const plotArea: Box | null | undefined = plot && Geometry.boxOf(plot);

    return {
      body: rowsOf('measure').map(({ name, value }) => ({ name, val: [{ value }] })),
      footer: rowsOf('dimension').map(({ name, value }) => ({
        label: { val: name },
        value: { val: value },
      })),
      point: position as Point,
      selectedValues: selectedNumber,
      ...(plotArea && { plotArea }),
    };
  },
};

export default eventPayloads;
