/** How one page takes the place of another. Each transition is a list of classes that the theme animates. */
import type { Control } from '../../ui/core/Control.ts';
import type { NavContainer } from '../NavContainer.ts';

export interface Move {
  container: NavContainer;
  from: Control;
  to: Control;
  isBack: boolean;
}

/** Style classes while the transition runs. */
interface Look {
  /** On the page that comes in, a step before the others. */
  ready?: string;
  incoming: string;
  outgoing: string;
}

interface Transition {
  forward: Look;
  back: Look;
  container?: string;
  endEvent: 'animationend' | 'transitionend';
  /** Ends with that property of the page that comes in, and not with both pages. */
  endsWith?: string;
  /** Going back plays the animations backwards. */
  reverses?: boolean;
  /** Milliseconds after which it counts as ended, whatever the pages have reported. */
  longest: number;
}

const HIDDEN = 'kawMNavItemHidden';
/** Milliseconds in which the page that comes in takes its starting place. */
const STEP_DELAY = 60;

const FADING = {
  ready: 'kawMNavItemTransparent',
  incoming: 'kawMNavItemFading kawMNavItemOpaque',
  outgoing: 'kawMNavItemFading kawMNavItemTransparent',
};

const TRANSITIONS: Record<string, Transition | undefined> = {
  slide: {
    forward: {
      incoming: 'kawMNavItemSlideRightToCenter',
      outgoing: 'kawMNavItemSlideCenterToLeft',
    },
    back: { incoming: 'kawMNavItemSlideCenterToLeft', outgoing: 'kawMNavItemSlideRightToCenter' },
    endEvent: 'animationend',
    reverses: true,
    longest: 400,
  },
  fade: {
    forward: FADING,
    back: FADING,
    endEvent: 'transitionend',
    endsWith: 'opacity',
    longest: 500,
  },
  flip: {
    forward: flip('Next', 'Previous'),
    back: flip('Previous', 'Next'),
    container: 'kawMNavFlip',
    endEvent: 'transitionend',
    longest: 600,
  },
  door: {
    forward: door('In', 'Next', 'Previous'),
    back: door('Out', 'Previous', 'Next'),
    container: 'kawMNavDoor',
    endEvent: 'animationend',
    longest: 1000,
  },
};

const transitions = {
  HIDDEN,

  /** Any other name, as "show", switches at once. */
  isAnimated(name: string): boolean {
    return Object.hasOwn(TRANSITIONS, name);
  },

  /** Calls `done` once. The function that is answered ends the transition without that. */
  run(name: string, move: Move, done: () => void): () => void {
    const { container, from, to, isBack } = move;
    const transition = TRANSITIONS[name]!;
    const { ready = '', incoming, outgoing } = isBack ? transition.back : transition.forward;
    const elements = [from.getDomRef(), to.getDomRef()];
    const pending = new Set<EventTarget | null>(transition.endsWith ? elements.slice(1) : elements);
    let timer: number | undefined;

    const setDirection = (direction: string) => {
      for (const element of transition.reverses ? elements : []) {
        element?.style.setProperty('animation-direction', direction);
      }
    };
    const prepare = () => {
      container.addStyleClass(transition.container ?? '');
      to.addStyleClass(ready).removeStyleClass(HIDDEN);
    };
    const start = () => {
      for (const element of elements) {
        element?.addEventListener(transition.endEvent, onEnd);
      }
      setDirection(isBack ? 'reverse' : 'normal');
      to.removeStyleClass(ready).addStyleClass(incoming);
      from.addStyleClass(outgoing);
      timer = window.setTimeout(finish, transition.longest);
    };
    const onEnd = (event: Event) => {
      const counts =
        !transition.endsWith || (event as TransitionEvent).propertyName === transition.endsWith;
      if (counts && pending.delete(event.target) && pending.size === 0) {
        finish();
      }
    };
    const stop = () => {
      window.clearTimeout(timer);
      for (const element of elements) {
        element?.removeEventListener(transition.endEvent, onEnd);
      }
      setDirection('');
      container.removeStyleClass(transition.container ?? '');
      to.removeStyleClass(`${ready} ${incoming}`);
      from.removeStyleClass(outgoing);
    };
    const finish = () => {
      stop();
      done();
    };

    if (ready) {
      timer = window.setTimeout(() => {
        prepare();
        timer = window.setTimeout(start, STEP_DELAY);
      }, 0);
    } else {
      prepare();
      start();
    }
    return stop;
  },
};

function flip(coming: string, going: string): Look {
  return {
    ready: `kawMNavItemFlip${coming}`,
    incoming: 'kawMNavItemFlipping',
    outgoing: `kawMNavItemFlipping kawMNavItemFlip${going}`,
  };
}

function door(way: string, coming: string, going: string): Look {
  return {
    ready: `kawMNavItemDoor${way}${coming}`,
    incoming: `kawMNavItemDooring kawMNavItemDoor${way}${coming}`,
    outgoing: `kawMNavItemDooring kawMNavItemDoor${way}${going}`,
  };
}

export default transitions;
