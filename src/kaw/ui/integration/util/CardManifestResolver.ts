/**
 * Turns a card into what the native app draws: its manifest with each part as it is shown now. How
 * the card gets its data is left out, since requests can hold secrets.
 */
import isPlainObject from '../../../base/util/isPlainObject.ts';
import type { ResolvablePart } from '../cards/parts.ts';
import type {
  CardAction,
  CardManifest,
  ConfigurationSection,
  ResolvedManifest,
  StaticConfiguration,
} from '../manifest.ts';
import type { Card } from '../widgets/Card.ts';
import BindingHelper from './BindingHelper.ts';
import BindingResolver from './BindingResolver.ts';
import { ValueSizes } from './ValueSizes.ts';
import withoutSources from './withoutSources.ts';

/** In characters. Each item can show the same long text, so that a short answer makes more than a phone holds. */
const MAX_SIZE = 20_000_000;

const CardManifestResolver = {
  /** Plain JSON that shares nothing with the card. It is complete once the card is ready. */
  resolveCard(card: Card): ResolvedManifest {
    const {
      // how the runtime runs the card, with its models and services
      'kaw.zt5': _runtime,
      'kaw.card': cardSection = {},
      ...manifest
    } = card._processing.getWrapper()?.getJson() ?? ({} as CardManifest);
    const { configuration, actions, header, content, footer, ...section } = cardSection;
    const message = card.getMessage();

    const resolved: ResolvedManifest = {
      ...withoutSources(manifest),
      'kaw.card': {
        ...withoutSources(section),
        configuration: configuration && resolveConfiguration(configuration, card),
        // those of a card that has failed may be the reason why
        actions: card.getFailure() ? undefined : resolveActions(actions, card),
        header: resolvePart(card.getCardHeader()),
        content: resolveContent(card),
        footer: resolvePart(card.getCardFooter()),
        messageStrip: message && { text: message.text, type: message.type },
      },
    };
    if (new ValueSizes().of(resolved) > MAX_SIZE) {
      throw new RangeError('The card makes too much of its data');
    }
    const text = JSON.stringify(resolved);
    const json = JSON.parse(text);
    return text.includes('"service"') ? withServiceStates(json, card) : json;
  },
};

function resolveConfiguration(section: ConfigurationSection, card: Card): StaticConfiguration {
  const { messages, ...shown } = section;
  const filters = card.getFilters().map((filter) => [filter.getKey(), resolvePart(filter)]);
  return {
    ...withoutSources(shown),
    parameters: section.parameters && withoutSources(card._processing.getProcessedParameters()),
    filters: section.filters && Object.fromEntries(filters),
  };
}

function resolveActions(actions: unknown, card: Card): unknown {
  const parsed = BindingHelper.createBindingInfos(actions, card.getBindingNamespaces());
  const path = card.getBindingContext()?.getPath();
  return BindingResolver.resolveValue({ actions: parsed }, card, path, true).actions;
}

/** A navigation service can disable the actions that it performs. Their parameters are data. */
function withServiceStates<Value>(value: Value, card: Card): Value {
  const complete = (action: CardAction) =>
    action?.service && !card.getServiceManager()?.isEnabled(action)
      ? { ...action, enabled: false }
      : action;

  const walk = (member: unknown, name?: string): unknown => {
    if (Array.isArray(member)) {
      const entries = name === 'actions' ? member.map(complete) : member;
      return entries.map((entry) => walk(entry));
    }
    return isPlainObject(member) && name !== 'parameters'
      ? Object.fromEntries(Object.entries(member).map(([key, inner]) => [key, walk(inner, key)]))
      : member;
  };
  return walk(value) as Value;
}

function resolvePart(part: ResolvablePart | null): StaticConfiguration | undefined {
  if (!part) {
    return undefined;
  }
  const { data, ...shown } = part.getStaticConfiguration();
  return BindingResolver.resolveValue(shown, part, part.getBindingContext()?.getPath(), true);
}

/** A content has resolved itself, and what came from its data must not be read as bindings again. */
function resolveContent(card: Card): StaticConfiguration | undefined {
  const message = card._errors.getMessageControl();
  if (message) {
    return { message: message.getStaticConfiguration() };
  }
  const content = card.getBaseContent();
  return content && { ...content.getStaticConfiguration(), data: undefined };
}

export default CardManifestResolver;
