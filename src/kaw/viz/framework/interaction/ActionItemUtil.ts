import ObjectUtils from '../common/util/ObjectUtils.ts';
import type Behavior from './Behavior.ts';
import ClassActionItem from './ClassActionItem.ts';
import toTrigger from './toTrigger.ts';
import type { ClassDefinition } from './types.ts';

/** Turns the definitions of the type "class" into actions. What is wrong with one is thrown as a text. */
const ActionItemUtil = {
  requiredCheck<T>(keys: readonly (keyof T & string)[], record: T): void {
    const missing = keys.find((key) => record[key] === null || record[key] === undefined);
    if (missing) {
      throw `${missing} must be defined.`;
    }
  },

  validConfig(definition: ClassDefinition): void {
    ActionItemUtil.requiredCheck(['id', 'handler', 'triggerEvent'], definition);
    if (!Array.isArray(definition.triggerEvent)) {
      throw 'triggerEvent must be an array.';
    }
    for (const entry of definition.triggerEvent) {
      ActionItemUtil.requiredCheck(['name', 'method'], entry);
    }
  },

  /** Later changes of the definition do not reach the action. */
  createActionItems(behavior: Behavior, definition: ClassDefinition): void {
    ActionItemUtil.validConfig(definition);

    const { triggerEvent, supportedChartTypes } = definition;
    const triggers = triggerEvent.map((entry) => ({
      method: entry.method,
      ...toTrigger(
        ObjectUtils.clone({
          ...entry,
          supportedChartTypes: entry.supportedChartTypes ?? supportedChartTypes,
        }),
      ),
    }));
    behavior.addAction(definition.id, new ClassActionItem(definition.handler, triggers));
  },
};

export default ActionItemUtil;
