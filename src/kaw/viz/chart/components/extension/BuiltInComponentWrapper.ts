/*
 * Looks up the wrapper class for a component by the name that the component reports, and creates
 * it with the component and the event source; a name outside the table gives undefined instead of
 * an error.
 */
import type BaseComponent from '../BaseComponent.ts';
import type { BaseWrapper, EventSource } from './componentWrapper/BaseWrapper.ts';
import LegendWrapper from './componentWrapper/LegendWrapper.ts';
import TitleWrapper from './componentWrapper/TitleWrapper.ts';

const WRAPPERS = new Map<
  string,
  new (
    component: BaseComponent,
    source: EventSource,
  ) => BaseWrapper
>([
  ['title', TitleWrapper],
  ['legendGroup', LegendWrapper],
]);

const BuiltInComponentWrapper = {
  /** Nothing for a component that extension charts may not reach. */
  createWrapper(component: BaseComponent, source: EventSource): BaseWrapper | undefined {
    const Wrapper = WRAPPERS.get(component.getName());
    return Wrapper && new Wrapper(component, source);
  },
};

export default BuiltInComponentWrapper;
