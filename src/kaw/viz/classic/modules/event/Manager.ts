/*
 * Holds one component reference and forwards listeners and gesture detectors to it. A component
 * has to be set first: before that, and again after `destroy`, registrations are dropped without
 * an error, and none is replayed for a component that is set later.
 */
import type { Listener } from '../../../framework/common/util/EventDispatch.ts';
import type { TouchListener } from '../../mvc/FrameInput.ts';
import type UIComponent from '../../mvc/UIComponent.ts';

/** Through it the modules of a chart reach the chart's top component. */
export interface EventManager {
  UIComponent(): UIComponent | null;
  UIComponent(component: UIComponent): EventManager;
  on(type: string, listener: Listener): EventManager;
  addGestureDetector(detector?: TouchListener): EventManager | undefined;
  destroy(): void;
}

function Manager(): EventManager {
  let component: UIComponent | null = null;

  const manager: EventManager = {
    UIComponent: ((...given: [UIComponent?]) => {
      // Counting the arguments instead of testing the value makes a call with an explicit null or
      // undefined a write, which clears the reference.
      if (given.length === 0) {
        return component;
      }
      component = given[0]!;
      return manager;
    }) as EventManager['UIComponent'],

    on(type: string, listener: Listener): EventManager {
      component?.on(type, listener);
      return manager;
    },

    addGestureDetector(detector?: TouchListener): EventManager | undefined {
      if (!detector) {
        return undefined;
      }
      component?.addGestureDetector(detector);
      return manager;
    },

    destroy(): void {
      component = null;
    },
  };
  return manager;
}

export default Manager;
