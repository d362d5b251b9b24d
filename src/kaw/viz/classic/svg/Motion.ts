import Log from '../../../base/Log.ts';

/** What happens at a frame, with 0 at the start and 1 at the end. */
export type Step = (progress: number) => void;

const FRAME = 17;

/** The motions that wait or run, by element, in the order in which they were begun. */
const current = new Map<Element, Motion[]>();
let timer: ReturnType<typeof setTimeout> | undefined;

/**
 * One element's part in a transition. When it starts, the element's earlier ones are over, also those
 * that still wait. One timer serves all motions.
 */
export class Motion {
  readonly element: Element;
  /** In milliseconds, counted from when it was begun. */
  delay = 0;
  duration = 250;
  /** Cubic in and out. */
  ease = (time: number): number => (time < 0.5 ? 4 * time ** 3 : 1 - 4 * (1 - time) ** 3);

  /** Each is called when the motion starts, and answers what happens at every frame. */
  readonly tweens: (() => Step)[] = [];
  readonly onStart: (() => void)[] = [];
  /** They are told whether the motion came to its end; otherwise it was interrupted. */
  readonly onOver: ((isComplete: boolean) => void)[] = [];

  private _begun = 0;
  private _steps?: Step[];
  private _isOver = false;

  constructor(element: Element) {
    this.element = element;
  }

  /** Ends the motions of the elements and of all in them where they are, so that no timer is left. */
  static interrupt(elements: ReadonlySet<Element>): void {
    for (const [element, motions] of [...current]) {
      let holder: Element | null = element;
      while (holder && !elements.has(holder)) {
        holder = holder.parentElement;
      }
      if (holder) {
        endAll(motions);
      }
    }
  }

  /** Takes all elements to where they are going, at once. */
  static finish(): void {
    // those that follow others have their turn after them
    for (let turn = 0; current.size > 0 && turn < 10; turn++) {
      advanceAll(Number.POSITIVE_INFINITY);
    }
  }

  begin(): void {
    if (current.size === 0) {
      timer = setTimeout(drawFrame);
    }
    this._begun = Date.now();
    current.set(this.element, [...(current.get(this.element) ?? []), this]);
  }

  advance(now: number): void {
    const elapsed = now - this._begun - this.delay;
    if (this._isOver || elapsed < 0) {
      return;
    }

    const time = this.duration > 0 ? Math.min(elapsed / this.duration, 1) : 1;
    const progress = time === 1 ? 1 : this.ease(time);
    this._steps ??= this._start();
    for (const step of this._steps) {
      step(progress);
    }
    if (time === 1) {
      this.end(true);
    }
  }

  end(isComplete: boolean): void {
    if (this._isOver) {
      return;
    }
    this._isOver = true;

    const others = current.get(this.element)?.filter((motion) => motion !== this) ?? [];
    if (others.length > 0) {
      current.set(this.element, others);
    } else {
      current.delete(this.element);
    }
    if (current.size === 0) {
      clearTimeout(timer);
    }
    for (const listener of this.onOver) {
      listener(isComplete);
    }
  }

  private _start(): Step[] {
    const motions = current.get(this.element)!;
    endAll(motions.slice(0, motions.indexOf(this)));

    for (const listener of this.onStart) {
      listener();
    }
    return this.tweens.map((tween) => tween());
  }
}

function endAll(motions: readonly Motion[]): void {
  for (const motion of motions) {
    motion.end(false);
  }
}

/** The last motion that ends stops the timer. */
function drawFrame(): void {
  timer = setTimeout(drawFrame, FRAME);
  advanceAll(Date.now());
}

/** A motion that fails ends, and costs the others nothing. */
function advanceAll(now: number): void {
  for (const motion of [...current.values()].flat()) {
    try {
      motion.advance(now);
    } catch (error) {
      Log.error('A transition failed', error as Error, 'kaw.viz.classic.svg.Motion');
      motion.end(false);
    }
  }
}

export default Motion;
