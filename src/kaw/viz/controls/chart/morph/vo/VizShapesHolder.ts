/** One shape of a chart, and what it grows out of. */
export interface ShapePair {
  /** In the chart before. A shape without it appears. */
  from?: Element;
  to?: Element;
  /** What is shown while it grows. */
  display?: Element;
}

/** The shapes of one chart. */
export class VizShapesHolder {
  plotShapes: ShapePair[] = [];
  plotLines: ShapePair[] = [];
  xAxisLabels: ShapePair[] = [];
  xAxis2Labels: ShapePair[] = [];
  yAxisLabels: ShapePair[] = [];
  yAxis2Labels: ShapePair[] = [];
  backgrounds: ShapePair[] = [];

  empty(): void {
    Object.assign(this, new VizShapesHolder());
  }

  /** Those that lie on top are last. */
  allByOrder(): ShapePair[] {
    return [
      this.backgrounds,
      this.xAxis2Labels,
      this.xAxisLabels,
      this.yAxis2Labels,
      this.yAxisLabels,
      this.plotLines,
      this.plotShapes,
    ].flat();
  }

  /** By the tags of the new shapes, and "all" of them. */
  toShapesBySvgType(): Record<string, ShapePair[]> {
    const byType: Record<string, ShapePair[]> = { all: [] };
    for (const pair of this.allByOrder()) {
      if (pair.to) {
        byType.all.push(pair);
        byType[pair.to.localName] ??= [];
        byType[pair.to.localName].push(pair);
      }
    }
    return byType;
  }
}
export default VizShapesHolder;
