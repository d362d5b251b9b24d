/*
 * Moves the keyboard focus along the labels of one category axis; the entry of AXES picked in the
 * constructor fixes which one. The cells for navigation come from the layers of the axis body and
 * not from nodes, so the focus can go to a label that isn't drawn. Then reveal scrolls to the
 * place of the cell, and find looks up the node by the same id. If the axis has no ordinal body,
 * there are no cells and no elements.
 */
import type InteractionService from '../../../../framework/interaction/InteractionService.ts';
import type {
  Direction,
  ElementId,
  NavigatorOptions,
} from '../../../components/accessibility/types.ts';
import OrdinalCommonAxisBody from '../../../components/axis/sub/OrdinalCommonAxisBody.ts';
import ChartConstants from '../../../components/util/ChartConstants.ts';
import type { LabelCell } from '../../../components/util/labelLayers/types.ts';
import Edges from '../../../layout/Edges.ts';
import AxisZone from './AxisZone.ts';
import type { FoundId } from './FocusZone.ts';
import PlotScroll from './PlotScroll.ts';
import Zones from './Zones.ts';

/**
 * Each axis has its own pair of statuses, so the focus on one doesn't overwrite that on the other.
 */
const AXES = {
  categoryAxis: {
    number: Zones.AXIS,
    navigator: ChartConstants.CATEGORYAXIS_NAVIGATOR,
    element: 'keyArrowHoveredCategoryLabel',
    id: 'hoveredCategoryLabelId',
  },
  categoryAxis2: {
    number: Zones.SECOND_AXIS,
    navigator: ChartConstants.CATEGORYAXIS2_NAVIGATOR,
    element: 'keyArrowHoveredCategory2Label',
    id: 'hoveredCategory2LabelId',
  },
} as const;

/** The labels of the first or the second category axis, also those that are scrolled out of sight. */
export class CategoryAxisZone extends AxisZone {
  readonly number;
  private readonly _axis: (typeof AXES)[keyof typeof AXES];
  private readonly _body?: OrdinalCommonAxisBody;

  constructor(service: InteractionService, name: keyof typeof AXES) {
    super(service);
    const body = service.getModule(`main.${name}.axisBody`);

    this._axis = AXES[name];
    this._body = body instanceof OrdinalCommonAxisBody ? body : undefined;
    this.number = this._axis.number;
  }

  hasElements(): boolean {
    return Boolean(this._body?.getParent()?.select('[categorylabel-id]'));
  }

  find(id: ElementId): Element | undefined {
    // Number makes the id 7 and the id "7" lead to the same label.
    return this._body?.getParent()?.select(`g.v-label[categorylabel-id="${Number(id)}"]`)?.node;
  }

  focusedId(): FoundId {
    return this._service.getStatus(this._axis.id);
  }

  remember(element: Element, id: ElementId): void {
    this._service.setStatus(this._axis.element, element).setStatus(this._axis.id, id);
  }

  /** The label of a group that is longer than the window stands in its middle. */
  override reveal(id: ElementId, direction?: Direction): void {
    const cell = this._cells()
      .flat()
      .find((one) => one.id === Number(id));

    if (cell && this._body) {
      const { along, length } = Edges.orientation(this._body._position);
      // A cell from 100 to 900 in a window of 300 is cut to 300 around its middle, 500, and the
      // box spans 350 to 650. A cell shorter than the window keeps its own length.
      const extent = Math.min(cell.cellEnd - cell.cellStart, this._body.getSize()[length]);
      const box = {
        x: 0,
        y: 0,
        width: 0,
        height: 0,
        [along]: cell.middle - extent / 2,
        [length]: extent,
      };

      PlotScroll.toFocus(this._service, box, { direction, along });
    }
  }

  protected _describeNavigator(): [string, NavigatorOptions] {
    return [this._axis.navigator, { position: this._body?._position ?? undefined }];
  }

  protected _cells(): LabelCell[][] {
    const layers = this._body?._getAvailableLayers() ?? [];
    // The body lists its layers from the outside in, and the navigator wants them the other way
    // round. The reversal works on the new array from map and leaves the body's own list as it is.
    return layers.map(({ cells }) => cells.filter(({ isVisible }) => isVisible)).reverse();
  }
}

export default CategoryAxisZone;
