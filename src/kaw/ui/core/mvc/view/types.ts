/** What the factories and the constructors of views take. */
import type { Controller } from '../Controller.ts';
import type { View } from '../View.ts';
import type { PreprocessorEntry } from './preprocessors.ts';
import type { CacheSettings } from './xmlViewCache.ts';

/** In "SequentialLegacy", a control's faulty settings are logged and don't fail the whole. */
export type ProcessingMode = 'Sequential' | 'SequentialLegacy';

/** Beside these, the properties, aggregations and events of the view. */
export interface ViewSettings {
  id?: string | undefined;
  /** Dotted; or "module:" and the path of a view class. */
  viewName?: string | undefined;
  type?: string | undefined;
  async?: boolean | undefined;
  /** In place of a name. The factory `create` takes it as `definition`. */
  viewContent?: unknown;
  definition?: unknown;
  processingMode?: ProcessingMode | undefined;
  /** In place of the one that the view would make. It outlives the view. */
  controller?: Controller | undefined;
  /** By the type of preprocessor. */
  preprocessors?: Record<string, Partial<PreprocessorEntry> | Partial<PreprocessorEntry>[]>;
  cache?: CacheSettings | undefined;
  /** Sub-views: the markup that they stand for, and where that was found. */
  xmlNode?: Element;
  containingView?: IdScope;
  locals?: Record<string, unknown> | undefined;
  [setting: string]: unknown;
}

/** A view or a fragment, as it gives ids, handlers and an owner to the controls inside. */
export interface IdScope {
  oController?: object | undefined;
  _sOwnerId: string | undefined;
  _fnSettingsPreprocessor?: View['_fnSettingsPreprocessor'];
  fnScopedRunWithOwner?: (<Result>(callback: () => Result) => Result) | undefined;
  sViewName?: string | undefined;
  createId(localId: string): string;
}
