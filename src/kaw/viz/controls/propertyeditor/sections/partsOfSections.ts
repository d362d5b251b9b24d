import ChartPart from '../../chart/zones/ChartPart.ts';
import Section from './Section.ts';

interface Part {
  /** What the user clicks in a chart to get there. */
  clicked: string;
  /** What the section edits, unless it is that. */
  edited?: string;
}

const { CHART_AREA, DATA_LABEL, DATA_POINT, LINE, PLOT_AREA, X_AXIS, Y_AXIS } = ChartPart;
const { X_AXIS_TITLE, Y_AXIS_TITLE } = ChartPart;

const PARTS: Readonly<Record<string, Part>> = {
  [Section.CHART_AREA]: { clicked: CHART_AREA },
  [Section.CHART_TITLE]: { clicked: ChartPart.CHART_TITLE },
  [Section.PLOT_AREA]: { clicked: PLOT_AREA },
  [Section.LEGEND]: { clicked: ChartPart.LEGEND },
  [Section.CATEGORY_AXIS]: { clicked: X_AXIS },
  [Section.VALUE_AXIS]: { clicked: Y_AXIS },
  [Section.CATEGORY_AXIS_TITLE]: { clicked: X_AXIS_TITLE },
  [Section.VALUE_AXIS_TITLE]: { clicked: Y_AXIS_TITLE },
  [Section.COLUMN_DATA_POINT]: { clicked: DATA_POINT },
  [Section.COLUMN_DATA_LABEL]: { clicked: DATA_LABEL },
  [Section.DONUT_DATA_POINT]: { clicked: DATA_POINT },
  [Section.DONUT_DATA_LABEL]: { clicked: DATA_LABEL },
  // a donut has no background of its own
  [Section.DONUT_PLOT_AREA]: { clicked: PLOT_AREA, edited: CHART_AREA },
  [Section.LINE_DATA_POINT]: { clicked: DATA_POINT },
  [Section.LINE_DATA_LABEL]: { clicked: DATA_LABEL },
  [Section.LINE]: { clicked: LINE },
};

/** Where the bars lie, the axes change places. */
const SWAPPED: Readonly<Record<string, string>> = {
  [X_AXIS]: Y_AXIS,
  [Y_AXIS]: X_AXIS,
  [X_AXIS_TITLE]: Y_AXIS_TITLE,
  [Y_AXIS_TITLE]: X_AXIS_TITLE,
};

const upright = (kind: string, isLying: boolean) => (isLying && SWAPPED[kind]) || kind;

/** Which parts of a chart the sections of the property editor are for. */
const partsOfSections = {
  findSection: (
    sections: readonly Section[],
    zone: ChartPart,
    isLying: boolean,
  ): Section | undefined =>
    sections.find(({ id }) => PARTS[id]?.clicked === upright(zone.type(), isLying)),

  /** What a section edits: the selected parts where it is for them, or else all of their kind. */
  zonesOf({ id }: Section, selected: readonly ChartPart[], isLying: boolean): ChartPart[] {
    const { clicked, edited = clicked } = PARTS[id];
    const kind = upright(edited, isLying);
    const fitting = selected.filter((zone) => zone.type() === kind);
    return fitting.length > 0 ? fitting : [new ChartPart(kind)];
  },
};

export default partsOfSections;
