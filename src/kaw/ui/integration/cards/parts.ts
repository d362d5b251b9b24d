/**
 * What a card requires of its parts. It asks for their modules only when a manifest has such a part,
 * so it knows them by these types.
 */

import type { Event } from '../../base/Event.ts';
import type { Control } from '../../core/Control.ts';
import type { JSONModel } from '../../model/json/JSONModel.ts';
import type { FilterSection, StaticConfiguration } from '../manifest.ts';
import type { Card } from '../widgets/Card.ts';
import type { Header } from './Header.ts';
import type { NumericHeader } from './NumericHeader.ts';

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
export type CardHeader = Header | NumericHeader;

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

export interface FormFieldValue {
  id: string;
  key?: string;
  value?: unknown;
}
