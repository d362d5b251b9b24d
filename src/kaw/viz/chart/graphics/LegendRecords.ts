/*
 * Reads the drawn legends back into plain records, one for colours and one for bubble sizes.
 * Positions come from the picture, while colours, contexts and sizes come from the data attached
 * to the nodes. Colour items are read through itemRecords, either for one given node or for all.
 */
import deepClone from '../../../base/util/deepClone.ts';
import type {
  LegendItemRecord,
  LegendRecord,
  SizeLegendRecord,
} from '../../framework/chartmodel/graphicRecords.ts';
import DataGraphics from '../../framework/common/util/DataGraphics.ts';
import type { Entry } from '../components/legend/types.ts';
import moduleRecord from './moduleRecord.ts';
import Picture from './Picture.ts';

const TITLE = '.v-m-legend .viz-legend-title';
const BODY = '.v-m-legend .v-legend-body-bound';
const SIZES = '.v-m-sizeLegend';

/** The records of the legend of colours and of that of bubble sizes. */
const LegendRecords = {
  legend(picture: Picture): LegendRecord {
    return {
      ...moduleRecord(picture, 'legend', { bound: `${TITLE}, ${BODY}`, title: TITLE, body: BODY }),
      items: Picture.query(
        (node) => itemRecords(picture, [node])[0],
        () => itemRecords(picture, picture.findAll('.v-m-legend .v-legend-item')),
      ),
    };
  },

  sizeLegend(picture: Picture): SizeLegendRecord {
    const [widths, values] = ['.v-size-legend-circles', '.viz-legend-valueLabel'].map((part) =>
      DataGraphics.getContext<number[]>(picture.find(`${SIZES} ${part}`)),
    );
    // The longer list sets the count, so three widths and two values give three entries, the last
    // without a value. If either list is missing there are no entries.
    const length = widths && values ? Math.max(widths.length, values.length) : 0;

    return {
      ...moduleRecord(picture, 'sizeLegend', {
        bound: SIZES,
        title: `${SIZES} .viz-legend-title`,
        body: `${SIZES} .v-content`,
      }),
      bubbleSize: Array.from({ length }, (_, i) => ({
        value: values?.[i],
        bubbleWidth: widths?.[i],
      })),
    };
  },
};

function itemRecords(picture: Picture, nodes: SVGGraphicsElement[]): LegendItemRecord[] {
  // Looked up once for all nodes, as every item is recorded against the same legend body.
  const bound = picture.boxOf(picture.find(BODY));

  return nodes.map((node) => {
    // A node without data still gets a record, with no colour and no shape. The context is cloned
    // so that changes to the record do not reach the chart's data.
    const { color, ctx, shape } = DataGraphics.getContext<Entry>(node) ?? {};
    return {
      ...Picture.record('legendItem', picture.boxOf(node), bound),
      color,
      context: deepClone(ctx),
      displayText: Picture.linesOf(node),
      ...(shape && { shape }),
    };
  });
}

export default LegendRecords;
