/*
 * Bundles the application's actions into one behaviour of the chart's manager. Each trigger
 * carries the id of its action as key, and when it fires the logic uses that key to run the action
 * with the interaction. The triggers are collected once per call, so actions added later are heard
 * only after another call, which replaces the earlier registration.
 */
import type { Trigger as ActionTrigger } from '../../../../framework/interaction/types.ts';
import type BehaviorManager from '../../../behaviors/BehaviorManager.ts';
import type { InputEvent, InputName, Trigger } from '../../../behaviors/contract.ts';
import plugins from '../../../behaviors/plugin/BehaviorManager.ts';
import Constants from '../../../util/Constants.ts';
import type Interaction from './Interaction.ts';

const NAME = 'plugin';
const ANY = '.*';

/** Has a chart run the actions of the application's default behaviour, as they are now. */
function registerPlugin(
  manager: BehaviorManager,
  interaction: Interaction,
  chartType: string,
): void {
  const behavior = plugins.get(Constants.BEHAVIOR.DEFAULT_BEHAVIOR_ID);
  const triggers = [...behavior.getAllActions()].flatMap(([id, action]): [string, Trigger][] => {
    const trigger = action.getTrigger();
    // An action that names no chart types is left out; to run everywhere it has to name "*".
    const isMeant = namesOf(trigger?.supportedChartTypes).some((type) =>
      ['*', chartType].includes(type),
    );
    return trigger && isMeant ? [[id, toTrigger(id, trigger)]] : [];
  });

  manager.removeBehavior(NAME);
  manager.registerNewBehavior({
    name: NAME,
    triggers: Object.fromEntries(triggers),
    logic: (event: InputEvent, { key }) => behavior.trigger(key, event, interaction),
    rootNode: interaction._rootNode,
  });
}

/** The action's id is the key. Targets are whole class names. */
function toTrigger(key: string, { name, targets }: ActionTrigger): Trigger {
  // Targets "bar" and "line" give a pattern that finds "bar" in the class "mark bar" but not in
  // "bars".
  const target = targets === '*' ? ANY : `(^|\\s)(${namesOf(targets).join('|')})(\\s|$)`;
  return { event: name as InputName, target, key };
}

function namesOf(names: string | readonly string[] | null | undefined): readonly string[] {
  return [names ?? []].flat();
}

export default registerPlugin;
