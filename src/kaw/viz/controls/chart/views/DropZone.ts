/*
 * Covers the chart with droppable areas for the time of a drag and decides what may be dropped
 * where. An accepted drag start leads to enterDrop(), which builds an area for each bound of each
 * zone and attaches the zone to it as data. The over and out handlers then keep the drag token's
 * action and the list of entered zones in step, and the drop handler checks again before it raises
 * DROP_ITEM_EVENT. The token kept here marks the drag being shown; exitDrop() clears it together
 * with the areas. Whether a feed takes the object depends on its type first and on the validator
 * passed in second.
 */
import interactions from '../../../../ui/dom/interactions.ts';
import PageGeometry from '../../../../ui/dom/PageGeometry.ts';
import CSSConst from '../../common/constants/CSSConst.ts';
import EventDispatcher from '../../common/EventDispatcher.ts';
import Event from '../../common/events/Event.ts';
import type AnalysisObject from '../../common/feeds/AnalysisObject.ts';
import FeedItemType from '../../common/feeds/FeedItemType.ts';
import FeedUtils from '../../common/feeds/FeedUtils.ts';
import type { ChartFeedDefinition } from '../../common/feeds/feedDefinitions.ts';
import Rectangle from '../../common/helpers/Rectangle.ts';
import DragManager, { type DragInfo } from '../../common/managers/DragManager.ts';
import className from '../../common/utils/className.ts';
import Utils from '../../common/utils/Utils.ts';
import type AnalysisToken from '../../common/views/drag/AnalysisToken.ts';
import DropAction, { type DropActionName } from '../../common/views/drag/DropAction.ts';
import type { Area, Zone } from './PropertyZone.ts';

type Wrapped = JQuery<HTMLElement>;
type DragEvent = { target: Element; pageX?: number; pageY?: number };

/** An object that has been dropped, and the feed that it comes from. */
export interface DroppedAnalysis {
  zone: Zone;
  analysisObject: AnalysisObject;
  sourceFeedId?: string;
}

export type FeedValidator = (
  definition: ChartFeedDefinition,
  object: AnalysisObject,
  zoneName: string,
  sourceFeedId?: string,
) => boolean;

const CLASS = `${CSSConst.CHART_PREFIX}drop-zone`;
/** Between a label and the side of its area that it starts from. */
const LABEL_OFFSET = 4;

/**
 * Lays areas over a chart while an analysis object is dragged, one or more for each feed. They tell the
 * drag whether they would take the object, and report what is dropped.
 */
export class DropZone extends EventDispatcher<Event<DroppedAnalysis>> {
  static readonly DROP_ITEM_EVENT = 'dropItem';

  static {
    className(this, 'kaw.viz.controls.chart.views.DropZone');
  }

  private readonly _target$: Wrapped;
  private readonly _container$: Wrapped;
  private readonly _zoneProvider: () => readonly Zone[] | null | undefined;
  private readonly _feedValidator: FeedValidator;
  /** Of the drag that the zones are shown for. */
  private _token: AnalysisToken | null = null;
  /** The zones under the pointer, the last entered last. */
  private _actions: { zoneName: string; action: DropActionName }[] = [];

  constructor(
    target: HTMLElement,
    zoneProvider: () => readonly Zone[] | null | undefined,
    feedValidator: FeedValidator,
  ) {
    super();
    this._target$ = interactions(target);
    this._zoneProvider = zoneProvider;
    this._feedValidator = feedValidator;
    this._container$ = interactions<HTMLElement>('<div></div>')
      .css({ position: 'absolute', visibility: 'hidden', left: 0, top: 0, width: 0, height: 0 })
      .appendTo(target.parentNode as HTMLElement);
    // The container has no drop handler. It is droppable for the sake of activate and deactivate,
    // which tell when a fitting drag begins and ends.
    this._container$.droppable({
      accept: this._isTriggerAllowed,
      activate: (event, info) => this.enterDrop(event, info),
      deactivate: () => {
        const token = this._token;
        // behind the drop handlers of the same drag; on a busy page the next one has begun by then
        Utils.defer(() => token === this._token && this.exitDrop());
      },
    });
  }

  destroy(): void {
    this.removeAllEventListeners();
    this._container$.remove();
  }

  enterDrop(_event: unknown, info: DragInfo): void {
    const token = this._tokenOf(info);
    // A second activation by the same drag must not rebuild the areas, as that would lose the
    // entered zones.
    if (!token || token === this._token) {
      return;
    }
    this._token = token;
    const { width, height } = PageGeometry.boxOf(this._target$[0]);
    this._container$.empty().css({ visibility: '', width, height });
    this._actions = [];

    for (const zone of this._zoneProvider() ?? []) {
      for (const area of zone.bound) {
        // A zone with several areas is attached to each of them as the same object, which
        // _highlight() relies on.
        this._createDiv(this._container$, area, zone.text, zone.rotate).data('zone', zone);
      }
    }
  }

  /** The chart takes the pointer again. */
  exitDrop(): void {
    this._token = null;
    this._container$.empty().css({ visibility: 'hidden', width: 0, height: 0 });
  }

  size(size?: { width: number; height: number }): void {
    // Outside a drag the container is collapsed to zero and has to stay so; enterDrop() measures
    // the chart afresh anyway.
    if (size && this._token) {
      this._container$.css({ width: size.width, height: size.height });
    }
  }

  _isTriggerAllowed(draggable: HTMLElement | Wrapped): boolean {
    // Handed to droppable() without binding, so it must not use this.
    return interactions(draggable as HTMLElement).hasClass(DragManager.DRAGGABLE_CLASS_ANALYSIS);
  }

  _createDiv(
    container$: Wrapped,
    [start, , end]: Area,
    text?: string,
    isRotated?: boolean,
  ): Wrapped {
    const [width, height] = [end[0] - start[0], end[1] - start[1]];
    const area$ = interactions<HTMLElement>('<div></div>')
      .addClass(CLASS)
      .css({
        position: 'absolute',
        visibility: 'hidden',
        left: start[0],
        top: start[1],
        width,
        height,
      })
      .appendTo(container$);
    area$.droppable({
      tolerance: 'pointer',
      accept: this._isTriggerAllowed,
      drop: (event, info) => this._onDragDrop(event, info),
      over: (event, info) => this._onDragOver(event, info),
      out: (event, info) => this._onDragOut(event, info),
    });
    if (text) {
      addLabel(area$, text, { width, height }, isRotated);
    }
    return area$;
  }

  _match({ feedDef = [] }: Zone, object: AnalysisObject): boolean {
    const fits = ({ id, type }: ChartFeedDefinition) =>
      FeedUtils.feedCompatible(
        id === FeedUtils.geoFeeds.id ? FeedItemType.GEOGRAPHY : type,
        object.type(),
        object.dataType(),
      );
    // A single definition is tested as it is, whatever its id. Among several, the one for
    // multipliers does not count, and a zone without definitions matches nothing.
    return feedDef.length === 1
      ? fits(feedDef[0])
      : feedDef.some((one) => one.id !== FeedUtils.MultiplierFeedingName && fits(one));
  }

  _acceptable(zone: Zone, object: AnalysisObject, sourceFeedId?: string): boolean {
    return (
      this._match(zone, object) &&
      (zone.feedDef ?? []).some(
        (definition) =>
          definition.id !== FeedItemType.ROW_SUBTOTALS &&
          this._feedValidator(definition, object, zone.name, sourceFeedId),
      )
    );
  }

  _onDragOver({ target }: DragEvent, info: DragInfo): void {
    // Without a drag on show the token is null and nothing happens. With a drag but no zone, the
    // drag is denied.
    const token = this._token && this._tokenOf(info);
    const zone = zoneOf(target);
    if (!token || !zone) {
      token?.currentAction(DropAction.DENY);
      return;
    }
    this._highlight(zone, true);
    const isAccepted = this._acceptable(zone, token.analysisObject, token.sourceFeedId);
    if (isAccepted) {
      token.dropTarget(target);
    }
    const action = isAccepted ? DropAction.ACCEPT : DropAction.DENY;
    token.currentAction(action);
    // A zone entered again moves to the end instead of being listed twice. Entering A, then B,
    // gives A, B; when B is left, A is last and its action counts again.
    this._actions = [...this._without(zone), { zoneName: zone.name, action }];
  }

  /** Where zones overlap, the one that the pointer is still in decides again. */
  _onDragOut({ target }: DragEvent, info: DragInfo): void {
    const token = this._token && this._tokenOf(info);
    const zone = zoneOf(target);
    if (!token || !zone) {
      return;
    }
    this._highlight(zone, false);
    // Acceptance is withdrawn by the area that gave it. If the pointer has already entered another
    // accepting area, the target is that one, and leaving the old area must not undo it.
    if (token.currentAction() === DropAction.ACCEPT && token.dropTarget() === target) {
      token.currentAction(DropAction.DENY).dropTarget(null);
    }
    this._actions = this._without(zone);
    const last = this._actions.at(-1);
    if (last) {
      token.currentAction(last.action);
    }
  }

  _onDragDrop({ target, pageX = 0, pageY = 0 }: DragEvent, info: DragInfo): void {
    const zone = zoneOf(target);
    const token = this._tokenOf(info);
    // Overlapping areas can each receive the same drop, but the zone entered last is the one to
    // handle it. An empty list lets the drop through.
    const isLast = this._actions.length === 0 || this._actions.at(-1)!.zoneName === zone?.name;
    const chart = Rectangle.parseDOM(this._target$);
    // The pointer is scaled to match the chart's rectangle: a pageX of 300 at a zoom of 1.5
    // becomes 200. A drop outside the chart is ignored even if an area reaches out there.
    const zoom = PageGeometry.zoom();
    const pointer = new Rectangle(pageX / zoom, pageY / zoom, 0, 0);

    if (zone && token && isLast && chart.contains(pointer)) {
      const { analysisObject, sourceFeedId } = token;
      // Judged anew, since the action on the token may stem from another zone.
      const isAccepted = this._acceptable(zone, analysisObject, sourceFeedId);
      token.currentAction(isAccepted ? DropAction.ACCEPT : DropAction.DENY);
      if (isAccepted) {
        const dropped: DroppedAnalysis = { zone, analysisObject, sourceFeedId };
        // The token is settled before the event goes out, so listeners already find the object
        // marked as having left its source.
        token.hasLeftSource = true;
        token.killRevertAnimation();
        this._dispatchEvent(new Event(DropZone.DROP_ITEM_EVENT, this, dropped));
      }
      // Points to the container, which stays in the page when exitDrop() removes the area that was
      // hit.
      token.dropTarget(this._container$[0]);
    }
  }

  /** All areas of the zone show together. */
  private _highlight(zone: Zone, isShown: boolean): void {
    this._container$
      .children()
      .filter((_, area) => zoneOf(area) === zone)
      .css('visibility', isShown ? 'visible' : 'hidden');
  }

  private _without({ name }: Zone) {
    return this._actions.filter(({ zoneName }) => zoneName !== name);
  }

  private _tokenOf({ helper }: DragInfo): AnalysisToken | null {
    return DragManager.instance().getAnalysisToken(helper);
  }
}
export default DropZone;

function zoneOf(area: Element): Zone | undefined {
  return interactions(area).data('zone');
}

/** In the middle of the area, upwards where that is narrow. */
function addLabel(
  area$: Wrapped,
  text: string,
  { width, height }: { width: number; height: number },
  isRotated = false,
): void {
  const label$ = interactions<HTMLElement>('<div></div>')
    .css({ position: 'absolute', left: 0, top: 0 })
    .text(text)
    .appendTo(area$);
  // The label has to be in the page with its text by now, or its size could not be measured.
  const [ownWidth, ownHeight] = [label$.width() ?? 0, label$.height() ?? 0];
  // The label turns about its own middle. In an area 30 wide, a label of 80 by 16 gets x = (30 -
  // 80) / 2 = -25 and y = (80 - 16) / 2 + 4 = 36. Its middle is then at 15, 44, and once upright
  // it reaches from 4 to 84, centred across the area.
  const [x, y] = isRotated
    ? [(width - ownWidth) / 2, (ownWidth - ownHeight) / 2 + LABEL_OFFSET]
    : [LABEL_OFFSET, (height - ownHeight) / 2];
  label$.css('transform', `translate(${x}px, ${y}px)${isRotated ? ' rotate(-90deg)' : ''}`);
}
