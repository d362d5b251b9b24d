/**
 * Has the children of a binding follow its entries at once or, where that would take away the entry in which the user is
 * typing, only when they have finished: half a text would be saved, and the rest would go nowhere.
 */
import type { AggregationBindingInfo } from '../../base/bindingRecords.ts';
import type { ManagedObject } from '../../base/ManagedObject.ts';
import type { ListBinding } from '../ListBinding.ts';
import entryPlaces from './entryPlaces.ts';
import holdsInput from './holdsInput.ts';

/** How many milliseconds a press takes. Who has just left an entry may be pressing a button there. */
const PRESS_TIME = 200;
/** How many milliseconds after news, or after the last key in another entry, the user may take to begin in a field. */
const FIRST_KEY_TIME = 1000;

interface Change {
  reason: string;
  /** The time at which somebody who only rests in a field is waited for no more. */
  firstKeyDue: number;
}

export class TypingWait {
  private readonly object: ManagedObject;
  private readonly name: string;
  private readonly info: AggregationBindingInfo;
  private readonly update: (reason: string, detailedReason?: string) => void;
  private timer: ReturnType<typeof setTimeout> | undefined;

  constructor(
    object: ManagedObject,
    name: string,
    info: AggregationBindingInfo,
    update: (reason: string, detailedReason?: string) => void,
  ) {
    this.object = object;
    this.name = name;
    this.info = info;
    this.update = update;
  }

  isUnderWay(): boolean {
    return this.timer !== undefined;
  }

  /** The entries have changed. What a former change was waiting for is looked at anew. */
  follow(reason: string, detailedReason?: string): void {
    clearTimeout(this.timer);
    this.timer = undefined;
    const change = { reason, firstKeyDue: performance.now() + FIRST_KEY_TIME };
    if (!detailedReason && this.takesAway(change)) {
      this.wait(change);
      return;
    }

    const moved = detailedReason ? undefined : this.findMoved();
    const isLed = !!moved && moved === (this.info.binding as ListBinding).getResolvedPath();
    if (moved && !isLed && reason === 'Change') {
      // the page may be about to lead the children after their record, for which they would have gone by then
      this.later(0, () => this.update(reason));
    } else {
      // that is no other list for them
      this.update(isLed ? 'Change' : reason, detailedReason);
    }
  }

  /** Where the list of the children is by now, if others have moved its record while somebody is at work there. */
  private findMoved(): string | undefined {
    const isInUse = holdsInput(this.info) || !!this.object._findFocusedChild?.(this.name);
    return isInUse ? entryPlaces.findMoved(this.info) : undefined;
  }

  /** Until nobody has been typing for the time of a press. */
  private wait(change: Change, hasFinished = false): void {
    this.later(PRESS_TIME, () => {
      const isTyping = this.takesAway(change);
      // what the list takes away is known once it has been read
      if (isTyping || !hasFinished || (this.info.binding as ListBinding).isReading?.()) {
        this.wait(change, !isTyping);
      } else {
        this.update(change.reason);
      }
    });
  }

  private later(time: number, act: () => void): void {
    const { binding } = this.info;
    this.timer = setTimeout(() => {
      if (this.info.binding === binding) {
        this.timer = undefined;
        act();
      }
    }, time);
  }

  /**
   * Whether somebody is typing in an entry that would go. Who asks for another order, or saves, and then goes into a
   * field is about to type there, and may not see that the rows change. Later news of others don't wait for somebody
   * who only rests there.
   */
  private takesAway(change: Change): boolean {
    const { reason } = change;
    const child = this.object._findFocusedChild?.(this.name);
    const isQuery = reason === 'Sort' || reason === 'Filter';
    const isNews = reason === 'Change' || reason === 'Refresh';
    if (!child || !(isQuery || isNews)) {
      return false;
    }
    if (child._isTypedInto?.()) {
      change.firstKeyDue = performance.now() + FIRST_KEY_TIME;
      return isQuery || this.isLost(child);
    }
    // only a service may answer long after it was asked
    const isLate = isQuery && !(this.info.binding as ListBinding).getEntries?.();
    const isDue = isLate || performance.now() < change.firstKeyDue;
    return isDue && !!child._hasEnteredField?.() && this.isLost(child);
  }

  private isLost(child: ManagedObject): boolean {
    const context = child.getBindingContext(this.info.model);
    const before = entryPlaces.getFormer(this.info);
    return !!context && !!(this.info.binding as ListBinding).hasLost?.(context, before);
  }
}

export default TypingWait;
