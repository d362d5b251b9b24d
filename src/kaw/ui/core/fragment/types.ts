/** The records by which fragments are described. */
import type { ObjectBindingInfo } from '../../base/bindingRecords.ts';
import type { Element } from '../Element.ts';
import type { Fragment } from '../Fragment.ts';
import type { IdScope, ProcessingMode } from '../mvc/view/types.ts';

/** A list for two controls or more. */
export type FragmentContent = Element | Element[] | undefined;

export interface FragmentSettings {
  fragmentName?: string | undefined;
  /** In place of a name: XML as a text or an element, or a definition with `createContent`. */
  fragmentContent?: unknown;
  type?: string | undefined;
  /** With one of these two, the ids in the fragment get that as their prefix. */
  id?: string | undefined;
  sId?: string | undefined;
  /** Has the handlers and formatters that the fragment names. */
  oController?: object | undefined;
  containingView?: IdScope | undefined;
  async?: boolean | undefined;
  processingMode?: ProcessingMode | undefined;
  sOwnerId?: string | undefined;
  /** For each control at the top of an XML fragment. */
  objectBindings?: Record<string, ObjectBindingInfo> | undefined;
}

export interface FragmentOptions extends FragmentSettings {
  name?: string | undefined;
  definition?: unknown;
  controller?: object | undefined;
}

export interface FragmentType {
  /** Builds the controls. Where it answers nothing, they are in `_aContent` on return. */
  init(this: Fragment, settings: FragmentSettings): PromiseLike<FragmentContent> | undefined;
  /** Answers the definition of the name. */
  load?(settings: FragmentSettings): PromiseLike<unknown>;
}

export interface CodeFragment {
  createContent(controller: object | undefined): FragmentContent | PromiseLike<FragmentContent>;
}
