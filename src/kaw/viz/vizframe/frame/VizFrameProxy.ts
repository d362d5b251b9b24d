/*
 * Passes a control's calls on to its frame, those for data, type and feeding zone through
 * `guarded`. Adding and removing listeners is not guarded and can throw once the frame is
 * destroyed.
 */
import type { Listener } from '../../framework/common/util/EventDispatch.ts';
import type { VizFrame } from '../api/VizFrame.ts';

/** A frame as its optional controls see it: what fails answers null. */
export class VizFrameProxy {
  private readonly _frame: VizFrame;

  constructor(frame: VizFrame) {
    this._frame = frame;
  }

  dataset(data?: unknown): unknown {
    return guarded(() => this._frame.data(data));
  }

  vizType(type?: string): unknown {
    return guarded(() => this._frame.type(type));
  }

  feedingZone(): unknown {
    return guarded(() => this._frame.feedingZone());
  }

  addEventListener(name: string, listener: Listener): void {
    this._frame.on(name, listener);
  }

  removeEventListener(name: string): void {
    this._frame.off(name);
  }
}

export default VizFrameProxy;

/**
 * Null may thus mean that no chart exists yet: `feedingZone` throws in the frame then.
 */
function guarded(call: () => unknown): unknown {
  try {
    return call();
  } catch {
    return null;
  }
}
