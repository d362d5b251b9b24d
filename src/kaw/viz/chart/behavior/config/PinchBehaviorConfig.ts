/*
 * Binds drag events to PanBehaviorHandler and pinch events to PinchBehaviorHandler, as two
 * separate definitions in one table. The entries pair an event name with the handler method that
 * answers it, and name no targets or chart types. The end of a pinch runs the same method as its
 * moves, whereas a pan has a method of its own for the end.
 */
import classDefinition from '../../../framework/interaction/classDefinition.ts';
import type { BehaviorTable } from '../../../framework/interaction/types.ts';
import PanBehaviorHandler from './handler/PanBehaviorHandler.ts';
import PinchBehaviorHandler from './handler/PinchBehaviorHandler.ts';

/** Fingers on the plot: one moves it, two zoom it. */
const PinchBehaviorConfig: BehaviorTable = [
  classDefinition({
    id: 'panBehaviorDefinition',
    handler: PanBehaviorHandler,
    triggerEvent: [
      { name: 'down', method: 'down' },
      { name: 'dragstart', method: 'panStart' },
      { name: 'dragmove', method: 'panMove' },
      { name: 'dragend', method: 'panEnd' },
    ],
  }),
  classDefinition({
    id: 'pinchBehaviorDefinition',
    handler: PinchBehaviorHandler,
    triggerEvent: [
      { name: 'pinchstart', method: 'pinchStart' },
      { name: 'pinchmove', method: 'pinchMove' },
      { name: 'pinchend', method: 'pinchMove' },
      { name: 'touchchange', method: 'touchChange' },
    ],
  }),
];

export default PinchBehaviorConfig;
