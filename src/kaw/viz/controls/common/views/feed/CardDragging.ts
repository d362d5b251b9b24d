/*
 * Makes the cards of one shelf drag sources and the shelf itself a drop place. A drag carries an
 * AnalysisToken, which tokenOf finds by the moving helper: _enter takes hold of it, _follow moves
 * the indicator along, and _drop writes place and action into it before it adds a new card. The
 * stop handler of the source then reads the same token to decide whether the old card goes or
 * stays. A move within the shelf is thus an addition followed by a removal, and between the two
 * `_card` keeps the old card from being counted.
 */
import dragByFinger from '../../../../../ui/dom/dragByFinger.ts';
import interactions from '../../../../../ui/dom/interactions.ts';
import CSSConst from '../../constants/CSSConst.ts';
import type AnalysisObject from '../../feeds/AnalysisObject.ts';
import DragManager, { type DragInfo } from '../../managers/DragManager.ts';
import createPart from '../../utils/createPart.ts';
import AnalysisToken from '../drag/AnalysisToken.ts';
import DropAction, { type DropActionName } from '../drag/DropAction.ts';
import type CardShelf from './CardShelf.ts';

type Wrapped = JQuery<HTMLElement>;

const { FEEDINGSHELF_PREFIX: SHELF } = CSSConst;
const MOVED: readonly DropActionName[] = [DropAction.ACCEPT, DropAction.ACCEPT_AS_REPLACEMENT];

/** Lets the cards of a shelf be dragged off it, and others be dropped onto it. */
export class CardDragging {
  private readonly _owner: CardShelf;
  private readonly _root$: Wrapped;
  private readonly _indicator$ = createPart(`${SHELF}drop-indicator`, 'hr');
  private _card: HTMLElement | null = null;
  /** Of the drag that is over the shelf. */
  private _token: AnalysisToken | null = null;

  constructor(owner: CardShelf, root$: Wrapped) {
    this._owner = owner;
    this._root$ = interactions(root$[0]);
    this._root$.droppable({
      tolerance: 'pointer',
      accept: (source: Wrapped) => this._accepts(source),
      over: (_event, info) => this._enter(info),
      out: () => this._leave(),
      deactivate: () => this._leave(),
      drop: (event, info) => this._drop(event, info),
    });
  }

  isMoving(card: HTMLElement): boolean {
    return card === this._card;
  }

  isOwnCardMoving(): boolean {
    return this._card !== null;
  }

  destroy(): void {
    this._leave();
    this._card = null;
  }

  /** A card that no place has taken is thrown away, unless that place asks for it to stay. */
  enable(card$: Wrapped, object: AnalysisObject): void {
    const { dragged, kept } = this._owner._eventTypes();
    const tell = (type: string) =>
      this._owner._raise(type, {
        analysisObject: this._owner._objectOf(card$),
        feedId: this._owner.shelf().id,
      });

    DragManager.enableDraggableFeeding(card$, object);
    dragByFinger(card$);
    // With 'valid', jQuery UI lets the helper fly back only from a place that has taken it, and
    // stop waits for that flight. _drop turns this off through killRevertAnimation.
    interactions(card$[0]).draggable({
      containment: 'document',
      appendTo: 'body',
      revert: 'valid',
      distance: 4,
      helper: () =>
        createHelper(card$, this._owner._objectOf(card$)!, this._owner.shelf().id ?? undefined),
      start: () => {
        this._card = card$[0];
        card$.addClass(`${SHELF}card-ghost`);
        tell(dragged);
      },
      stop: (_event, info) => {
        const token = tokenOf(info);
        card$.removeClass(`${SHELF}card-ghost`);
        this._card = null;
        if (!this._owner._dom) {
          return; // the shelves were made anew meanwhile
        }
        // A card let go over no place has no drop target and is removed. With a target, ACCEPT
        // removes it and ACCEPT_AS_COPY keeps it. Where hasLeftSource is set, the card is not
        // removed here, as the receiver has already seen to that.
        const isMoved = !token?.dropTarget() || MOVED.includes(token.currentAction());
        if (isMoved && !token?.hasLeftSource) {
          this._owner._removeCard(card$[0]);
        } else {
          tell(kept);
        }
      },
    });
  }

  private _accepts(source$: Wrapped): boolean {
    const element$ = interactions(source$ as unknown as HTMLElement);
    const object = element$.data(DragManager._KEY_ANALYSIS) as AnalysisObject | undefined;
    return (
      element$.hasClass(DragManager.DRAGGABLE_CLASS_ANALYSIS) &&
      !!object &&
      this._owner._accepts(object)
    );
  }

  private _enter(info: DragInfo): void {
    this._leave();
    this._token = tokenOf(info);
    this._token?.currentAction(this._action());
    this._token?._domHelper$.on(AnalysisToken.DRAG_EVENT, this._follow);
  }

  /**
   * Out, deactivate, drop and the next _enter all come here, so it may run more than once for a
   * drag; after the first run there is no token left. A token with a drop target keeps its action,
   * because the source still has to read it.
   */
  private _leave(): void {
    this._token?._domHelper$.off(AnalysisToken.DRAG_EVENT, this._follow);
    if (this._token && !this._token.dropTarget()) {
      this._token.playDefaultAction();
    }
    this._token = null;
    this._indicator$.detach();
  }

  private readonly _follow = (_event: unknown, _x: number, y: number): void => {
    const next$ = this._owner._cards()[this._indexAt(y)];
    if (next$) {
      next$.before(this._indicator$);
    } else {
      this._owner._list$.append(this._indicator$);
    }
  };

  private _drop({ pageY }: { pageY: number }, info: DragInfo): void {
    const token = tokenOf(info);
    if (!token) {
      return;
    }
    const action = this._action();
    const cards = this._owner._cards();
    let index = this._indexAt(pageY);

    token.dropTarget(this._root$[0]).currentAction(action).killRevertAnimation();
    if (action === DropAction.ACCEPT_AS_REPLACEMENT) {
      // Below the last card the index equals the count: with 3 cards it is 3 and becomes 2, so the
      // last one is replaced. `cards` still has 3 entries after the removal, so 2 passes the test
      // further down.
      index = Math.min(index, cards.length - 1);
      cards[index].remove();
    }
    this._leave();
    this._owner._addCardAt(token.analysisObject, index < cards.length ? index : -1);
    this._owner._analysesChanged();
  }

  private _action(): DropActionName {
    // A card of this shelf never replaces another, since it gives up its own place.
    const isReplacing = !this._card && this._owner._isFull() && this._owner._cards().length > 0;
    return isReplacing ? DropAction.ACCEPT_AS_REPLACEMENT : DropAction.ACCEPT;
  }

  /** How many cards end above the height on the page. */
  private _indexAt(y: number): number {
    // The middle of a card decides. With cards 20 high at 100, 120 and 140, a height of 135 lies
    // below the middles 110 and 130, so the result is 2, the place before the third card.
    return this._owner._cards().filter((card$) => {
      const { top = 0 } = card$.offset() ?? {};
      return top + (card$.outerHeight() ?? 0) / 2 < y;
    }).length;
  }
}
export default CardDragging;

function tokenOf({ helper }: DragInfo): AnalysisToken | null {
  return DragManager.instance().getAnalysisToken(helper);
}

/** Moves with the pointer, and shows the name of the object and what would become of it. */
function createHelper(card$: Wrapped, object: AnalysisObject, feedId?: string): HTMLElement {
  const helper = DragManager.getDefaultHelper(card$)!;
  const helper$ = interactions(helper)
    .addClass(`${CSSConst.COMMON_PREFIX}dragged`)
    .css({ width: card$.width() ?? 0 })
    .text(object.selectedHierarchyLevel()?.name() ?? object.name());
  // Listens before the default action is played, so that the helper has its data-action from the
  // beginning.
  helper$.on(AnalysisToken.ACTION_EVENT, (_event: unknown, action: string) => {
    helper$.attr('data-action', action);
  });
  const token = DragManager.instance().getAnalysisToken(helper$)!;
  token.sourceFeedId = feedId;
  token.defaultAction(DropAction.AS_TRASH).playDefaultAction();
  return helper;
}
