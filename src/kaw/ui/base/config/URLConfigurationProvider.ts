import { OptionTable } from '../../../base/config/OptionTable.ts';
import Log from '../../../base/Log.ts';
import _camelize from '../../../base/strings/_camelize.ts';

/** Configuration from the query of the page's URL, for reads that accept outside sources. */

let options: OptionTable | undefined;

const URLConfigurationProvider = {
  external: true,

  get(key: string): unknown {
    options ??= readQuery();
    return options.get(key);
  },
};

function readQuery(): OptionTable {
  const table = new OptionTable();

  for (const [name, value] of new URLSearchParams(window.location?.search)) {
    const key = _camelize(name);

    if (key) {
      table.add(key, name, value);
    } else if (name.includes('kaw')) {
      Log.error(`Invalid configuration option '${name}' in url!`);
    }
  }
  return table;
}

export default URLConfigurationProvider;
