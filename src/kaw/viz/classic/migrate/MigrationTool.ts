import type { ChartDocument } from '../../migrate/ChartDocument.ts';
import VersionTool from '../../migrate/MigrationTool.ts';
import BaseMigrator from './BaseMigrator.ts';
import Migrator12to13 from './migrator/Migrator12to13.ts';

const migrators = new Map(
  [Migrator12to13].map((model) => [model.fromVersion, BaseMigrator.factory(model)]),
);

/** Brings saved classic charts up to date, version by version. */
const MigrationTool = {
  /** A record of a version for which there is no step comes back as it is. */
  migrate<Saved extends ChartDocument | null | undefined>(record: Saved): Saved {
    let result = record as ChartDocument | null | undefined;
    let migrator = migratorFor(result);

    while (result && migrator) {
      result = migrator.migrate(result);
      migrator = migratorFor(result);
    }
    return result as Saved;
  },
};

function migratorFor(record: ChartDocument | null | undefined) {
  return record ? migrators.get(VersionTool._getVersion(record) ?? '') : undefined;
}

export default MigrationTool;
