/** Preprocessors change the definition of a view, or its controls, before the view is complete. */
import future from '../../../../base/future.ts';
import Log from '../../../../base/Log.ts';
import { SyncPromise } from '../../../base/SyncPromise.ts';
import classLoading from '../../classLoading.ts';

/** What a preprocessor learns of the view. */
export interface PreprocessorInfo {
  id: string;
  name: string | undefined;
  componentId: string | undefined;
  sync: boolean;
}

/** Answers what takes the place of the source, or a promise of that. */
// biome-ignore lint/suspicious/noExplicitAny: a text, XML or JSON, by the type of the view
type Process = (source: any, info: PreprocessorInfo, settings: Record<string, unknown>) => unknown;

/** A text names a module. */
export type Preprocessor = string | Process | { process: Process };

export interface PreprocessorEntry {
  preprocessor: Preprocessor;
  /** It runs only for views that have an entry without a preprocessor. */
  _onDemand?: boolean;
  _syncSupport?: boolean | undefined;
  _settings?: Record<string, unknown> | undefined;
  [setting: string]: unknown;
}

const CLASS_NAME = 'kaw.ui.core.mvc.View';

const preprocessors = {
  /** By the type of view, then by the type of preprocessor. */
  registry: {} as Record<string, Record<string, PreprocessorEntry[]>>,

  /** The settings may stand in the place of `onDemand`. */
  register(
    type: string,
    preprocessor: Preprocessor | undefined,
    viewType: string,
    syncSupport?: boolean,
    onDemand?: boolean | Record<string, unknown>,
    settings?: Record<string, unknown>,
  ): void {
    const failure = `${CLASS_NAME}: Registration for "${type}" failed`;
    if (!preprocessor) {
      future.errorThrows(`${failure}, no preprocessor specified`);
      return;
    }
    const _onDemand = onDemand === true;
    const list = ((preprocessors.registry[viewType] ??= {})[type] ??= []);
    if (_onDemand && list.some((entry) => entry._onDemand)) {
      future.errorThrows(`${failure}, only one on-demand-preprocessor allowed`);
      return;
    }

    const _settings = typeof onDemand === 'object' ? onDemand : settings;
    list.push({ preprocessor, _onDemand, _syncSupport: syncSupport, _settings });
    Log.debug(
      `Registered ${_onDemand ? 'on-demand-' : ''}preprocessor for "${type}"${syncSupport ? ' with syncSupport' : ''}`,
      null,
      CLASS_NAME,
    );
  },

  /** The registered ones and those of one view, in the order in which they run. */
  inEffect(
    viewType: string,
    type: string,
    own: Partial<PreprocessorEntry>[] = [],
  ): PreprocessorEntry[] {
    const registered = preprocessors.registry[viewType]?.[type] ?? [];
    const onDemand = registered.filter((entry) => entry._onDemand).at(-1);
    const entries = registered.filter((entry) => !entry._onDemand).map((entry) => ({ ...entry }));

    for (const { preprocessor, ...settings } of own) {
      if (preprocessor) {
        entries.push({ ...settings, preprocessor });
      } else if (onDemand) {
        entries.unshift({ ...settings, ...onDemand });
      }
    }
    return entries;
  },

  /** Each gets what the one before has answered. Without waiting, only those run that can do so. */
  run<Source>(
    entries: PreprocessorEntry[],
    source: Source,
    info: PreprocessorInfo,
  ): SyncPromise<Source> {
    let result: SyncPromise<unknown> = SyncPromise.resolve(source);
    for (const { preprocessor, _onDemand, _syncSupport, _settings, ...own } of entries) {
      if (!info.sync || _syncSupport) {
        result = result.then((current) =>
          resolve(preprocessor, !info.sync)
            .then((found) => found.process(current, info, { ..._settings, ...own }))
            .then((changed) => changed ?? current),
        );
      }
    }
    return result as SyncPromise<Source>;
  },
};

export default preprocessors;

function resolve(preprocessor: Preprocessor, async: boolean): SyncPromise<{ process: Process }> {
  if (typeof preprocessor === 'string') {
    const loading = classLoading.load<Preprocessor>(classLoading.toPath(preprocessor), async);
    return loading.then((value) => resolve(value, async));
  }
  return SyncPromise.resolve('process' in preprocessor ? preprocessor : { process: preprocessor });
}
