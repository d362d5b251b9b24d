/** Where a popup is shown, and how it follows what it is placed against. */
import assert from '../../../base/assert.ts';
import Log from '../../../base/Log.ts';
import isPlainObject from '../../../base/util/isPlainObject.ts';
import { DataType } from '../../base/DataType.ts';
import Geometry from '../../dom/Geometry.ts';
import type { Control } from '../Control.ts';
import Dock from '../Dock.ts';
import { Element as ControlElement } from '../Element.ts';
import IntervalTrigger from '../IntervalTrigger.ts';
import PopupOpenState from '../PopupOpenState.ts';
import ResizeHandler from '../ResizeHandler.ts';
import PopupPosition from './PopupPosition.ts';
import { PopupWithContent } from './PopupWithContent.ts';
import placeRoot from './placing.ts';
import Reference, { type PopupReference, type PopupTarget, type Rectangle } from './Reference.ts';
import WithinArea from './WithinArea.ts';

/** What a handler learns when the reference has moved. It is asked again until the popup follows. */
export interface FollowOfInfo {
  lastPosition: PopupPosition;
  lastOfRect: Rectangle;
  currentOfRect: Rectangle;
}

export type FollowOfHandler = (info: FollowOfInfo) => void;

type PositionArguments = [
  my: string,
  at?: PopupPosition['at'] | null,
  of?: PopupReference,
  offset?: string | null,
  collision?: string | null,
  within?: PopupReference,
];

const CLOSE_ON_SCROLL = 'closeOnScroll';

export type FollowOf = FollowOfHandler | boolean | typeof CLOSE_ON_SCROLL | null;

export abstract class PopupWithPosition extends PopupWithContent {
  /** Named anchors for `setPosition`. */
  static readonly Dock = Dock;
  /** Given to `setFollowOf`: the popup closes when its reference moves. */
  static readonly CLOSE_ON_SCROLL = CLOSE_ON_SCROLL;
  /** Looks after the references of all popups that follow theirs. */
  static DockTrigger = IntervalTrigger;

  _oDefaultPosition: PopupPosition = {
    my: 'center center',
    at: 'center center',
    of: document,
    offset: '0 0',
    collision: 'flip',
  };
  /** Applied when the popup opens. */
  _oPosition: PopupPosition = { ...this._oDefaultPosition };
  /** Applied last, with the place of the reference at that time. */
  _oLastPosition: PopupPosition | undefined;
  _oLastOfRect: Rectangle | undefined;
  _bOwnWithin = false;

  _resizeListenerId: string | undefined;

  _bFollowOf = false;
  _followOfHandler: FollowOfHandler | undefined;

  /** Popups stay inside this area; without an argument inside the window. */
  static setWithinArea(area?: PopupReference): void {
    WithinArea.set(area);
  }

  static getWithinAreaDomRef(): Element | Window {
    return WithinArea.getDomRef();
  }

  /** What is not given keeps its default. */
  setPosition(...position: PositionArguments): this {
    checkPosition(...position);
    this._oPosition = this._createPosition(...position);
    if (this.eOpenState !== PopupOpenState.CLOSED) {
      this._applyPosition(this._oPosition);
    }
    return this;
  }

  _createPosition(...[my, at, of, offset, collision, within]: PositionArguments): PopupPosition {
    this._bOwnWithin = !!within;
    const given = { my, at, of, offset, collision, within: within || WithinArea.get() };
    return PopupPosition.create(this._oDefaultPosition, given);
  }

  _applyPosition(position: PopupPosition): void {
    const root = this._$()[0];
    if (root) {
      placeRoot(root, position);
      this._oLastPosition = position;
      this._oLastOfRect = Reference.getRectangle(position.of);
      this._awaitSize(root);
    }
  }

  /** A popup whose size is not known yet is placed again as soon as it is. */
  _awaitSize(root: HTMLElement): void {
    this._stopAwaitingSize();
    const { width, height } = Geometry.boxOf(root);
    if (this._isShown() && width === 0 && height === 0) {
      const content = this.oContent as Control | HTMLElement;
      this._resizeListenerId = ResizeHandler.register(content, () => {
        this._applyPosition(this._oLastPosition!);
      });
    }
  }

  _stopAwaitingSize(): void {
    ResizeHandler.deregister(this._resizeListenerId);
    this._resizeListenerId = undefined;
  }

  _getPositionOffset(): string[] {
    return PopupPosition.getOffsets(this._oPosition);
  }

  _getOfDom(reference: PopupReference): PopupTarget | null {
    return Reference.getDomRef(reference);
  }

  /**
   * Keeps an open popup at its reference. A handler is called instead when the reference moves. With
   * false, movements count from the place that is known already. Null ends it.
   */
  setFollowOf(followOf: FollowOf): this {
    this._stopFollowing();
    this._bFollowOf = true;
    this._followOfHandler = undefined;

    if (typeof followOf === 'function') {
      this._followOfHandler = followOf;
    } else if (followOf === CLOSE_ON_SCROLL) {
      this._followOfHandler = () => this.close();
    } else if (typeof followOf !== 'boolean') {
      this._bFollowOf = false;
      if (followOf !== null) {
        Log.error(
          `Trying to set an invalid type to 'followOf: ${followOf}`,
          null,
          'kaw.ui.core.Popup',
        );
      }
    }

    if (this._bFollowOf && followOf !== false && this._oLastPosition) {
      this._oLastOfRect = Reference.getRectangle(this._oLastPosition.of);
    }
    if (this.eOpenState === PopupOpenState.OPEN) {
      this._startFollowing();
    }
    return this;
  }

  getFollowOf(): boolean {
    return this._bFollowOf;
  }

  _startFollowing(): void {
    if (this._bFollowOf) {
      PopupWithPosition.DockTrigger.addListener(this.checkDocking, this);
    }
  }

  _stopFollowing(): void {
    PopupWithPosition.DockTrigger.removeListener(this.checkDocking, this);
  }

  /** Closes the popup when its reference has gone, and follows when it has moved. */
  checkDocking(): void {
    const position = this._oLastPosition;
    if (!position || !this._isShown()) {
      return;
    }
    const currentOfRect = findReference(position);
    if (!currentOfRect) {
      this.close();
      return;
    }

    const lastOfRect = this._oLastOfRect;
    if (!lastOfRect || isSameRectangle(lastOfRect, currentOfRect)) {
      return;
    }
    if (this._followOfHandler && this.eOpenState === PopupOpenState.OPEN) {
      this._followOfHandler({
        lastPosition: { ...position },
        lastOfRect: { ...lastOfRect },
        currentOfRect,
      });
    } else {
      this._applyPosition(position);
    }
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

export default PopupWithPosition;
