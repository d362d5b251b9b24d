/** Which module has the class of a view. */
import Log from '../../../../base/Log.ts';
import type { ViewSettings } from './types.ts';

const TYPES = ['XML', 'JS', 'JSON', 'HTML', 'Template'];
const TYPED = 'module:';

const viewClasses = {
  ofType(type: string | undefined): string | undefined {
    // "XML" gives "kaw/ui/core/mvc/XMLView"; a type outside the list gives undefined, which makes
    // `ofSettings` throw.
    return type && TYPES.includes(type) ? `kaw/ui/core/mvc/${type}View` : undefined;
  },

  /** The module of a typed view, which is a class of its own. */
  getModuleName({ viewName }: ViewSettings): string | undefined {
    // "module:my/app/Main" gives "my/app/Main".
    return viewName?.startsWith(TYPED) ? viewName.slice(TYPED.length) : undefined;
  },

  ofSettings(settings: ViewSettings, allowsType?: boolean): string {
    const { type } = settings;
    const typed = viewClasses.getModuleName(settings);
    // The message is only logged, as the module in the name takes precedence over the type anyway.
    // Callers that accept both pass `allowsType`.
    if (typed && type && !allowsType) {
      Log.error(
        "When using the view factory, the 'type' setting must be omitted for typed views. When embedding typed views in XML, don't use the <JSView> tag, use the <View> tag instead.",
      );
    }
    const path = typed ?? viewClasses.ofType(type);
    if (!path) {
      // Reached only when neither the name nor the type leads to a path.
      throw new Error(type ? `Unknown view type ${type} specified.` : 'No view type specified.');
    }
    return path;
  },
};

export default viewClasses;
