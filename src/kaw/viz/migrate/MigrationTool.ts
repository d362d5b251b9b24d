import deepClone from '../../base/util/deepClone.ts';
import TypeUtils from '../framework/common/util/TypeUtils.ts';
import type { ChartDocument } from './ChartDocument.ts';
import type { MigrationStep } from './migrator/versionMigrator.ts';
import steps from './steps.ts';

/** Brings chart options and saved charts, step by step, to the layout of the present version. */

/** What a document without a version counts as. */
const ASSUMED_VERSION = '4.0.16';
/** These members hold live objects, which a copy would cut loose. */
const SHARED_MEMBERS = ['data', 'container', 'events'];
const MAX_DEPTH = 100;

const MigrationTool = {
  /**
   * A migrated copy, which has a version only if the document has one. A version for which there is
   * no step leaves the copy as it is.
   */
  migrate<Document extends ChartDocument | null | undefined>(document: Document): Document {
    if (document === null || document === undefined) {
      return document;
    }

    const hadNoVersion = document.version === undefined;
    let result = copy(document);
    let step = MigrationTool._getMigrator(
      hadNoVersion ? ASSUMED_VERSION : MigrationTool._getVersion(result),
    );
    while (step) {
      result = step.migrate(result, hadNoVersion);
      step = MigrationTool._getMigrator(MigrationTool._getVersion(result));
    }

    if (hadNoVersion) {
      delete result.version;
    }
    return result as Document;
  },

  getCurrentVersion(): string {
    return steps[steps.length - 1].toVersion;
  },

  /** A fourth part does not count. */
  _getVersion({ version }: ChartDocument): string | undefined {
    if (typeof version !== 'string') {
      return undefined;
    }
    const parts = version.split('.');
    return parts.length === 4 ? parts.slice(0, 3).join('.') : version;
  },

  /** The step that begins at the version, or that leads past it. */
  _getMigrator(version: string | undefined): MigrationStep | undefined {
    const isGreater = MigrationTool._isVersionGreaterThan;
    const next = steps.find(({ fromVersion }) => fromVersion === version);

    if (next || !version || !isGreater(MigrationTool.getCurrentVersion(), version)) {
      return next;
    }
    return steps.findLast(({ fromVersion }) => isGreater(version, fromVersion));
  },

  /** Of two versions that begin alike, the one with more parts is the greater. */
  _isVersionGreaterThan(a: string, b: string): boolean {
    const [first, second] = [a.split('.'), b.split('.')];

    for (let index = 0; index < Math.min(first.length, second.length); index++) {
      const texts = [first[index], second[index]];
      const [left, right] = texts.every(TypeUtils.isNumeric) ? texts.map(Number) : texts;
      if (left !== right) {
        return left > right;
      }
    }
    return first.length > second.length;
  },
};

function copy(document: ChartDocument): ChartDocument {
  return Object.fromEntries(
    Object.entries(document).map(([name, value]) => [
      name,
      SHARED_MEMBERS.includes(name) ? value : deepClone(value, MAX_DEPTH),
    ]),
  );
}

export default MigrationTool;
