/** What the steps of turning XML into controls hand to each other. */
import type { ManagedObject } from '../../base/ManagedObject.ts';
import type { ExtensionPointEntry } from '../ExtensionPoint.ts';
import type { IdScope, ProcessingMode } from '../mvc/view/types.ts';

/** The XML view or the fragment whose definition is read. */
export interface Container extends ManagedObject, IdScope {
  _sOwnerId: string | undefined;
  _sFragmentName?: string | undefined;
  _oContainingView?: IdScope | undefined;
  _sProcessingMode?: ProcessingMode | undefined;
}

/** The modules that `require` attributes have named, by their local names. */
export type Locals = Record<string, unknown>;

export interface ParseConfiguration {
  /** By default, the settings preprocessor of the containing view holds. */
  fnRunWithPreprocessor?<Result>(callback: () => Result): Result;
  locals?: Locals | undefined;
}

/** A call of the render manager. */
export type RenderCall = [
  operation:
    | 'openStart'
    | 'voidStart'
    | 'attr'
    | 'class'
    | 'style'
    | 'openEnd'
    | 'voidEnd'
    | 'text'
    | 'close',
  args: unknown[],
];

export type ParsedEntry = ManagedObject | RenderCall;

/** What an element gives. An extension point that a provider will fill gives its entry. */
export type Outcome = ParsedEntry | ExtensionPointEntry;

export interface ControlClass {
  new (settings: object): ManagedObject;
  getMetadata: typeof ManagedObject.getMetadata;
  prototype: ManagedObject;
}
