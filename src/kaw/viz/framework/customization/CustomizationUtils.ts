import DIKernel, { type ComponentRecord } from '../../../bi/framework/kernel/DIKernel.ts';
import Logger from '../common/log/Logger.ts';
import CustomizationManager, { type CustomizationClass } from './CustomizationManager.ts';

/** A component's instance is the class, or a function without an id that makes it. */
type Offer = CustomizationClass | ((() => CustomizationClass | undefined) & { id?: undefined });

/** Finds customizations among the components that bundles have registered. */
const CustomizationUtils = {
  /** Registers and answers the first class of this id. One that can't be made costs the others nothing. */
  registerById(id: string): CustomizationClass | undefined {
    for (const component of CustomizationManager.components()) {
      const Class = tryToMake(component);

      if (Class?.id === id) {
        CustomizationManager.register(Class);
        return Class;
      }
    }
    return undefined;
  },

  getBundleVersion(id: string | null | undefined): string | null {
    return CustomizationManager.metadataOf(id)?.framework?.bundleVersion ?? null;
  },

  /** Whether the customization serves exactly this type. It is registered at its first use. */
  isSupported(id: string, chartType: string): boolean {
    const Class = CustomizationManager.get(id) ?? CustomizationUtils.registerById(id);
    return !!Class?.chartType && Class.chartType === chartType;
  },
};

function tryToMake(component: ComponentRecord): CustomizationClass | undefined {
  try {
    return classOf(DIKernel.ofProcess().instanceOf<Offer>(component));
  } catch (error) {
    Logger.error(`The customization "${component.exportedMetadata.id}" can't be made.`, error);
    return undefined;
  }
}

/** A class whose author has given it no id has the base's empty one, and must not be called. */
function classOf(offer: Offer): CustomizationClass | undefined {
  return typeof offer === 'function' && offer.id === undefined ? offer() : offer;
}

export default CustomizationUtils;
