/*
 * Extends the series renderer with separate groups for areas and reference lines. Both are created
 * by init, so it must run before lines are added or anything is rendered. They join the parent
 * only in render, which settles the stacking whatever the order in which the lines came.
 */
import Selection from '../../../framework/common/svg/Selection.ts';
import Constants from '../../../framework/common/util/Constants.ts';
import SeriesRenderer from './SeriesRenderer.ts';

const { CLASS } = Constants.CSS;

/** Lays all areas beneath all reference lines, and those beneath all points. Its callbacks get the group of the areas. */
export class AreaSeriesRenderer extends SeriesRenderer {
  private _areaGroup!: SVGGElement;
  private _refLineGroup!: SVGGElement;

  override init(seriesCount: number): void {
    super.init(seriesCount);
    this._areaGroup = Selection.create('g', { class: CLASS.AREA_GROUP }).node;
    this._refLineGroup = Selection.create('g', { class: CLASS.AREA_REF_LINE_GROUP }).node;
  }

  addDataPointRefLine(line: SVGElement | null): void {
    if (line) {
      this._refLineGroup.appendChild(line);
    }
  }

  /** From the bottom of the stack upwards. */
  override render(parent: Element): void {
    const points = Selection.create('g', { class: CLASS.AREA_POINT_GROUP }).node;
    // With three series the indices run 2, 1, 0, so series 0 is appended last and covers the
    // others.
    for (const [index, group] of [...this._seriesGroup.entries()].reverse()) {
      this._renderSeries(this._areaGroup, this._series[index] ?? [], index);
      group.setAttribute('class', CLASS.AREA_POINT);
      points.appendChild(group);
    }
    for (const layer of [this._areaGroup, this._refLineGroup, points]) {
      parent.appendChild(layer);
    }
  }

  /**
   * Hands over the group that render filled, without touching the order of the layers.
   */
  override update(): void {
    this._series.forEach((points, index) => {
      this._updateSeries(this._areaGroup, points, index);
    });
  }
}

export default AreaSeriesRenderer;
