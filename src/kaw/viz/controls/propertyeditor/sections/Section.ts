/*
 * Describes a page of the property editor as plain read-only data: its id, caption, place in the
 * order, and the class of the view that edits it. VizPropertyZoneMap creates the sections and
 * sorts them by group and item, and SectionPicker lists them.
 */
import type { SectionView } from './SectionView.ts';

/**
 * A section carries the class and not an instance, so listing sections creates no views.
 */
export type SectionViewClass = new (
  ...given: ConstructorParameters<typeof SectionView>
) => SectionView;

/** One page of the property editor, for one part of a chart. */
export class Section {
  /**
   * SectionPicker uses these ids as keys, so no two sections offered together may share one.
   */
  static readonly CHART_AREA = 'sectionChartArea';
  static readonly CHART_TITLE = 'sectionChartTitle';
  static readonly PLOT_AREA = 'sectionPlotArea';
  static readonly LEGEND = 'sectionLegend';
  static readonly CATEGORY_AXIS = 'sectionCategoryAxis';
  static readonly VALUE_AXIS = 'sectionValueAxis';
  static readonly VALUE_AXIS_TITLE = 'sectionValueAxisTitle';
  static readonly CATEGORY_AXIS_TITLE = 'sectionCategoryAxisTitle';
  static readonly COLUMN_DATA_POINT = 'sectionColumnDataPoint';
  static readonly COLUMN_DATA_LABEL = 'sectionColumnDataLabel';
  static readonly DONUT_DATA_POINT = 'sectionDonutDataPoint';
  static readonly DONUT_DATA_LABEL = 'sectionDonutDataLabel';
  static readonly DONUT_PLOT_AREA = 'sectionDonutPlotArea';
  static readonly LINE_DATA_POINT = 'sectionLineDataPoint';
  static readonly LINE_DATA_LABEL = 'sectionLineDataLabel';
  static readonly LINE = 'sectionLine';

  readonly id: string;
  readonly viewClass: SectionViewClass;
  readonly caption: string;
  /**
   * Besides sorting, a change of this index from one section to the next makes SectionPicker draw
   * a separator.
   */
  readonly groupIndex: number;
  /** Within the group. */
  readonly itemIndex: number;

  constructor(
    id: string,
    viewClass: SectionViewClass,
    caption: string,
    groupIndex: number,
    itemIndex: number,
  ) {
    this.id = id;
    this.viewClass = viewClass;
    this.caption = caption;
    this.groupIndex = groupIndex;
    this.itemIndex = itemIndex;
  }
}
export default Section;
