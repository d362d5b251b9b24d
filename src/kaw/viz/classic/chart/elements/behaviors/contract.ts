import type { PropertyTree } from '../../../../framework/core/options.ts';
import type { Trigger } from '../../../behaviors/contract.ts';
import type { GestureProperties } from '../../../modules/controller/GestureController.ts';
import type { Operation } from '../../../modules/operationsOf.ts';

/** What an application and a chart's manifest set up for the interaction. */
export interface InteractionProperties extends PropertyTree {
  selectability: {
    /** "inclusive", "exclusive", "multiple", "single" or "none", in any case. */
    mode?: string | null;
    plotStdSelection?: boolean;
    plotLassoSelection?: boolean;
    axisLabelSelection?: boolean;
    legendSelection?: boolean;
    lassoWithCtrlKey?: boolean;
  };
  /** A click beside everything that selects leaves the selection as it is. */
  holdSelection?: boolean;
  supportLassoEvent?: boolean;
  enableMouseMove?: boolean;
  pan?: GestureProperties;
  /** By name functions that take the place of a step. */
  extensionPoints?: Record<string, unknown> | null;
  /**
   * More of what the interaction hears of, what it does then by the key of the trigger, and what modules
   * of the chart do by the name of the decoration. Handlers are called on the interaction.
   */
  triggers?: Record<string, Trigger> | null;
  handlers?: Record<string, Operation> | null;
  decorations?: Record<string, Operation> | null;
}

/** The events that the interaction raises. */
export type Channel =
  | 'selectData'
  | 'deselectData'
  | 'showTooltip'
  | 'hideTooltip'
  | 'lassoStart'
  | 'lassoEnd'
  | 'contextualData';
