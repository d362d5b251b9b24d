import { OptionTable } from '../../../base/config/OptionTable.ts';

/** Configuration from the query of the page's URL, for reads that accept outside sources. */

let options: OptionTable | undefined;

const URLConfigurationProvider = {
  external: true,

  get(key: string): unknown {
    options ??= OptionTable.read(new URLSearchParams(window.location?.search), 'url');
    return options.get(key);
  },
};

export default URLConfigurationProvider;
