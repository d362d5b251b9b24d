/** The templates of images: that of a theme under the values of a look. All controls share them. */
import registerLazyTemplate from '../../../framework/common/template/registerLazyTemplate.ts';
import TemplateManager, {
  type Template,
} from '../../../framework/common/template/TemplateManager.ts';
import type { PropertyTree } from '../../../framework/core/options.ts';
import PropertyService from '../../../vizservices/service/property/PropertyService.ts';
import Util, { type MappedValues } from '../../theming/Util.ts';

/** Values of theme parameters by name. */
export type Look = ReadonlyMap<string, string>;

/** An app has a look for each colour scheme, but may send other styles with every request. */
const KEPT = 4;

/** The latest last. */
const derived: { id: string; base: Template; look: Look }[] = [];
let count = 0;

const lookTemplates = {
  /** The id holds until other looks are asked for, so it is to be drawn with at once. */
  idOf(baseId: string, look: Look): string {
    const base = TemplateManager.get(baseId)!;
    const known = derived.find((entry) => entry.base === base && entry.look === look);
    if (known) {
      return known.id;
    }

    const id = `${baseId}#${++count}`;
    register(id, base, look);
    if (derived.push({ id, base, look }) > KEPT) {
      TemplateManager.unregister(derived.shift()!.id);
    }
    return id;
  },

  /** What the look gives a chart type that no template knows. */
  getProperties(chartType: string, look: Look): PropertyTree {
    return Util.toProperties(valuesOf(look), chartType);
  },
};

export default lookTemplates;

function valuesOf(look: Look): MappedValues {
  return Util.readValues((name) => look.get(name) || Util.lookUp(name));
}

function register(id: string, base: Template, look: Look): void {
  const values = valuesOf(look);

  registerLazyTemplate({ id, name: id, css: base.css }, Object.keys(base.properties!), (type) => ({
    properties: PropertyService.mergeProperties(
      type,
      {},
      base.props(type),
      Util.toProperties(values, type),
    ),
    scales: base.getScales(type),
  }));
}
