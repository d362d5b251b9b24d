/**
 * What a card requires of its parts. It asks for their modules only when a manifest has such a part,
 * so it knows them by these types.
 */

import type { Event } from '../../base/Event.ts';
import type { EventProvider } from '../../base/EventProvider.ts';
import type { Control } from '../../core/Control.ts';
import type { JSONModel } from '../../model/json/JSONModel.ts';
import type { IconFormatter } from '../formatters/IconFormatter.ts';
import type {
  CardMenuAction,
  DataSection,
  FilterSection,
  FooterSection,
  HeaderSection,
  StaticConfiguration,
} from '../manifest.ts';
import type { CardPaginator } from '../util/CardPaginator.ts';
import type { CardServiceManager } from '../util/CardServiceManager.ts';
import type { DataProviderFactory } from '../util/DataProviderFactory.ts';
import type { Card } from '../widgets/Card.ts';
import type { CardActions } from './actions/CardActions.ts';

export type ClassOf<Instance extends EventProvider> = new (settings?: object) => Instance;

/** Binding infos in the static configuration are resolved against the part; texts stay as they are. */
export interface ResolvablePart extends Control {
  getStaticConfiguration(): StaticConfiguration;
}

interface LoadingPart {
  refreshData(): void;
  showLoadingPlaceholders(): void;
  hideLoadingPlaceholders(): void;
}

/** Fires "_ready", "_error" with `errorInfo`, and "press". Shows a message in its aggregation "_error". */
export interface CardHeader extends ResolvablePart, LoadingPart {
  isReady(): boolean;
  setCard(card: Card): unknown;
  setServiceManager(serviceManager: CardServiceManager | undefined): unknown;
  getServiceManager(): CardServiceManager | undefined;
  setDataProviderFactory(factory: DataProviderFactory | undefined): unknown;
  /** The header destroys them with itself. */
  setActions(actions: CardActions): unknown;
  _setDataConfiguration(section: DataSection | undefined): void;
  setToolbar(toolbar: Control | null): unknown;
  getInteractive(): boolean;
  setFocusable(focusable: boolean): unknown;
  getTitleId(): string;
}

export interface HeaderClass {
  /** The section holds binding infos, except for its data. */
  create(
    id: string,
    section: HeaderSection,
    toolbar: CardToolbar,
    iconFormatter: IconFormatter | undefined,
  ): CardHeader;
}

/** The menu of the header. The card's action definitions live in its "actionDefinitions". */
export interface CardToolbar extends Control {
  /** The actions of host and extension that the menu has been built from. */
  _aActions: CardMenuAction[];
  setCard(card: Card): unknown;
  initializeContent(card: Card): void;
}

export interface CardFooter extends ResolvablePart {
  setDetectVisibility(detects: boolean): unknown;
  onDataChanged(): void;
}

export interface FooterClass {
  create(settings: {
    card: Card;
    configuration: FooterSection | undefined;
    paginator: CardPaginator | undefined;
    showCloseButton: boolean;
    detectVisibility: boolean;
  }): CardFooter | null | undefined;
}

export interface CardFilter extends ResolvablePart {
  getKey(): string;
  setValueFromOutside(value: unknown): void;
  writeValueToConfiguration(section: FilterSection): void;
}

/** Fires "_filterBarDataReady", never before its factory has returned. */
export interface CardFilterBar extends Control, LoadingPart {
  _getFilters(): CardFilter[];
}

export type FilterChange = Event<{ key: string; value: unknown }>;

export type FilterBarFactoryClass = new (
  card: Card,
) => {
  create(
    filters: Record<string, FilterSection>,
    model: JSONModel,
    onChange: (event: FilterChange) => void,
  ): CardFilterBar | null | undefined;
};

/** Fires "afterOpen" and "afterClose". */
export interface CardDialog extends Control {
  open(): unknown;
  close(): unknown;
}

export interface FormFieldValue {
  id: string;
  key?: string;
  value?: unknown;
}

export interface OverflowHandler {
  attach(): void;
  destroy(): void;
}
