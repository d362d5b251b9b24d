/** How a control behaves in an overflow toolbar. */
import type { Control } from '../../ui/core/Control.ts';

/** What a control that implements `kaw.m.IOverflowToolbarContent` says about itself. */
export interface OverflowToolbarConfig {
  canOverflow?: boolean;
  /** Events after which the overflow area closes. */
  autoCloseEvents?: string[];
  /** Changes of these start no new layout. */
  propsUnrelatedToSize?: string[];
  /** Events that start a new layout. */
  invalidationEvents?: string[];
  onBeforeEnterOverflow?(control: Control): void;
  onAfterExitOverflow?(control: Control): void;
}

/** The same with nothing left out, as the toolbar and its overflow area use it. */
export interface ControlConfig {
  canOverflow: boolean;
  listenForEvents: string[];
  noInvalidationProps: string[];
  invalidationEvents: string[];
  preProcess?(control: Control): void;
  postProcess?(control: Control): void;
}
