/** A card as extensions and designtime modules see it. */
import type { ActionDefinition } from '../../ActionDefinition.ts';
import type { Card } from '../Card.ts';

const OPERATIONS = [
  'getId',
  'getDomRef',
  'setVisible',
  'getParameters',
  'getCombinedParameters',
  'getManifestEntry',
  'resolveDestination',
  'request',
  'refresh',
  'refreshData',
  'showMessage',
  'getBaseUrl',
  'getRuntimeUrl',
  'getTranslatedText',
  'getModel',
  'triggerAction',
  'addActionDefinition',
  'removeActionDefinition',
  'insertActionDefinition',
  'getActionDefinition',
  'indexOfActionDefinition',
  'destroyActionDefinition',
  'showLoadingPlaceholders',
  'hideLoadingPlaceholders',
  'showCard',
  'hide',
  'getOpener',
  'validateControls',
  'showBlockingMessage',
  'hideBlockingMessage',
  'getBlockingMessage',
] as const;

export type LimitedCardInterface = Pick<Card, (typeof OPERATIONS)[number]>;

/** Those who add entries to the menu come with a manifest, so their entries are noted to go with it. */
function limitedInterface(card: Card, guestEntries: Set<ActionDefinition>): LimitedCardInterface {
  const forwarders = OPERATIONS.map((name) => [
    name,
    (...args: unknown[]) => {
      if (name === 'addActionDefinition' || name === 'insertActionDefinition') {
        guestEntries.add(args[0] as ActionDefinition);
      }
      return Reflect.apply(card[name], card, args);
    },
  ]);
  return Object.fromEntries(forwarders);
}

export default limitedInterface;
