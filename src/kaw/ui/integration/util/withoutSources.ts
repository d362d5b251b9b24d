import isPlainObject from '../../../base/util/isPlainObject.ts';

/** The members of a manifest that tell how data is fetched. They can hold logins and other secrets. */
const SOURCES = new Set([
  'actionHandlers',
  'csrfTokens',
  'data',
  'dataSources',
  'destinations',
  'headers',
  'models',
  'request',
  'services',
]);

/** A section of a manifest, at any depth without what tells how its data is fetched. Values stay whole. */
function withoutSources<Section>(section: Section): Section {
  if (Array.isArray(section)) {
    return section.map(withoutSources) as Section;
  }
  if (!isPlainObject(section)) {
    return section;
  }
  const shown = Object.entries(section).filter(([name]) => !SOURCES.has(name));
  return Object.fromEntries(
    shown.map(([name, member]) => [name, name === 'value' ? member : withoutSources(member)]),
  ) as Section;
}

export default withoutSources;
