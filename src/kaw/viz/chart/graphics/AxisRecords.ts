/*
 * Reads the axes of a drawn chart back into plain records. Nodes are found by class names built
 * from the axis name, and values come from the data attached to them. All three kinds start from
 * axisRecord, which joins the module's record with line and direction, and then add their own:
 * visibility and labels, the value range, or the displayed time span.
 */
import type {
  AxisLineRecord,
  AxisRecord,
  CategoryAxisRecord,
  TimeAxisRecord,
  ValueAxisRecord,
} from '../../framework/chartmodel/graphicRecords.ts';
import DataGraphics from '../../framework/common/util/DataGraphics.ts';
import type TimeYPlotArea from '../components/plotareas/TimeYPlotArea.ts';
import labelRecords from './labelRecords.ts';
import moduleRecord from './moduleRecord.ts';
import type Picture from './Picture.ts';

/** The records of the three kinds of axis. */
const AxisRecords = {
  /** One that shows neither line, labels nor title is not visible, whatever room it has. */
  categoryAxis(picture: Picture): CategoryAxisRecord {
    const record = axisRecord(picture, 'categoryAxis');
    const cells = '.v-m-categoryAxis .v-axis-item';
    const hasLabels = !!picture.find(cells);
    // Three outcomes: true with cells, false with neither cells nor title, and undefined with a
    // title alone. In the last case the field is left out below and the axis can still be visible.
    const labelVisible = hasLabels || (record.title.visible ? undefined : false);
    const visible = record.visible && (record.axisLine.visible || labelVisible !== false);

    return {
      ...record,
      visible,
      body: record.body && { ...record.body, visible: record.body.visible && visible },
      ...(labelVisible !== undefined && { labelVisible }),
      // Labels are read only when asked for, but whether there are any is settled when the record
      // is made.
      labels: () => (hasLabels ? labelRecords(picture, picture.findAll(cells), record) : undefined),
    };
  },

  valueAxis(picture: Picture, name: string): ValueAxisRecord {
    const labels = picture.findAll(`.v-m-${name} .v-label-group > .v-label`);
    // Only the first and last labels are read, so the labels must be in order of value. Either
    // direction will do: 100 down to 0 still gives min 0 and max 100. No labels give 0 for both.
    const ends = [labels[0], labels.at(-1)].map(
      (label) => DataGraphics.getContext<{ value: number }>(label)?.value ?? 0,
    );
    return { ...axisRecord(picture, name), min: Math.min(...ends), max: Math.max(...ends) };
  },

  timeAxis(picture: Picture): TimeAxisRecord {
    const area = picture.view?.getChild<TimeYPlotArea>('main')?.module;
    const [startTime, endTime] = area?.getDisplayedTimeDomain?.() ?? [];
    const body = picture.find('.v-m-timeAxis .v-m-axisBody');
    const level = DataGraphics.getContext<{ level?: string }>(body)?.level;

    return { ...axisRecord(picture, 'timeAxis'), startTime, endTime, level };
  },
};

function axisRecord(picture: Picture, name: string): AxisRecord {
  const axis = `.v-m-${name}`;
  const classes = picture.find(axis)?.classList;
  // Undefined if the axis is not drawn, and the direction is then undefined as well.
  const isUpright = classes?.contains('v-axis-left') || classes?.contains('v-axis-right');

  return {
    ...moduleRecord(picture, name, {
      bound: `${axis} > .v-bound`,
      title: `${axis} .v-m-axisTitle`,
      body: `${axis} .v-m-axisBody`,
    }),
    axisLine: lineRecord(picture, name),
    direction: classes && (isUpright ? 'vertical' : 'horizontal'),
  };
}

function lineRecord(picture: Picture, name: string): AxisLineRecord {
  const box = picture.boxOf(picture.find(`.v-m-${name} .v-axisline`));
  // The box becomes two end points: x 40, y 10, width 0 and height 200 run from (40, 10) to (40,
  // 210). Without a box all are 0 and the line is not visible.
  const { x = 0, y = 0, width = 0, height = 0 } = box ?? {};

  return {
    name: `${name}.line`,
    x1: x,
    y1: y,
    x2: x + width,
    y2: y + height,
    visible: !!box,
    ticksVisible: !!picture.find(`.v-m-${name} .v-tick-group > line`),
  };
}

export default AxisRecords;
