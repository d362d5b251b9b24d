import type { Control } from '../ui/core/Control.ts';
import type { CardAction } from '../ui/integration/manifest.ts';
import type { CardInfo } from './CardInfo.ts';

/**
 * The actions at a path of the resolved manifest, and the control that they belong to. The path leads
 * to whatever has `actions`, or to that list itself.
 */
function getActions(
  { card, resolvedManifest }: CardInfo,
  actionPath: string,
): { actions: CardAction[]; control: Control } | undefined {
  const steps = actionPath.split('/').filter(Boolean);
  const path = steps.at(-1) === 'actions' ? steps : [...steps, 'actions'];
  const actions = path.reduce(getMember, resolvedManifest);
  if (!card || !Array.isArray(actions) || actions.length === 0) {
    return undefined;
  }

  const section = steps[1];
  const part =
    section === 'header'
      ? card.getCardHeader()
      : section === 'footer'
        ? card.getCardFooter()
        : card.getCardContent();
  return { actions, control: part ?? card };
}

export default getActions;

function getMember(owner: unknown, name: string): unknown {
  return typeof owner === 'object' && owner && Object.hasOwn(owner, name)
    ? Reflect.get(owner, name)
    : undefined;
}
