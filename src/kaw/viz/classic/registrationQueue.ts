import Log from '../../base/Log.ts';
import publishMissing from './publishMissing.ts';

/**
 * Takes chart types, modules, templates and texts from outside code that comes before the engine has
 * started. What was queued stays in the queue when the registries get it.
 */

/** What keeps the entries of one kind once the engine has started. */
export interface Registry {
  register(entry: unknown): unknown;
  unregister(id: string): unknown;
}

interface Registries {
  viz: Registry;
  module: Registry;
  template: Pick<Registry, 'register'>;
  language: Pick<Registry, 'register'>;
}

const createLists = () => ({ registerList: [] as unknown[], unregisterList: [] as unknown[] });

const queue = {
  viz: createLists(),
  module: createLists(),
  /** Templates are kept by their ids. */
  template: { ...createLists(), configMap: Object.create(null) as Record<string, unknown[]> },
  language: { registerList: [] as unknown[] },
};

let registries: Registries | undefined;

const registrationQueue = {
  viz: operationsFor('viz'),
  module: operationsFor('module'),

  /** Publishes the early interfaces where there are none. */
  install(): void {
    publishMissing('kaw.viz.extapi.manifest', {
      _queue: queue,
      Viz: registrationQueue.viz,
      Module: registrationQueue.module,
    });
    publishMissing('kaw.viz.extapi.env.Template', {
      register(template?: { id?: string }) {
        (queue.template.configMap[String(template?.id)] ??= []).push(template);
      },
    });
    publishMissing('kaw.viz.extapi.env.Language', {
      register(texts?: unknown) {
        queue.language.registerList.push(texts);
      },
    });
    publishMissing('kaw.viz.extapi.core', {});
    publishMissing('kaw.viz.api', {});
  },

  /** Hands over what has come, and from now on each chart type and module as it comes. */
  open(present: Registries): void {
    const { viz, module, template, language } = queue;
    const templates = Object.values(template.configMap).flat();
    registries = present;

    handOver(templates, (entry) => present.template.register(entry));
    handOver(language.registerList, (entry) => present.language.register(entry));
    handOver(module.registerList, (entry) => present.module.register(entry));
    handOver(viz.registerList, (entry) => present.viz.register(entry));
    handOver(viz.unregisterList, (entry) => present.viz.unregister(idOf(entry)));
    handOver(module.unregisterList, (entry) => present.module.unregister(idOf(entry)));
  },
};

function operationsFor(kind: 'viz' | 'module') {
  return {
    register(entry?: unknown): void {
      queue[kind].registerList.push(entry);
      registries?.[kind].register(entry);
    },

    unregister(entry?: unknown): void {
      queue[kind].unregisterList.push(entry);
      registries?.[kind].unregister(idOf(entry));
    },
  };
}

/** An entry that is refused costs the others nothing. */
function handOver(entries: readonly unknown[], take: (entry: unknown) => unknown): void {
  for (const entry of entries) {
    try {
      take(entry);
    } catch (error) {
      Log.error('An early registration was refused', error as Error, 'kaw.viz.classic');
    }
  }
}

/** An entry is withdrawn by itself or by its id. */
function idOf(entry: unknown): string {
  return String((entry as { id?: string } | null | undefined)?.id ?? entry);
}

export default registrationQueue;
