/** The records of an action on its way. */
import type { Control } from '../../../core/Control.ts';
import type { Element } from '../../../core/Element.ts';
import type { Host } from '../../Host.ts';
import type { CardActionArea } from '../../library.ts';
import type { CardAction } from '../../manifest.ts';
import type { CardServiceManager } from '../../util/CardServiceManager.ts';
import type { Card } from '../../widgets/Card.ts';

export type { CardAction };
export type ActionParameters = Record<string, unknown>;

/** A card, a header or a content. */
export interface ActionOwner extends Control {
  getServiceManager?(): CardServiceManager | null | undefined;
}

export interface AttachOptions {
  area: CardActionArea;
  /** Is told when the action has been attached. */
  control: ActionOwner;
  /** Whose event fires the action; by default the owner. */
  actionControl?: Element;
  /** Only the first counts. */
  actions?: CardAction[] | null;
  /** The property of `actionControl` that shows whether the action is enabled, and its two values. */
  enabledPropertyName?: string;
  enabledPropertyValue?: unknown;
  disabledPropertyValue?: unknown;
  /** By default "press". */
  eventName?: string;
  /** Set by `attach`. */
  action?: CardAction;
}

/** The options once `attach` has completed them. */
export type Attachment = AttachOptions &
  Required<Pick<AttachOptions, 'actionControl' | 'eventName' | 'action'>>;

/** One firing of an action. */
export interface ActionSettings {
  card: Card;
  host?: Host | null;
  action: CardAction;
  /** Those of the action, resolved. */
  parameters?: ActionParameters;
  source: Element;
}
