/*
 * Pairs a name with a function that turns a list of parameters into a renderer. Callers get the
 * renderer through generateFn, which makes a new call for each list and keeps no result.
 */
import className from '../../common/utils/className.ts';
import type { ParameterEntry } from './renderer/RendererInfoBase.ts';

export type RendererFunction = (...given: never[]) => unknown;
export type MakeRenderer = (parameters: readonly ParameterEntry[]) => RendererFunction;

/** Makes renderers of one kind out of their settings. */
export class PropFnGenerator {
  static {
    className(this, 'kaw.viz.controls.chart.adapters.PropFnGenerator');
  }

  readonly _name: string;
  readonly _fn: MakeRenderer;

  constructor(name: string, fn: MakeRenderer) {
    this._name = name;
    this._fn = fn;
  }

  getName(): string {
    return this._name;
  }

  generateFn(parameters: readonly ParameterEntry[]): RendererFunction {
    // Taken off the object first, so the function is not called with this generator as its
    // receiver.
    const { _fn: make } = this;
    return make(parameters);
  }
}
export default PropFnGenerator;
