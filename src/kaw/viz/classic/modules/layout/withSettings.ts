/** What a caller writes: a length in some unit, a function, a list. */
// biome-ignore lint/suspicious/noExplicitAny: each setting has values of its own kind
export type SettingValue = any;
export type Convert = (value: SettingValue) => number;

/** An accessor for each setting. Lengths may come in another unit, with the function that knows it. */
export type Accessors<Settings, Layout> = {
  [Name in keyof Settings]: {
    (): Settings[Name];
    (value: SettingValue, toPixels?: Convert): Layout;
  };
};

/**
 * Gives a layout an accessor for each of its settings: it reads without an argument; with one it writes
 * and answers the layout.
 */
function withSettings<Layout extends object, Settings extends object>(
  layout: Omit<Layout, keyof Settings>,
  settings: Settings,
  toSetting: (name: string, value: SettingValue, convert?: Convert) => unknown = (_name, value) =>
    value,
): Layout {
  const accessors = Object.keys(settings).map((name) => [
    name,
    (...given: [SettingValue?, Convert?]) => {
      if (given.length === 0) {
        return settings[name as keyof Settings];
      }
      Object.assign(settings, { [name]: toSetting(name, given[0], given[1]) });
      return layout;
    },
  ]);
  return Object.assign(layout, Object.fromEntries(accessors)) as Layout;
}

export default withSettings;
