/** Derives the template of a theme from the engine's current one. All controls of that theme share it. */
import Log from '../../../../base/Log.ts';
import registerLazyTemplate from '../../../framework/common/template/registerLazyTemplate.ts';
import TemplateManager, {
  type Template,
} from '../../../framework/common/template/TemplateManager.ts';
import type { PropertyTree, ScaleDefinition } from '../../../framework/core/options.ts';
import mergeAlong from '../../../vizservices/service/property/mergeAlong.ts';
import PropertyService from '../../../vizservices/service/property/PropertyService.ts';
import Util from '../../theming/Util.ts';
import Defaults from '../common/helpers/DefaultPropertiesHelper.ts';
import Constants from '../common/utils/Constants.ts';
import mergeInWorker, { type WorkerClass } from './mergeInWorker.ts';
import mergeTemplateProperties, {
  type ByChartType,
  type MergeRequest,
} from './mergeTemplateProperties.ts';

const { CORE_CHART_TYPES, TEMPLATE_POSTFIX } = Constants;

const themeTemplates = {
  /**
   * Has the template registered, always later than the call. A worker merges all chart types while
   * the thread goes on; without one, each type is merged when it is first drawn.
   */
  async prepare(id: string, applicationSet: string): Promise<void> {
    await Util.loadParameters();
    const base = findBase();
    const ofWorker = await askWorker(applicationSet, base);

    // another control may have been faster
    if (!TemplateManager.isLoaded(id)) {
      const types = new Set([...CORE_CHART_TYPES, ...typesOf(base)]);
      registerLazyTemplate({ id, name: id, css: base.css }, types, (type) => {
        const properties = ofWorker?.[type] ?? mergeInThread(type, applicationSet, base);
        return { properties, scales: withoutOverruledPalette(base.getScales?.(type), properties) };
      });
    }
  },

  /** What the control lays under the properties of a chart type that no template knows. */
  getDefaults(chartType: string, applicationSet: string): PropertyTree {
    const request = toRequest([chartType], applicationSet, {});
    return mergeTemplateProperties(request, mergeAlong)[chartType]!;
  },
};

export default themeTemplates;

/** A template of the application stays the base; that of an earlier theme does not. */
function findBase(): Partial<Template> {
  const current = TemplateManager.current();
  return current.id && !current.id.includes(TEMPLATE_POSTFIX)
    ? current
    : (TemplateManager.get('standard_norva') ?? TemplateManager.get('default') ?? {});
}

function typesOf({ properties, scales }: Partial<Template>): string[] {
  return [...Object.keys(properties ?? {}), ...Object.keys(scales ?? {})];
}

async function askWorker(set: string, base: Partial<Template>): Promise<ByChartType | undefined> {
  const { Worker } = globalThis as { Worker?: unknown } as { Worker?: WorkerClass };
  try {
    return Worker && (await mergeInWorker(Worker, toRequest(CORE_CHART_TYPES, set, base)));
  } catch {
    return undefined;
  }
}

/** A chart in the colours of the base is better than none. */
function mergeInThread(
  type: string,
  set: string,
  base: Partial<Template>,
): PropertyTree | undefined {
  try {
    return CORE_CHART_TYPES.includes(type)
      ? mergeTemplateProperties(toRequest([type], set, base), mergeAlong)[type]
      : base.props?.(type);
  } catch (error) {
    Log.error(`The theme can't be applied to ${type}`, error, 'kaw.viz.zt5.controls.VizFrame');
    return base.props?.(type);
  }
}

function toRequest(
  types: readonly string[],
  applicationSet: string,
  base: Partial<Template>,
): MergeRequest {
  const collect = <Value>(read: (type: string) => Value) =>
    Object.fromEntries(types.map((type) => [type, read(type)]));

  return {
    applicationSet,
    allChartNames: types,
    allPropDefs: collect(PropertyService.getPropertiesDef),
    zarnTemplate: collect((type) => base.props?.(type)),
    defaultNorvaProps: Defaults.DEFAULT_NORVA_PROPS,
    generalProps: Defaults.GENERAL_PROPS,
    specificProps: Defaults.SPECIFIC_PROPS,
    dualNorvaProps: Defaults.NORVA_DUAL_PROPS,
    defaultFormatString: collect((type) =>
      applicationSet === 'norva' ? {} : Defaults.applyDefaultFormatString({}, type),
    ),
    allZt5Theme: collect((type) => Util.readCSSParameters(type)),
    extraProp: Defaults.getExtraProp(applicationSet),
  };
}

/** A scale goes before a property, so the base's palette has to give way to the theme's. */
function withoutOverruledPalette(
  scales: ScaleDefinition[] | undefined,
  properties: PropertyTree | undefined,
): ScaleDefinition[] | undefined {
  const { colorPalette, primaryValuesColorPalette } = properties?.plotArea ?? {};
  return colorPalette || primaryValuesColorPalette
    ? scales?.filter(({ feed, type }) => feed !== 'color' || type === 'quantize')
    : scales;
}
