import type { ModuleWith } from '../contract.ts';
import type { Movement } from './BasePlot.ts';

/** In milliseconds, after which a module that keeps silent counts as drawn. */
const PATIENCE = 5040;

/** Waits for the next "initialized" of a module. Ask before it is drawn, and stop when it no longer matters. */
function whenDrawn(module: ModuleWith<'dispatch'>): Movement & { stop(): void } {
  let isOver = false;
  let tell: (() => void) | undefined;
  const end = () => {
    clearTimeout(timer);
    isOver = true;
    tell?.();
  };
  const timer = setTimeout(end, PATIENCE);

  module.dispatch().on('initialized.whenDrawn', end);
  return {
    done(listener) {
      if (isOver) {
        listener();
      } else {
        tell = listener;
      }
    },
    stop: () => clearTimeout(timer),
  };
}

export default whenDrawn;
