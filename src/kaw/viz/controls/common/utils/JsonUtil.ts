/**
 * Keeps a pair of converters for each class name, so that classes that hold one another can be
 * saved and restored through this registry. A class must be registered before its name is used:
 * until then fromJSON gives null and toJSON an empty object.
 */
interface Converters {
  fromJSON(json: unknown): unknown;
  toJSON(value: unknown): unknown;
}

const converters = new Map<string, Converters>();

/** The saved forms of classes that hold one another, by the names of the classes. */
const JsonUtil = {
  AnalysisObjectType: 'kaw.viz.controls.common.feeds.AnalysisObject',
  HierarchyLevelObjectType: 'kaw.viz.controls.common.feeds.HierarchyLevelObject',
  MenuItemType: 'kaw.viz.controls.common.views.menu.MenuItem',
  MenuGroupType: 'kaw.viz.controls.common.views.menu.MenuGroup',

  register(type: string, fromJSON: Converters['fromJSON'], toJSON: Converters['toJSON']): void {
    // Registering a name again replaces its converters.
    converters.set(type, { fromJSON, toJSON });
  },

  fromJSON: (type: string, json: unknown): unknown => converters.get(type)?.fromJSON(json) ?? null,
  toJSON: (type: string, value: unknown): unknown => {
    const known = converters.get(type);
    return known ? known.toJSON(value) : {};
  },
};

export default JsonUtil;
