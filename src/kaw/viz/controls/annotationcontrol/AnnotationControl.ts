/*
 * Holds a host's annotation items and finds where their data points lie by asking the chart's
 * proxy. The list is kept by reference, and nothing is drawn, saved or loaded by this class.
 */
import GlobalConfig from '../common/config/GlobalConfig.ts';
import type { UIConfig } from '../common/records.ts';
import className from '../common/utils/className.ts';
import VizControlBase from '../common/VizControlBase.ts';
import type { AnnotationItem } from './AnnotationItem.ts';

/** Keeps the notes that a host has on data points, and tells where these are drawn. */
export class AnnotationControl extends VizControlBase {
  static {
    className(this, 'kaw.viz.controls.annotationcontrol.AnnotationControl');
  }

  private _annotationItems: AnnotationItem[] = [];

  constructor(element: HTMLElement | JQuery<HTMLElement>, uiConfig?: UIConfig) {
    super(
      element,
      uiConfig ??
        GlobalConfig.defaultUIConfig(GlobalConfig.DEFAULT_UICONFIG_TYPE_ANNOTATIONCONTROL),
    );
  }

  annotationItems(): AnnotationItem[];
  annotationItems(items: AnnotationItem[]): void;
  /**
   * The number of arguments decides, not the value, so passing undefined writes it instead of
   * reading.
   */
  annotationItems(...given: [] | [AnnotationItem[]]) {
    if (given.length === 0) {
      return this._annotationItems;
    }
    [this._annotationItems] = given;
    return undefined;
  }

  // the host draws the notes

  showAnnotations(): void {}
  hideAnnotations(): void {}

  invalidAnnotations(): AnnotationItem[] {
    return [];
  }

  /**
   * A missing or empty list gives [] without asking the proxy. Otherwise the data points are
   * passed on in the order of the items.
   */
  getAnnotationPosition(items?: readonly AnnotationItem[] | null): DOMRect[] {
    return items?.length
      ? this._vizProxy().getDataPointsPosition(items.map((item) => item.dataContext().context))
      : [];
  }

  save(): object {
    return {};
  }

  load(_saved: unknown): void {}
}
export default AnnotationControl;
