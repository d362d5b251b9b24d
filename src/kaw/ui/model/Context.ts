/**
 * A pointer into a model: an absolute path that relative bindings resolve against. Models make
 * their contexts; apart from its three flags a context never changes.
 */
import { BaseObject } from '../base/BaseObject.ts';
import { declareClass } from '../base/declareClass.ts';
import type { Message } from '../core/message/Message.ts';
import type { Model, ModelData } from './Model.ts';

export class Context extends BaseObject {
  static {
    declareClass(this, 'kaw.ui.model.Context');
  }

  declare oModel: Model;
  declare sPath: string;
  declare bForceRefresh: boolean | undefined;
  declare bPreliminary: boolean | undefined;
  declare bUpdated: boolean | undefined;

  constructor(model: Model, path: string) {
    super();
    this.oModel = model;
    this.sPath = path;
  }

  /**
   * Whether bindings must follow from the one to the other. This alone decides, never a comparison,
   * since a context may report a change of itself.
   */
  static hasChanged(oldContext?: Context | null, newContext?: Context | null): boolean {
    return oldContext !== newContext || !!newContext?.hasChanged();
  }

  getModel(): Model {
    return this.oModel;
  }

  /** The path of this context, or that of something below it. */
  getPath(relativePath?: string): string {
    if (!relativePath) {
      return this.sPath;
    }
    return this.sPath.endsWith('/') ? this.sPath + relativePath : `${this.sPath}/${relativePath}`;
  }

  getProperty(path?: string): ModelData {
    return this.oModel.getProperty(path, this);
  }

  /** Raises an error when the path is no entry of the data. */
  setProperty(path: string, value: unknown): void {
    if (!this.oModel.setProperty(path, value, this, true)) {
      throw new Error(
        `Cannot set the value ${value} for the property ${path} as the context path ${this.sPath} does not refer to an entry in the model data.`,
      );
    }
  }

  getObject(parameters?: Record<string, unknown>): ModelData;
  getObject(path?: string, parameters?: Record<string, unknown>): ModelData;
  getObject(
    path?: string | Record<string, unknown>,
    parameters?: Record<string, unknown>,
  ): ModelData {
    return path !== null && typeof path === 'object'
      ? this.oModel.getObject(undefined, this, path)
      : this.oModel.getObject(path, this, parameters);
  }

  setForceRefresh(forceRefresh: boolean): void {
    this.bForceRefresh = forceRefresh;
  }

  isRefreshForced(): boolean | undefined {
    return this.bForceRefresh;
  }

  setPreliminary(preliminary: boolean): void {
    this.bPreliminary = preliminary;
  }

  isPreliminary(): boolean | undefined {
    return this.bPreliminary;
  }

  setUpdated(updated: boolean): void {
    this.bUpdated = updated;
  }

  isUpdated(): boolean | undefined {
    return this.bUpdated;
  }

  hasChanged(): boolean {
    return false;
  }

  getMessages(): Message[] {
    return this.oModel.getMessages(this);
  }

  override toString(): string {
    return this.sPath;
  }
}
export default Context;
