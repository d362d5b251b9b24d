import { OptionTable } from '../../../base/config/OptionTable.ts';
import bootstrapScript from './bootstrapScript.ts';

/** Configuration from the data attributes of the script element that started the framework. */

let options: OptionTable | undefined;

const BootstrapConfigurationProvider = {
  get(key: string): unknown {
    options ??= OptionTable.read(
      Object.entries(bootstrapScript().tag?.dataset ?? {}),
      'bootstrap',
      () => true,
    );
    return options.getWithLegacy(key);
  },
};

export default BootstrapConfigurationProvider;
