import type UIComponent from '../../mvc/UIComponent.ts';

/** Through it the modules of a chart reach the chart's top component. */
export interface EventManager {
  UIComponent(): UIComponent | null;
  UIComponent(component: UIComponent): EventManager;
  on(type: string, listener: (...args: any[]) => unknown): EventManager;
  addGestureDetector(detector?: object): EventManager | undefined;
  destroy(): void;
}

function Manager(): EventManager {
  let component: UIComponent | null = null;

  const manager: EventManager = {
    UIComponent: ((...given: [UIComponent?]) => {
      if (given.length === 0) {
        return component;
      }
      component = given[0]!;
      return manager;
    }) as EventManager['UIComponent'],

    on(type: string, listener: (...args: any[]) => unknown): EventManager {
      component?.on(type, listener);
      return manager;
    },

    addGestureDetector(detector?: object): EventManager | undefined {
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
