/** Where bundles and their modules are found. */
const bundlePaths = {
  /** The parts with one "/" between them; empty ones are left out. */
  join(...parts: (string | undefined)[]): string {
    const [first = '', ...rest] = parts.filter((part) => part !== undefined && part !== '');
    return rest.reduce<string>(
      (path, part) => `${path.replace(/\/$/, '')}/${part!.replace(/^\//, '')}`,
      first,
    );
  },

  /** The bundle "a.b.c" lies in the folder "a/b/a.b.c" of the repository. */
  addressOf(bundleId: string, repository: string): string {
    return bundlePaths.join(repository, ...bundleId.split('.').slice(0, -1), bundleId);
  },

  /** The bundle "a.b.c" is declared by the module "c-bundle". */
  declarationOf(bundleId: string): string {
    return `${bundleId.split('.').at(-1)}-bundle`;
  },

  /** Where the host's context finds the modules of a bundle that has moved into it. */
  inHost(bundleId: string): Record<string, string> {
    const modules = bundleId === 'kaw.viz.geo.all' ? GEO_MODULES : [];
    return Object.fromEntries(modules.map((id) => [id, `../../../kaw/viz/geo/all/${id}`]));
  },
};

const GEO_MODULES = [
  'all-bundle',
  'kaw.viz.geo.all',
  'resources/libs/jslinq',
  'resources/libs/dojo.has',
  'resources/libs/dojo.i18n',
  'resources/styles/esri',
  'resources/styles/map',
];

export default bundlePaths;
