import { OptionTable } from '../../../base/config/OptionTable.ts';
import Log from '../../../base/Log.ts';
import _camelize from '../../../base/strings/_camelize.ts';

/** Configuration from the document's meta elements. */

let options: OptionTable | undefined;

const MetaConfigurationProvider = {
  get(key: string): unknown {
    options ??= readMetaElements();
    return options.get(key);
  },
};

function readMetaElements(): OptionTable {
  const table = new OptionTable();

  for (const { name, content } of window.document?.querySelectorAll('meta') ?? []) {
    const key = _camelize(name);

    if (key) {
      table.add(key, name, content);
    } else if (name.includes('kaw')) {
      Log.error(`Invalid configuration option '${name}' in meta tag!`);
    }
  }
  return table;
}

export default MetaConfigurationProvider;
