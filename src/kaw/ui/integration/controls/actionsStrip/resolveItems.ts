import type { ManagedObject } from '../../../base/ManagedObject.ts';
import { JSONModel } from '../../../model/json/JSONModel.ts';
import type {
  ActionsStripItem,
  ActionsStripSection,
  ActionsStripTemplate,
} from '../../manifest.ts';
import BindingHelper from '../../util/BindingHelper.ts';
import BindingResolver from '../../util/BindingResolver.ts';
import { SimpleControl } from '../../util/SimpleControl.ts';

/**
 * The items of a strip with the values that their bindings have now, in the models that the source
 * sees. Relative paths start at `path`, by default at the source's binding context.
 */
function resolveItems(
  section: ActionsStripSection,
  source: ManagedObject,
  path: string = source.getBindingContext()?.getPath() ?? '/',
): ActionsStripItem[] {
  return Array.isArray(section)
    ? BindingResolver.resolveValue(section, source, path)
    : resolveTemplate(section, source, path);
}

export default resolveItems;

/** The template finds the object that holds its list in the model "parent". */
function resolveTemplate(
  { item }: ActionsStripTemplate,
  source: ManagedObject,
  contextPath: string,
): ActionsStripItem[] {
  const { path = '', template } = item ?? {};
  const listPath = path.startsWith('/') ? path : join(contextPath, path);
  const model = source.getModel();
  const entries: unknown = model?.getProperty(listPath);
  if (!model || !template || !Array.isArray(entries) || entries.length === 0) {
    return [];
  }

  const scope = new SimpleControl();
  try {
    BindingHelper.propagateModels(source, scope);
    // not through the constructor, which takes a text for a URL to load
    const parent = new JSONModel();
    parent.setData(model.getProperty(contextPath));
    scope.setModel(parent, 'parent');
    return entries.map((_entry, index) =>
      BindingResolver.resolveValue(template, scope, join(listPath, index)),
    );
  } finally {
    scope.destroy();
  }
}

function join(path: string, step: string | number): string {
  return `${path.replace(/\/$/, '')}/${step}`;
}
