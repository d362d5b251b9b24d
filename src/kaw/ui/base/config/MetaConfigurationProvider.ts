/*
 * Answers lookups by key from one table that the first call builds.
 */
import { OptionTable } from '../../../base/config/OptionTable.ts';

/** Configuration from the document's meta elements. */

let options: OptionTable | undefined;

const MetaConfigurationProvider = {
  get(key: string): unknown {
    // Meta elements added after that call go unnoticed.
    options ??= OptionTable.read(readMetaElements(), 'meta tag');
    return options.get(key);
  },
};

function readMetaElements(): [name: string, content: string][] {
  // Without a document, the table gets no pairs.
  const elements = window.document?.getElementsByTagName('meta') ?? [];
  return Array.from(elements, ({ name, content }) => [name, content]);
}

export default MetaConfigurationProvider;
