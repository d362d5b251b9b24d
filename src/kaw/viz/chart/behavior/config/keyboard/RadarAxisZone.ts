/*
 * Moves the keyboard focus around the labels of a radar chart. A label's index among the axis
 * nodes serves as its id, so finding it, remembering it and the order of movement all rest on that
 * index.
 */
import type { ElementId, NavigatorOptions } from '../../../components/accessibility/types.ts';
import ChartConstants from '../../../components/util/ChartConstants.ts';
import FocusZone, { type FoundId } from './FocusZone.ts';
import Zones from './Zones.ts';

/** The names around a radar, by their indexes. */
export class RadarAxisZone extends FocusZone {
  readonly number = Zones.AXIS;

  hasElements(): boolean {
    return this._labels().length > 0;
  }

  find(id: ElementId): Element | undefined {
    return this._labels()[Number(id)];
  }

  focusedId(): FoundId {
    return this._service.getStatus('hoveredRadarLabelId');
  }

  remember(_element: Element, id: ElementId): void {
    this._service.setStatus('hoveredRadarLabelId', id);
  }

  /** They are drawn counter-clockwise, and walked clockwise as the points are. */
  protected _describeNavigator(): [string, NavigatorOptions] {
    const [top, ...others] = this._labels().map((_, id) => ({ id }));
    // The first label stays in front and only the rest are reversed, so five labels give 0, 4, 3,
    // 2, 1.
    return [ChartConstants.CATEGORYAXIS_NAVIGATOR, { cells: [[top, ...others.reverse()]] }];
  }

  private _labels(): Element[] {
    return this._service.getNodes(this._service.NodeType.AXIS_ITEM, false);
  }
}

export default RadarAxisZone;
