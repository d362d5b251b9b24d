/**
 * The forms that all cards are sending. Who leaves a card and opens it again at once would find the former values there,
 * and send them over what is being saved. So the new card asks for its data only once that is answered.
 */
import deepEqual from '../../../../base/util/deepEqual.ts';
import isEmptyObject from '../../../../base/util/isEmptyObject.ts';
import idOf from '../../../model/idOf.ts';
import type { Card } from '../Card.ts';

interface Save {
  sender: Card;
  subject: unknown;
  answered: Promise<void>;
}

/** In milliseconds. A save that hangs keeps nobody from the form for longer. */
const MAX_WAIT = 10_000;

const saves = new Set<Save>();

const savesUnderWay = {
  /** The promise ends with the server's answer, and never fails. */
  add(sender: Card, answered: Promise<void>): void {
    const save = { sender, subject: subjectOf(sender), answered };
    saves.add(save);
    answered.then(() => saves.delete(save));
  },

  /** Until those are answered that other cards have sent for the card's record; nothing where there are none. */
  whenAnswered(card: Card): Promise<unknown> | undefined {
    const others = [...saves].filter(({ sender }) => sender !== card);
    const subject = others.length > 0 && subjectOf(card);
    const awaited = others.filter((save) => deepEqual(save.subject, subject, 100));
    if (awaited.length === 0) {
      return undefined;
    }
    let timer: ReturnType<typeof setTimeout>;
    const expiry = new Promise((resolve) => {
      timer = setTimeout(resolve, MAX_WAIT);
    });
    const answers = Promise.all(awaited.map(({ answered }) => answered));
    return Promise.race([answers, expiry]).finally(() => clearTimeout(timer));
  },
};

export default savesUnderWay;

/**
 * Several manifests can show the same record. A card without parameters has none but that of its manifest, whose URL can
 * be one of the card's own.
 */
function subjectOf(card: Card): unknown {
  const parameters = card.getParameters();
  const manifest = () => card._processing.getWrapper()?.getRawJson();
  return idOf(parameters) ?? (isEmptyObject(parameters) ? manifest() : parameters);
}
