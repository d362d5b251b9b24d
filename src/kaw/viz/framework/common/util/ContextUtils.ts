import type { ChartBinding } from '../../binding/types.ts';
import type { ChartDataset, CrosstableContext } from '../../chartmodel/datasetTypes.ts';
import type { DataContext } from '../../chartmodel/types.ts';
import setMember from './setMember.ts';

type Bindings = readonly ChartBinding[] | null | undefined;

/** The contexts of a whole dataset. Where there are bindings, only what they name takes part. */
const ContextUtils = {
  /** For each row one context per measure, with all dimensions; "_mea" names the measure on request. */
  flatTableContext(
    dataset: ChartDataset,
    bindings?: Bindings,
    withMeasureId?: boolean,
  ): DataContext[][] {
    const { metadata, data = [] } = dataset._FlatTableD!.data();
    const bound = new Set(bindings?.flatMap(({ source }) => source));
    const columnsOf = (type: string) =>
      [...metadata.fields.entries()].filter(
        ([, { id, semanticType }]) => semanticType === type && (!bindings?.length || bound.has(id)),
      );
    const dimensions = columnsOf('Dimension');
    const measures = columnsOf('Measure');

    return data.map((row) =>
      measures.map(([column, { id }]) => {
        const context: DataContext = { [id]: row[column], ...(withMeasureId && { _mea: id }) };
        for (const [index, dimension] of dimensions) {
          setMember(context, dimension.id, row[index]);
        }
        return context;
      }),
    );
  },

  /** Nested by group, measure, position on the second axis, position on the first. */
  crossTableContext(dataset: ChartDataset, bindings?: Bindings): CrosstableContext[][][][] {
    const groups = dataset._CrosstableD!.data()?.measureValuesGroup ?? [];
    const sources = bindings?.flatMap(({ source }) => source) ?? [];
    const isBound = (mg: number) =>
      !bindings?.length ||
      sources.some(
        (item) =>
          typeof item === 'object' &&
          'type' in item &&
          item.type === 'measureValuesGroup' &&
          item.index === mg + 1,
      );

    return [...groups.keys()]
      .filter(isBound)
      .map((mg) =>
        groups[mg].data.map(({ values }, mi) =>
          values.map((row, dii_a2) =>
            row.map((_value, dii_a1) => ({ type: 'Measure', path: { mg, mi, dii_a1, dii_a2 } })),
          ),
        ),
      );
  },
};

export default ContextUtils;
