import jQuery from '../../../../ui/dom/jQuery.ts';
import CSSConst from '../../common/constants/CSSConst.ts';
import EventDispatcher from '../../common/EventDispatcher.ts';
import Event from '../../common/events/Event.ts';
import type { ChartFeedDefinition } from '../../common/feeds/feedDefinitions.ts';

/** The corners of an area: top left, top right, bottom right, bottom left. */
export type Area = readonly (readonly [x: number, y: number])[];

/** A part of a drawn chart, in pixels from the corner of the chart. */
export interface Zone {
  name: string;
  bound: Area[];
  /** The feeds that it takes. */
  feedDef?: ChartFeedDefinition[];
  text?: string;
  rotate?: boolean;
}

const CLASS = `${CSSConst.CHART_PREFIX}property-zone`;
const SELECTED = `${CLASS}-selected`;

/** Areas over a chart, by which the user picks the part whose properties are to be edited. */
export class PropertyZone extends EventDispatcher {
  static readonly SELECT_ZONE = 'SELECT_ZONE_EVENT';

  readonly _targetDiv: HTMLElement;
  readonly _zoneProvider: () => readonly Zone[];
  readonly _dom: HTMLElement;
  _selectedZone$: JQuery<HTMLElement> | null = null;

  constructor(target: HTMLElement, zoneProvider: () => readonly Zone[]) {
    super();
    this._targetDiv = target;
    this._zoneProvider = zoneProvider;
    this._dom = jQuery<HTMLElement>('<div></div>')
      .css({ position: 'absolute', visibility: 'hidden', left: 0, top: 0, width: 0, height: 0 })
      .appendTo(target.parentNode as HTMLElement)[0];
  }

  /** Shows the areas of the chart as it is drawn now, or hides them. */
  updateZone(isShown: boolean): void {
    if (isShown) {
      this._createZones();
    }
    this._dom.style.visibility = isShown ? '' : 'hidden';
  }

  size(size?: { width: number; height: number }): void {
    if (size) {
      jQuery(this._dom).css({ width: size.width, height: size.height });
    }
  }

  _createZones(): void {
    const { width, height } = this._targetDiv.getBoundingClientRect();
    jQuery(this._dom).empty().css({ width, height });
    this._selectedZone$ = null;

    for (const { name, bound } of this._zoneProvider()) {
      for (const area of bound) {
        this._createZone(this._dom, area, name);
      }
    }
  }

  _createZone(container: HTMLElement, [start, , end]: Area, name: string): void {
    const [left, top] = start;
    jQuery<HTMLElement>('<div></div>')
      .addClass(CLASS)
      .css({ position: 'absolute', left, top, width: end[0] - left, height: end[1] - top })
      .data('zone', name)
      .on('click', (event) => this._selectZone(event))
      .appendTo(container);
  }

  _selectZone({ currentTarget }: { currentTarget: HTMLElement }): void {
    this._selectedZone$?.removeClass(SELECTED);
    this._selectedZone$ = jQuery(currentTarget).addClass(SELECTED);
    const propertyZoneName = this._selectedZone$.data('zone');
    this._dispatchEvent(new Event(PropertyZone.SELECT_ZONE, this, { propertyZoneName }));
  }
}
export default PropertyZone;
