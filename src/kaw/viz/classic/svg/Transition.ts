import type { DrawnElement, Value } from '../../framework/common/svg/Selection.ts';
import type { Given } from './groups.ts';
import type { Way } from './interpolate.ts';
import interpolate from './interpolate.ts';
import type { Step } from './Motion.ts';
import Motion from './Motion.ts';
import valueFor from './valueFor.ts';

/** A node with what callbacks are told of it. */
export interface Member<E, D> {
  node: E;
  datum: D;
  index: number;
  group: number;
}

type Moving<E, D> = Member<E, D> & { motion: Motion };

/**
 * Takes the nodes of a selection to new attributes and styles. A target is worked out at once, the
 * value from which it starts when the transition does.
 */
export class Transition<E extends DrawnElement = DrawnElement, D = unknown> {
  private readonly _members: Moving<E, D>[];

  /** Starts on the next turn, or for each node when its part in the transition before has ended. */
  constructor(members: readonly Member<E, D>[], before?: Transition<E, D>) {
    this._members = members.map((member) => ({ ...member, motion: new Motion(member.node) }));

    this._members.forEach(({ motion }, position) => {
      if (before) {
        before._members[position].motion.onOver.push((isComplete) =>
          isComplete ? motion.begin() : motion.end(false),
        );
      } else {
        motion.begin();
      }
    });
  }

  /** In milliseconds; none unless it is set. */
  delay(value: Given<E, D, number>): this {
    return this._each(value, ({ motion }, delay) => {
      motion.delay = delay;
    });
  }

  /** In milliseconds; 250 unless it is set. */
  duration(value: Given<E, D, number>): this {
    return this._each(value, ({ motion }, duration) => {
      motion.duration = duration;
    });
  }

  /** How far the nodes have come when a fraction of the time is over. */
  ease(curve: (time: number) => number): this {
    for (const { motion } of this._members) {
      motion.ease = curve;
    }
    return this;
  }

  attr(name: string, value: Given<E, D, Value>): this {
    return this._each(value, ({ node, motion }, target) => {
      motion.tweens.push(() => {
        const way = wayTo(target, node.getAttribute(name), name === 'transform');
        return way
          ? (progress) => node.setAttribute(name, way(progress))
          : () => node.removeAttribute(name);
      });
    });
  }

  /** The way of an attribute that does not run straight, such as the path of a sector. */
  attrTween(name: string, make: (member: Member<E, D>) => Way<string | number>): this {
    return this.tween((member) => {
      const way = make(member);
      return (progress) => member.node.setAttribute(name, String(way(progress)));
    });
  }

  style(name: string, value: Given<E, D, Value>): this {
    return this._each(value, ({ node, motion }, target) => {
      motion.tweens.push(() => {
        const way = wayTo(target, getComputedStyle(node).getPropertyValue(name));
        return way
          ? (progress) => node.style.setProperty(name, way(progress))
          : () => node.style.removeProperty(name);
      });
    });
  }

  /** `make` is called when a node starts; what it answers is called at every frame. */
  tween(make: (member: Member<E, D>) => Step): this {
    for (const member of this._members) {
      member.motion.tweens.push(() => make(member));
    }
    return this;
  }

  /** Listens to each node. A node that is taken over by a later transition has no "end". */
  on(type: 'start' | 'end' | 'interrupt', listener: (member: Member<E, D>) => void): this {
    for (const member of this._members) {
      if (type === 'start') {
        member.motion.onStart.push(() => listener(member));
      } else {
        member.motion.onOver.push((isComplete) => {
          if (isComplete === (type === 'end')) {
            listener(member);
          }
        });
      }
    }
    return this;
  }

  /**
   * Called once, when no node is under way any more: at once if there are none. The flag tells
   * whether all have reached their targets.
   */
  done(listener: (isComplete: boolean) => void): this {
    let left = this._members.length;
    let areComplete = true;

    if (left === 0) {
      listener(true);
    }
    for (const { motion } of this._members) {
      motion.onOver.push((isComplete) => {
        areComplete &&= isComplete;
        left -= 1;
        if (left === 0) {
          listener(areComplete);
        }
      });
    }
    return this;
  }

  /** Takes each node out of the document when it has ended. */
  remove(): this {
    return this.on('end', ({ node }) => node.remove());
  }

  /** One that follows this one. */
  transition(): Transition<E, D> {
    return new Transition(this._members, this);
  }

  private _each<V>(value: Given<E, D, V>, work: (member: Moving<E, D>, value: V) => void): this {
    for (const member of this._members) {
      const { node, datum, index, group } = member;
      work(member, valueFor(value, datum, index, group, node));
    }
    return this;
  }
}

/**
 * None when the target is that there is no value. A node without a value of its own is there at once, as
 * is one whose target is a reference. The last step gives the very text of the target.
 */
function wayTo(target: Value, from: string | null, isTransform = false): Way<string> | undefined {
  if (target === null || target === undefined) {
    return undefined;
  }
  const text = String(target);
  const start = from && !text.startsWith('url(') ? from : text;
  const way = isTransform
    ? interpolate.transforms(from ?? '', text)
    : interpolate.values(start, text);

  return (progress) => (progress === 1 ? text : way(progress));
}

export default Transition;
