import type Behavior from '../interaction/Behavior.ts';
import BehaviorManager from '../interaction/BehaviorManager.ts';
import Constants from '../interaction/Constants.ts';
import type { Trigger } from '../interaction/types.ts';
import type { BaseCustomInteraction, CustomInteractionTrigger } from './BaseCustomInteraction.ts';
import type { CustomizationContext } from './BaseCustomization.ts';
import CustomInteractionGenerator, { type CheckedTrigger } from './CustomInteractionGenerator.ts';
import Events from './constants/CustomInteractionEvents.ts';
import Targets from './constants/CustomInteractionTargets.ts';

const KEYS = ['tab', 'space', 'enter', 'uparrow', 'downarrow', 'leftarrow', 'rightarrow'];

/** Gives a chart with a custom interaction a behaviour of its own, which its controller prefers. */
const CustomInteractionUtils = {
  /** It is the behaviour that the chart would run, less what the triggers prevent, plus their actions. */
  buildBehavior(interaction: BaseCustomInteraction, context: CustomizationContext): void {
    const triggers = interaction.triggers.flatMap((trigger) => checked(trigger) ?? []);
    const base =
      BehaviorManager.get(context.getBehaviorType() ?? '', null) ??
      BehaviorManager.get(Constants.BEHAVIOR.DEFAULT_BEHAVIOR_ID);
    const behavior = base.clone();

    removePrevented(behavior, triggers);
    for (const trigger of triggers) {
      for (const action of CustomInteractionGenerator.generate(trigger, interaction, context)) {
        behavior.addActionByDef(action);
      }
    }
    BehaviorManager.register(behaviorIdOf(context), behavior);
  },

  cleanBehavior(context: CustomizationContext): void {
    BehaviorManager.unregister(behaviorIdOf(context));
  },
};

function behaviorIdOf({ chartAppId, customizationsId }: CustomizationContext): string {
  return `${chartAppId}-${customizationsId}`;
}

/** Keys arrive at the element around the root, so there the root stands for all targets. */
function checked(trigger: CustomInteractionTrigger | null): CheckedTrigger | undefined {
  const event = Object.values(Events).find((name) => name === String(trigger?.event));
  if (!trigger || !event) {
    return undefined;
  }
  const targets = knownTargets(trigger.targets);

  return {
    ...trigger,
    event,
    targets: KEYS.includes(event) && targets.includes(Targets.CHART_ROOT) ? '*' : targets,
    excludeTargets: knownTargets(trigger.excludeTargets),
  };
}

function knownTargets(list: readonly string[] | undefined): string[] {
  const known: string[] = Object.values(Targets);
  return [list ?? []]
    .flat()
    .map(String)
    .filter((name) => known.includes(name));
}

function removePrevented(behavior: Behavior, triggers: CheckedTrigger[]): void {
  const preventing = triggers.filter(({ preventDefault }) => preventDefault);

  for (const [id, action] of behavior.getAllActions()) {
    const left = action.getTriggers().flatMap((own) => narrowed(own, preventing) ?? []);

    if (left.length > 0) {
      action.setTriggers(left);
    } else {
      behavior.removeActionById(id);
    }
  }
}

/** "*" takes away only what is for all targets, and a target only itself from a list that names it. */
function narrowed(own: Trigger, preventing: CheckedTrigger[]): Trigger | undefined {
  const prevented = preventing.flatMap(({ event, targets }) => (event === own.name ? targets : []));

  if (prevented.length === 0) {
    return own;
  }
  if (!own.targets || own.targets === '*') {
    return prevented.includes('*') ? undefined : own;
  }
  const targets = own.targets.filter((target) => !prevented.includes(target));
  return targets.length > 0 ? { ...own, targets } : undefined;
}

export default CustomInteractionUtils;
