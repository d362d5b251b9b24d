/**
 * What a card requires of its parts. It asks for their modules only when a manifest has such a part,
 * so it knows them by these types.
 */

import type { Control } from '../../core/Control.ts';
import type { StaticConfiguration } from '../manifest.ts';
import type { Header } from './Header.ts';
import type { NumericHeader } from './NumericHeader.ts';

/** Binding infos in the static configuration are resolved against the part; texts stay as they are. */
export interface ResolvablePart extends Control {
  getStaticConfiguration(): StaticConfiguration;
}

/** Fires "_ready", "_error" with `errorInfo`, and "press". Shows a message in its aggregation "_error". */
export type CardHeader = Header | NumericHeader;

export interface FormFieldValue {
  id: string;
  key?: string;
  value?: unknown;
}
