/** Gathers the children of one element by aggregation, for the settings of its control. */
import future from '../../../base/future.ts';
import isPlainObject from '../../../base/util/isPlainObject.ts';
import { ManagedObject, type Settings } from '../../base/ManagedObject.ts';
import type { AggregationInfo } from '../../base/metadata/AggregationInfo.ts';
import { SyncPromise } from '../../base/SyncPromise.ts';
import classLoading from '../classLoading.ts';
import type { ExtensionPointEntry } from '../ExtensionPoint.ts';
import type { Outcome } from './types.ts';

interface ExtensionProvider {
  applyExtensionPoint(entry: ExtensionPointEntry): unknown;
}

export class Children {
  private readonly settings: Settings;
  private readonly extensionPoints: ExtensionPointEntry[] = [];

  constructor(settings: Settings) {
    this.settings = settings;
  }

  add({ name, multiple }: AggregationInfo, outcome: Outcome): void {
    const given = this.settings[name];
    if (Array.isArray(outcome)) {
      return;
    }

    if (!(outcome instanceof ManagedObject)) {
      this.extensionPoints.push(Object.assign(outcome, { index: given?.length ?? 0 }));
    } else if (multiple && isPlainObject(given)) {
      // the child of a bound aggregation is its template
      refuseSecond(given.template, name);
      given.template = outcome;
      given.templateShareable ??= false;
    } else if (multiple) {
      (this.settings[name] ??= []).push(outcome);
    } else {
      refuseSecond(given instanceof ManagedObject ? given : undefined, name);
      this.settings[name] = outcome;
    }
  }

  /**
   * Lets the providers fill their extension points: the last one first, so that the indexes of the
   * others still hold. One that fails costs only its own.
   */
  extend(targetControl: ManagedObject, async: boolean): SyncPromise<unknown> {
    const applications = [...this.extensionPoints].reverse().map((entry) =>
      classLoading
        .load<ExtensionProvider>(classLoading.toPath(entry.providerClass), async)
        .then((provider) => provider.applyExtensionPoint(Object.assign(entry, { targetControl })))
        .catch((cause) => {
          const message = `The provider '${entry.providerClass}' failed at the extension point '${entry.name}'.`;
          future.errorThrows(message, { cause });
        }),
    );
    return SyncPromise.all(async ? applications : applications.filter((each) => !each.isPending()));
  }
}

export default Children;

function refuseSecond(first: ManagedObject | undefined, aggregation: string): void {
  if (first) {
    future.errorThrows(
      `The aggregation "${aggregation}" takes one element; only the last one counts.`,
    );
    first.destroy();
  }
}
