import type InteractionService from '../../../../framework/interaction/InteractionService.ts';
import type ChartComponentNavigator from '../../../components/accessibility/ChartComponentNavigator.ts';
import ChartComponentNavigatorFactory from '../../../components/accessibility/ChartComponentNavigatorFactory.ts';
import type {
  Direction,
  ElementId,
  NavigatorOptions,
} from '../../../components/accessibility/types.ts';
import type { ZoneNumber } from './Zones.ts';

export type FoundId = ElementId | null | undefined;

/**
 * One component of a drawn chart as the keyboard sees it. The focus is an id, since a component that
 * is scrolled draws its elements anew, and only those in sight.
 */
export abstract class FocusZone {
  abstract readonly number: ZoneNumber;
  protected readonly _service: InteractionService;
  private _navigator?: ChartComponentNavigator | null;

  constructor(service: InteractionService) {
    this._service = service;
  }

  /** Whether anything of it is drawn. */
  abstract hasElements(): boolean;

  abstract find(id: ElementId): Element | undefined;

  abstract focusedId(): FoundId;

  /** Notes the focus in the statuses of this zone. */
  abstract remember(element: Element, id: ElementId): void;

  /** Scrolls the element into sight, as suits the direction from which the focus comes. */
  reveal(_id: ElementId, _direction?: Direction): void {}

  /** The component has drawn other elements. */
  forgetElements(): void {}

  focusedElement(): Element | undefined {
    const id = this.focusedId();
    return id === null || id === undefined ? undefined : this.find(id);
  }

  firstId(): FoundId {
    return this._getNavigator()?.getFirstStartPoint()?.id;
  }

  nextId(id: ElementId, direction: Direction, changesSeries: boolean): FoundId {
    return this._getNavigator()?.[changesSeries ? (`${direction}Series` as const) : direction](id)
      ?.id;
  }

  destroy(): void {
    this._navigator?.destroy();
    this._navigator = undefined;
  }

  protected abstract _describeNavigator(): [id: string, options: NavigatorOptions];

  protected _getNavigator(): ChartComponentNavigator | null {
    if (this._navigator === undefined) {
      const [id, options] = this._describeNavigator();

      options.renderType = this._service._getRenderType();
      this._navigator = ChartComponentNavigatorFactory.createNavigator(options, id);
      this._navigator?.init();
    }
    return this._navigator;
  }
}

export default FocusZone;
