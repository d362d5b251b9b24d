import { OptionTable } from '../../../base/config/OptionTable.ts';
import Log from '../../../base/Log.ts';
import _camelize from '../../../base/strings/_camelize.ts';
import bootstrapScript from './bootstrapScript.ts';

/** Configuration from the data attributes of the script element that started the framework. */

let options: OptionTable | undefined;

const BootstrapConfigurationProvider = {
  get(key: string): unknown {
    options ??= readAttributes();
    return options.getWithLegacy(key);
  },
};

function readAttributes(): OptionTable {
  const table = new OptionTable();

  for (const [name, value] of Object.entries(bootstrapScript().tag?.dataset ?? {})) {
    const key = _camelize(name);

    if (key) {
      table.add(key, name, value);
    } else {
      Log.error(`Invalid configuration option '${name}' in bootstrap!`);
    }
  }
  return table;
}

export default BootstrapConfigurationProvider;
