import type { VizFrame } from '../api/VizFrame.ts';
import { Event } from '../common/events/Event.ts';

/** Begins and ends each drawing of a frame's chart. */
export class VizFrameEvent extends Event<VizFrame, undefined> {
  static readonly BEFORE_RENDER = 'beforeRender';
  static readonly AFTER_RENDER = 'afterRender';
}

export default VizFrameEvent;
