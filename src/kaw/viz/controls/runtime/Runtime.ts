import type VizModel from './VizModel.ts';

/** The charts' definitions by the ids of their controls, for as long as somebody works on them. */
export class Runtime {
  _models: Record<string, VizModel | null> = {};
  /** How many controls work on each. */
  _modelRefs: Record<string, number> = {};

  registerModel(uid: string, model: VizModel): void {
    this._models[uid] = model;
    this._modelRefs[uid] = 1;
  }

  addModelRef(uid: string): void {
    if (uid in this._modelRefs) {
      this._modelRefs[uid]++;
    }
  }

  removeModelRef(uid: string): void {
    if (uid in this._modelRefs && --this._modelRefs[uid] === 0) {
      this._models[uid] = null;
    }
  }

  /** Null after the last control has left it. */
  getModel(uid: string): VizModel | null | undefined {
    return this._models[uid];
  }
}
export default Runtime;
