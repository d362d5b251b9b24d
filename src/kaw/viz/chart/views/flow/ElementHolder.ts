/*
 * Wraps an element adapter as a layout component: measuring and drawing are passed on to the
 * adapter, while the layout deals with the holder.
 */
import type Selection from '../../../framework/common/svg/Selection.ts';
import type ElementAdapter from '../../../framework/flow/ElementAdapter.ts';
import BaseComponent from '../../components/BaseComponent.ts';
import type { PreferredSize, Size } from '../../components/contracts.ts';

/** Stands for a flow's element in the chart's layout. */
export class ElementHolder extends BaseComponent {
  private readonly _adapter: ElementAdapter;
  private readonly _target: string;

  constructor(adapter: ElementAdapter, name: string, target: string) {
    super(adapter._runtime, { name });
    this._adapter = adapter;
    this._target = target;
  }

  override renderTo(): string {
    return this._target;
  }

  override getPreferredSize(available?: Size): PreferredSize {
    // An adapter that has no such method, or returns nothing from it, gets the base component's
    // preferred size.
    return this._adapter.getPreferredSize?.(available) ?? super.getPreferredSize();
  }

  override render(selection: Selection): void {
    super.render(selection);
    // The adapter draws by its own _size, so the laid-out size must be handed over before its
    // render.
    this._adapter._size = this.getSize();
    this._adapter.render(selection);
  }
}

export default ElementHolder;
