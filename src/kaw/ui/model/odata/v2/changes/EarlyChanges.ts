/**
 * What users have typed into forms whose entity is not there: it is on its way, or could not be read. It becomes a
 * change of the entity when that comes. Until then it stays in view, counts as pending, and no submit claims success.
 */
import Log from '../../../../../base/Log.ts';
import type { Context } from '../../../Context.ts';
import type { ODataContextBinding } from '../ODataContextBinding.ts';
import type { ODataModel } from '../ODataModel.ts';
import type { ErrorInfo } from '../requests/types.ts';
import isNotFound from './isNotFound.ts';

const COMPONENT = 'kaw.ui.model.odata.v2.ODataModel';

export class EarlyChanges {
  private readonly model: ODataModel;
  /** The values by their names, under the path on which the entity is expected. */
  private readonly changes = new Map<string, Map<string, unknown>>();
  private readonly reads = new Map<string, Promise<ErrorInfo | undefined>>();

  constructor(model: ODataModel) {
    this.model = model;
  }

  /** Asks for the entity again, unless somebody waits for it. Answers whether the context is that of one to come. */
  add(name: string, value: unknown, context: Context | null | undefined): boolean {
    if (!context?.isPreliminary() || this.model._parts.store.findKey(context.getPath())) {
      return false;
    }
    const path = context.getPath();
    this.changes.set(path, (this.changes.get(path) ?? new Map()).set(name, value));
    if (!this.findForm(path)?._isReading()) {
      this.read(path);
    }
    return true;
  }

  /** Of the entity that is expected at the path, or of one that is reached from there. */
  has(path: string | undefined): boolean {
    return [...this.changes.keys()].some((key) => key === path || key.startsWith(`${path}/`));
  }

  get(path: string, name: string): unknown {
    return this.changes.get(path)?.get(name);
  }

  getPending(): Record<string, Record<string, unknown>> {
    return Object.fromEntries(
      [...this.changes].map(([path, values]) => [path.slice(1), Object.fromEntries(values)]),
    );
  }

  /** Takes back all of them, or those at the paths. */
  reset(paths?: string[]): void {
    for (const [path, values] of this.changes) {
      for (const name of values.keys()) {
        if (!paths || paths.includes(path) || paths.includes(`${path}/${name}`)) {
          values.delete(name);
        }
      }
      if (!values.size) {
        this.changes.delete(path);
      }
    }
  }

  /** There is no entity that could take them, so that the fields are empty again. */
  giveUp(path: string): void {
    if (this.changes.has(path)) {
      Log.warning(`No record takes what was entered for '${path}'`, undefined, COMPONENT);
      this.reset([path]);
      this.model.checkUpdate();
    }
  }

  /** To be called when entities have come. */
  handOver(): void {
    for (const [path, values] of this.changes) {
      const key = this.model._parts.store.findKey(path);
      if (key) {
        this.changes.delete(path);
        for (const [name, value] of values) {
          this.model.setProperty(`/${key}/${name}`, value, undefined, true);
        }
      }
    }
  }

  /** Settles, with the failure if there is one, when it is known what becomes of the changes of the group, or of all. */
  whenRead(groupId?: string): Promise<ErrorInfo | undefined> | undefined {
    const paths = [...this.changes.keys()].filter(
      (path) => groupId === undefined || this.model._resolveGroup(path).groupId === groupId,
    );
    return paths.length
      ? Promise.all(paths.map((path) => this.read(path))).then((failures) => failures.find(Boolean))
      : undefined;
  }

  private read(path: string): Promise<ErrorInfo | undefined> {
    const { model } = this;
    const reading =
      this.reads.get(path) ??
      new Promise<ErrorInfo | undefined>((resolve) => {
        model.read(path, {
          urlParameters: model.createCustomParams(this.findForm(path)?.mParameters),
          updateAggregatedMessages: true,
          success: (data) => {
            if (!model.getKey(data)) {
              this.giveUp(path);
            }
            resolve(undefined);
          },
          error: (failure) => {
            if (isNotFound(failure)) {
              this.giveUp(path);
            }
            resolve(failure);
          },
        });
      }).finally(() => this.reads.delete(path));
    this.reads.set(path, reading);
    return reading;
  }

  private findForm(path: string): ODataContextBinding | undefined {
    return this.model
      .getBindings()
      .find(
        (binding) =>
          binding.isA('kaw.ui.model.ContextBinding') && binding.getResolvedPath() === path,
      ) as ODataContextBinding | undefined;
  }
}
export default EarlyChanges;
