import requireModule from '../../../../base/util/requireModule.ts';
import type { ConfigurationSection } from '../../manifest.ts';
import type { Manifest } from '../../util/Manifest.ts';

/** By types of cards and filters in lower case. */
const MODULES = new Map([
  ['calendar', 'kaw/ui/integration/cards/CalendarContent'],
  ['component', 'kaw/ui/integration/cards/ComponentContent'],
  ['combobox', 'kaw/ui/integration/cards/filters/CardComboBoxFilter'],
  ['daterange', 'kaw/ui/integration/cards/filters/DateRangeFilter'],
]);

/**
 * The parts of a card are built within one call. Those that few cards have lie in a file of their own, which
 * comes before that. Never rejects: whoever builds the part asks again, and reports what is missing.
 */
async function loadAhead(manifest: Manifest): Promise<void> {
  const { filters } = manifest.get<ConfigurationSection>('/kaw.card/configuration') ?? {};
  const parts = [{ type: manifest.get('/kaw.card/type') }, ...Object.values(filters ?? {})];
  const names = parts.flatMap((part) => MODULES.get(String(part?.type).toLowerCase()) ?? []);

  await Promise.all(names.map((name) => requireModule(name))).catch(() =>
    kaw.ui.loader._.forgetFailures('kaw/'),
  );
}

export default loadAhead;
