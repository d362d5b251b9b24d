/** Where a popup is shown, and how it follows what it is placed against. */
import assert from '../../../base/assert.ts';
import Log from '../../../base/Log.ts';
import isPlainObject from '../../../base/util/isPlainObject.ts';
import { DataType } from '../../base/DataType.ts';
import Geometry from '../../dom/Geometry.ts';
import isScrolledOut from '../../dom/isScrolledOut.ts';
import opensKeyboard from '../../dom/opensKeyboard.ts';
import type { Control } from '../Control.ts';
import { Element as ControlElement } from '../Element.ts';
import IntervalTrigger from '../IntervalTrigger.ts';
import type { Popup } from '../Popup.ts';
import PopupOpenState from '../PopupOpenState.ts';
import ResizeHandler from '../ResizeHandler.ts';
import PopupPosition from './PopupPosition.ts';
import placeRoot from './placing.ts';
import Reference, { type PopupReference, type Rectangle } from './Reference.ts';
import WithinArea from './WithinArea.ts';

/** What a handler learns when the reference has moved. It is asked again until the popup follows. */
export interface FollowOfInfo {
  lastPosition: PopupPosition;
  lastOfRect: Rectangle;
  currentOfRect: Rectangle;
}

export type FollowOfHandler = (info: FollowOfInfo) => void;

export type PositionArguments = [
  my: string,
  at?: PopupPosition['at'] | null,
  of?: PopupReference,
  offset?: string | null,
  collision?: string | null,
  within?: PopupReference,
];

const CLOSE_ON_SCROLL = 'closeOnScroll';

export type FollowOf = FollowOfHandler | boolean | typeof CLOSE_ON_SCROLL | null;

export class Placement {
  static readonly CLOSE_ON_SCROLL = CLOSE_ON_SCROLL;

  readonly defaults: PopupPosition = {
    my: 'center center',
    at: 'center center',
    of: document,
    offset: '0 0',
    collision: 'flip',
  };
  /** Applied when the popup opens. */
  next: PopupPosition = { ...this.defaults };
  /** Applied last. */
  last: PopupPosition | undefined;
  isFollowing = false;

  private readonly _popup: Popup;
  /** Where the reference was when the popup was placed. */
  private _lastOfRect: Rectangle | undefined;
  /** Of the window, when the reference was in sight last. None once somebody types elsewhere. */
  private _heightWhenSeen: number | undefined;
  private _followOfHandler: FollowOfHandler | undefined;
  private _resizeListenerId: string | undefined;

  constructor(popup: Popup) {
    this._popup = popup;
  }

  /** What is not given keeps its default. */
  create(...position: PositionArguments): PopupPosition {
    const [my, at, of, offset, collision, within] = position;

    checkPosition(...position);
    return PopupPosition.create(this.defaults, {
      my,
      at,
      of,
      offset,
      collision,
      within: within || WithinArea.get(),
    });
  }

  apply(root: HTMLElement, position: PopupPosition): void {
    placeRoot(root, position);
    this.last = position;
    this._lastOfRect = Reference.getRectangle(position.of);
    if (isInSight(position)) {
      this._heightWhenSeen = Geometry.windowSize().height;
    }
    this._awaitSize(root);
  }

  /** A popup whose size is not known yet is placed again as soon as it is. */
  private _awaitSize(root: HTMLElement): void {
    this._stopAwaitingSize();
    const { width, height } = Geometry.boxOf(root);

    if (this._popup._isShown() && width === 0 && height === 0) {
      const content = this._popup.oContent as Control | HTMLElement;
      this._resizeListenerId = ResizeHandler.register(content, () => {
        this._popup._applyPosition(this.last!);
      });
    }
  }

  private _stopAwaitingSize(): void {
    ResizeHandler.deregister(this._resizeListenerId);
    this._resizeListenerId = undefined;
  }

  /** With false, movements count from the place of the reference that is known already. */
  follow(followOf: FollowOf): void {
    this._stopFollowing();
    this.isFollowing = true;
    this._followOfHandler = undefined;

    if (typeof followOf === 'function') {
      this._followOfHandler = followOf;
    } else if (followOf === CLOSE_ON_SCROLL) {
      this._followOfHandler = () => this._popup.close();
    } else if (typeof followOf !== 'boolean') {
      this.isFollowing = false;
      if (followOf !== null) {
        Log.error(
          `Trying to set an invalid type to 'followOf: ${followOf}`,
          null,
          'kaw.ui.core.Popup',
        );
      }
    }
    if (this.isFollowing && followOf !== false && this.last) {
      this._lastOfRect = Reference.getRectangle(this.last.of);
    }
    if (this._popup.eOpenState === PopupOpenState.OPEN) {
      this.watchReference();
    }
  }

  /** Unless the popup is to stay where it is. */
  watchReference(): void {
    if (this.isFollowing) {
      IntervalTrigger.addListener(this._popup.checkDocking, this._popup);
    }
  }

  private _stopFollowing(): void {
    IntervalTrigger.removeListener(this._popup.checkDocking, this._popup);
  }

  /** The popup closes. */
  stopWatching(): void {
    this._heightWhenSeen = undefined;
    this._stopFollowing();
    this._stopAwaitingSize();
  }

  /** Closes the popup when its reference has gone or out of sight, and follows it and the window. */
  checkReference(): void {
    const popup = this._popup;
    const position = this.last;
    if (!position || !popup._isShown()) {
      return;
    }
    const currentOfRect = findReference(position);
    const isSeen = isInSight(position);
    if (!currentOfRect || (!isSeen && this._isReferenceLost(position))) {
      popup.close();
      return;
    }

    const { height } = Geometry.windowSize();
    // what had room below it may be behind the keyboard now
    const hasWindowChanged = isSeen && !!this._heightWhenSeen && this._heightWhenSeen !== height;
    if (isSeen) {
      this._heightWhenSeen = height;
    }
    const lastOfRect = this._lastOfRect;
    const hasMoved = !!lastOfRect && !isSameRectangle(lastOfRect, currentOfRect);
    if (hasMoved && this._followOfHandler && popup.eOpenState === PopupOpenState.OPEN) {
      this._followOfHandler({
        lastPosition: { ...position },
        lastOfRect: { ...lastOfRect },
        currentOfRect,
      });
    } else if (hasMoved || hasWindowChanged) {
      popup._applyPosition(position);
    }
  }

  /**
   * Whether the user has scrolled it out of sight. An on-screen keyboard may cover it, too: a field of its own
   * until the page has scrolled, others until a moment after the user has left the field.
   */
  private _isReferenceLost(position: PopupPosition): boolean {
    const field = document.activeElement;
    if (opensKeyboard(field) && !Reference.getElement(position.of)?.contains(field)) {
      this._heightWhenSeen = undefined;
    }
    return this._heightWhenSeen === Geometry.windowSize().height;
  }
}

/** The place of the reference. If it was rendered anew, the new element takes over. */
function findReference(position: PopupPosition): Rectangle | undefined {
  const target = Reference.getDomRef(position.of) as Partial<Element> | null;
  const rectangle = Reference.getRectangle(position.of);
  const isUnknown = !rectangle || Object.values(rectangle).every((value) => value === 0);
  if (!isUnknown || !target?.id) {
    return rectangle;
  }
  const renewed = document.getElementById(target.id);
  if (renewed && renewed !== target) {
    position.of = renewed;
  }
  return renewed ? Reference.getRectangle(renewed) : undefined;
}

function isInSight({ of }: PopupPosition): boolean {
  const reference = Reference.getElement(of);
  return !reference || !isScrolledOut(reference);
}

/** Fractions of a pixel are no movement. */
function isSameRectangle(one: Rectangle, other: Rectangle): boolean {
  const names = ['left', 'top', 'width', 'height'] as const;
  return names.every((name) => Math.abs(one[name] - other[name]) < 1);
}

function checkPosition(...[my, at, of, offset, collision, within]: PositionArguments): void {
  const isAbsolute = (value: unknown) =>
    isPlainObject(value) && typeof value.left === 'number' && typeof value.top === 'number';
  assert(typeof my === 'string', 'my must be a string');
  assert(
    !at || typeof at === 'string' || isAbsolute(at),
    'at must be a string or an object with the numbers left and top',
  );
  assert(!of || typeof of !== 'number', 'of must be empty or an object');
  assert(!offset || typeof offset === 'string', 'offset must be empty or a string');
  assert(
    !collision || DataType.getType('kaw.ui.core.Collision')!.isValid(collision),
    'collision must be empty or of type kaw.ui.core.Collision',
  );
  assert(
    !within ||
      within === window ||
      typeof within === 'string' ||
      within instanceof ControlElement ||
      Reference.isElement(within),
    'within must be either empty, or the global window object, or a string, or a ' +
      'kaw.ui.core.Element, or a DOM element',
  );
}

export default Placement;
