import type { DataLineRecord, GraphicRecord } from '../chartmodel/graphicRecords.ts';
import type { ExportOptions } from '../core/options.ts';
import CustomPart, { type PartMetadata } from './CustomPart.ts';
import type { ModelInfo } from './VizModelInfo.ts';
import type { RenderInfo } from './VizRenderInfo.ts';

export interface CustomInteractionTrigger {
  /** Without one the trigger can only prevent. One that a chart's own action has replaces that action. */
  id?: string;
  /** One of the `CustomInteractionEvents`. */
  event: string;
  /** Some of the `CustomInteractionTargets`. */
  targets?: readonly string[];
  excludeTargets?: readonly string[];
  /** Takes away what the chart itself does for this event on these targets. */
  preventDefault?: boolean;
}

export type TargetRecord = GraphicRecord | DataLineRecord;

export interface HandlerPayload {
  name: string;
  preventBrowserDefault(): void;
  data?: {
    /** What was hit; for a scroll, the plot's offset. */
    targets?: TargetRecord | Record<'x' | 'y', number | null | undefined>;
    /** In the chart's coordinates. */
    point?: { x: number; y: number };
    ctrlKey?: boolean;
    wheelDelta?: number;
    scale?: number;
  };
}

/** The base of the interactions, which hear the user's input and the chart's events by their triggers. */
export class BaseCustomInteraction extends CustomPart {
  static override metadata: PartMetadata = { propertyDefinition: {}, eventDefinition: [] };
  static triggers: CustomInteractionTrigger[] = [];

  readonly triggers: readonly CustomInteractionTrigger[];

  constructor(...args: ConstructorParameters<typeof CustomPart>) {
    super(...args);
    this.triggers = new.target.triggers ?? [];
  }

  /** Called for each firing of a trigger, before the chart's own handling. */
  handle(
    _triggerId: string,
    _payload: HandlerPayload,
    _vizModelInfo: ModelInfo,
    _vizRenderInfo: RenderInfo,
  ): void {}

  /** Markup that goes on top of the exported chart and its overlay. */
  exportToSVGString(_options?: ExportOptions): string | undefined {
    return '';
  }

  /** The customization puts its layer here, which lies above that of the overlay. */
  container(): HTMLElement | null | undefined {
    return null;
  }

  /** Asks for a drawing on a later turn; the requests of one turn give one. */
  reRenderVizInstance(): void {}

  destroy(): void {}
}

export default BaseCustomInteraction;
