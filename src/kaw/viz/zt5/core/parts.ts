import type { Element } from '../../../ui/core/Element.ts';
import type { PropertyTree } from '../../framework/core/options.ts';
import type { BaseStructuredType } from './BaseStructuredType.ts';

/** The property types below a chart, or below another of them. */
const parts = {
  /** Makes the part where there is none. That alone changes nothing of the chart. */
  getOrCreate(owner: Element, name: string): BaseStructuredType | null {
    const info = owner.getMetadata().getAggregation(name);

    if (info?.isMadeOnDemand && !owner.getAggregation(name)) {
      const PartClass = kaw.ui.requireSync<new () => BaseStructuredType>(
        info.type.replaceAll('.', '/'),
      );
      owner.setAggregation(name, new PartClass(), true);
    }
    return owner.getAggregation(name) as BaseStructuredType | null;
  },

  /** What is set below the owner, as the engine takes it. */
  optionsOf(owner: Element): PropertyTree {
    const options: PropertyTree = {};

    for (const { name, isMadeOnDemand } of Object.values(
      owner.getMetadata().getAllAggregations(),
    )) {
      const part = isMadeOnDemand && (owner.getAggregation(name) as BaseStructuredType | null);
      const given = part ? part._getOptions() : {};
      if (Object.keys(given).length > 0) {
        options[name === 'toolTip' ? 'tooltip' : name] = given;
      }
    }
    return options;
  },
};

export default parts;
