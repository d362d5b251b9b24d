import UADetector from './UADetector.ts';

type Move = Pick<PointerEvent, 'pointerType'>;

const MOVES = ['pointerdown', 'pointermove'];

let latest: string | undefined;

/** What the user works with at present: many devices have both a mouse and a screen to touch. */
const pointerInUse = {
  /** Until something has moved on a chart, and for a pen, the kind of device tells. */
  isFinger(): boolean {
    return latest ? latest === 'touch' : UADetector.isMobile();
  },

  /** Notes what moves on an element, before anybody there hears of it as mouse or touch. Answers the end. */
  follow(element: Element): () => void {
    for (const type of MOVES) {
      element.addEventListener(type, note, true);
    }
    return () => {
      for (const type of MOVES) {
        element.removeEventListener(type, note, true);
      }
    };
  },
};

function note(event: Event): void {
  const { pointerType } = event as Event & Move;
  latest = pointerType === 'pen' ? undefined : pointerType;
}

export default pointerInUse;
