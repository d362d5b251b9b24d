import isEmptyObject from '../../../base/util/isEmptyObject.ts';
import isPlainObject from '../../../base/util/isPlainObject.ts';
import DataSelector, { type Selector } from '../chartmodel/DataSelector.ts';
import type { DataContext } from '../chartmodel/types.ts';
import type { PropertyTree } from '../core/options.ts';
import type BaseCustomRenderer from './BaseCustomRenderer.ts';
import CustomRendererTypes from './constants/CustomRendererTypes.ts';
import itemInfoBuilders, { type ItemConfig } from './itemInfoBuilders.ts';
import type { ModelInfo } from './VizModelInfo.ts';

export interface RendererSettings {
  /** A condition may be a list of alternatives, or be composed with "or", "and" and "not". */
  rules?: ({ dataContext?: Selector; properties?: PropertyTree } | null)[];
}

export type RenderFunction = (config?: ItemConfig) => SVGElement | null | undefined;

const MARKER = CustomRendererTypes.PLOTAREA_MARKERRENDERER;
const LINE_MARKER = 'plotArea.line.marker';

/** Turns custom renderers into the functions that a chart's components call. */
const CustomRendererUtils = {
  /** It answers nothing for an item to which no rule gives a property. Null for an unknown type. */
  getRenderFunction(
    renderer: BaseCustomRenderer,
    type: string,
    settings: RendererSettings | null | undefined,
    modelInfo: ModelInfo,
  ): RenderFunction | null {
    const buildInfo = itemInfoBuilders.get(type);
    if (!buildInfo) {
      return null;
    }
    const propertiesOf = compileRules(settings);

    return (config) => {
      const ctx = config?.ctx;
      if (!isPlainObject(ctx)) {
        return undefined;
      }
      const properties = propertiesOf(ctx);
      return isEmptyObject(properties)
        ? undefined
        : renderer.render({ ...ctx }, properties, buildInfo(config as never), modelInfo);
    };
  },

  /** Plots know one renderer of marks, so that of line markers becomes a part of it and goes first. */
  asProperties(functions: Record<string, RenderFunction>): Record<string, RenderFunction> {
    const { [LINE_MARKER]: ofLines, ...others } = functions;
    const either: RenderFunction = (config) =>
      (config && 'graphic' in config && config.graphic.d && ofLines(config)) ||
      others[MARKER]?.(config);

    return LINE_MARKER in functions ? { ...others, [MARKER]: either } : others;
  },
};

/** What the rules that select a context say together; the later has the last word. */
function compileRules(settings?: RendererSettings | null): (ctx: DataContext) => PropertyTree {
  const rules = (Array.isArray(settings?.rules) ? settings.rules : []).flatMap((rule) =>
    rule?.properties
      ? {
          selects: DataSelector._createExpr(rule.dataContext),
          entries: Object.entries(rule.properties),
        }
      : [],
  );
  return (ctx) =>
    Object.fromEntries(rules.flatMap((rule) => (rule.selects(ctx) ? rule.entries : [])));
}

export default CustomRendererUtils;
