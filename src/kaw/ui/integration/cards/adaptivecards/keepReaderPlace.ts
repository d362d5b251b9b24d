import type { AdaptiveCard } from 'adaptivecards';
import RenderingScheduler from '../../../core/RenderingScheduler.ts';
import PageGeometry from '../../../dom/PageGeometry.ts';
import reading from '../../../dom/reading.ts';

/**
 * To be called before a card gives way to another, which the answer takes once that is in its place. Whoever works
 * further down in a list stays at the same entries when others have come or gone above: else the next press would meet
 * a neighbour.
 */
function keepReaderPlace(card: AdaptiveCard): (next: AdaptiveCard) => void {
  const area = reading.findArea(card.renderedElement ?? null);
  if (!area) {
    return () => {};
  }
  const { scroller, start, end } = area;
  const seen = Array.from(landmarksOf(card), ([name, element]) => {
    const { y: top, height } = element ? PageGeometry.boxOf(element) : { y: end, height: 0 };
    return { name, top, bottom: top + height };
  })
    .filter(({ top, bottom }) => top < end && bottom > start)
    .sort((one, other) => one.top - other.top);

  return (next) => {
    const landmarks = landmarksOf(next);
    const move = reading.findMove(seen, ({ name }) => landmarks.get(name));
    if (!move) {
      return;
    }
    const place = scroller.scrollTop + move;
    scroller.scrollTop = place;
    // near the end of a page, what has come needs room, which a card that is loading has only once that ends
    if (place - scroller.scrollTop >= 1) {
      RenderingScheduler.addPostrenderingTask(() => (scroller.scrollTop = place));
    }
  };
}

export default keepReaderPlace;

/** Inputs by their ids, and buttons by what they do. None can be found again where another one is or does the same. */
function landmarksOf(card: AdaptiveCard): Map<string, HTMLElement | undefined> {
  const inputs = card.getAllInputs(false).map((input) => [input.id ?? '', input] as const);
  // the renderer gives the actions that stand in the body of the card twice
  const buttons = Array.from(
    new Set(card.getAllActions()),
    (action) => [JSON.stringify(action.toJSON()), action] as const,
  );
  const landmarks = new Map<string, HTMLElement | undefined>();
  for (const [name, { renderedElement }] of [...inputs, ...buttons]) {
    landmarks.set(name, landmarks.has(name) ? undefined : renderedElement);
  }
  return landmarks;
}
