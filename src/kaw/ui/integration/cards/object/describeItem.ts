import isSafeUrl from '../../../../base/security/isSafeUrl.ts';
import isPlainObject from '../../../../base/util/isPlainObject.ts';
import type { StaticConfiguration } from '../../manifest.ts';
import BindingHelper from '../../util/BindingHelper.ts';
import type { ObjectContent } from '../ObjectContent.ts';
import inputItems from './inputItems.ts';
import type { EntryTemplate, ObjectItem } from './sections.ts';

/** An item as the app gets it: with its values, the entries of its list, and the state of its field. */
function describeItem(item: ObjectItem, content: ObjectContent): StaticConfiguration {
  const { type = '' } = item;
  const { path, template, item: options, ...own } = item;
  const hasOptions = type === 'ComboBox' && !!options;
  const described = withSources({ ...content._resolve(own) }, content);

  if (hasOptions || type === 'ButtonGroup' || type === 'IconGroup') {
    const entry = hasOptions ? withKeyAsText(options.template) : template;
    described.items = content._lists
      .getEntryPaths(item)
      .map((entryPath) => withSources({ ...content._resolve(entry, entryPath) }, content));
  } else if (type === 'ComboBox' && Array.isArray(own.items)) {
    described.items = own.items.map((option) => content._resolve(withKeyAsText(option)));
  }
  if (type === 'link' && !isSafeUrl(described.url || described.value)) {
    described.url = '';
  }
  return Object.hasOwn(inputItems, type)
    ? { ...described, ...content._getForm().resolveControl(item) }
    : described;
}

export default describeItem;

/** The app looks for the selected key, which is a text, among those of the options. */
function withKeyAsText({ key, ...others }: EntryTemplate = {}): EntryTemplate {
  return { key: BindingHelper.formattedProperty(key, (given) => String(given ?? '')), ...others };
}

/** Gives a resolved record the addresses from which its pictures are loaded. */
function withSources(record: StaticConfiguration, content: ObjectContent): StaticConfiguration {
  for (const name of ['src', 'fallbackSrc', 'icon']) {
    const member = record[name];
    if (typeof member === 'string') {
      record[name] = content._formatSource(member);
    } else if (isPlainObject(member)) {
      record[name] = withSources({ ...member }, content);
    }
  }
  return record;
}
