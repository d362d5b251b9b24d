import type { PropertyTree, ScaleDefinition } from '../../core/options.ts';
import TemplateManager, { type TemplatePackage } from './TemplateManager.ts';

export interface TypeSettings {
  properties: PropertyTree | undefined;
  scales: ScaleDefinition[] | undefined;
}

/**
 * Registers a template whose settings for a chart type are worked out when somebody first reads them.
 * Most processes draw one or two of the many types.
 */
function registerLazyTemplate(
  head: Pick<TemplatePackage, 'id' | 'name' | 'css' | 'isGhost'>,
  chartTypes: Iterable<string>,
  build: (chartType: string) => TypeSettings,
): void {
  TemplateManager.register({ ...head, properties: {}, scales: {} });
  // only now: the registry copies what it is given, and would read every type
  const template = TemplateManager.get(head.id)!;

  for (const chartType of chartTypes) {
    let settings: TypeSettings | undefined;
    for (const part of ['properties', 'scales'] as const) {
      Object.defineProperty(template[part], chartType, {
        enumerable: true,
        get: () => (settings ??= build(chartType))[part],
      });
    }
  }
}

export default registerLazyTemplate;
