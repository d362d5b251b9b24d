import requireModule from '../../base/util/requireModule.ts';

const LIBRARY = 'kaw.ui.integration';

/** Boots the framework unless it is there already, and loads the card library with its custom elements. */
async function bootstrap(): Promise<void> {
  if (!kaw.ui.require('kaw/ui/core/Core') || !kaw.ui.require('kaw/ui/core/Lib')) {
    const Core = await requireModule('kaw/ui/core/Core');
    Core.boot();
    await Core.ready();
  }
  const Lib = await requireModule('kaw/ui/core/Lib');
  const library = await Lib.load(LIBRARY);

  const extensions = library.getManifest(true)?.['kaw.zt5']?.library?.extensions;
  const modules: Record<string, string> = extensions?.[LIBRARY]?.customElements ?? {};
  await Promise.all(Object.values(modules).map((name) => requireModule(name)));
}

export default bootstrap;
