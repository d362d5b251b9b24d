import ChartViewRegistry from '../../framework/core/ChartViewRegistry.ts';
import type { Migrator } from '../ChartDocument.ts';

export interface MigrationStep extends Migrator {
  readonly fromVersion: string;
  readonly toVersion: string;
  readonly chainedMigrators: readonly Migrator[];
}

/** A step from one version to the next. Of a chart type that is not known it only raises the version. */
function versionMigrator(
  fromVersion: string,
  toVersion: string,
  ...chainedMigrators: Migrator[]
): MigrationStep {
  return {
    fromVersion,
    toVersion,
    chainedMigrators,

    migrate(document, hadNoVersion) {
      const isKnown =
        chainedMigrators.length > 0 &&
        document.type &&
        ChartViewRegistry.getBindingDefinition(document.type);
      const result = isKnown
        ? chainedMigrators.reduce(
            (current, migrator) => migrator.migrate(current, hadNoVersion),
            document,
          )
        : document;
      result.version = toVersion;
      return result;
    },
  };
}

export default versionMigrator;
