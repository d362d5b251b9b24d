/*
 * Watches the items of a list, and measures their micro charts again whenever one has rendered or
 * the list changes its size. The watcher reports items that come and go, and their charts gain or
 * lose a delegate that schedules the measuring. destroy has to undo the size handler, the timer,
 * the watcher and the delegates.
 */
import type { List } from '../../../../m/List.ts';
import { BaseObject } from '../../../base/BaseObject.ts';
import { declareClass } from '../../../base/declareClass.ts';
import { type Change, ManagedObjectWatcher } from '../../../base/ManagedObjectWatcher.ts';
import ResizeHandler from '../../../core/ResizeHandler.ts';
import Geometry from '../../../dom/Geometry.ts';
import { ListContentItem } from '../../controls/ListContentItem.ts';

/** Keeps the micro charts of a list as wide as its narrowest, so that they can be compared. */
export class MicrochartsResizeHelper extends BaseObject {
  static {
    declareClass(this, 'kaw.ui.integration.cards.list.MicrochartsResizeHelper');
  }

  readonly #list: List;
  readonly #watcher = new ManagedObjectWatcher((change) => this.#onItemChange(change));
  /**
   * One object serves all charts, and the same reference is needed to remove it again.
   */
  readonly #delegate = { onAfterRendering: () => this.#scheduleResize() };
  #timer: ReturnType<typeof setTimeout> | undefined;
  #resizeId: string | undefined;

  constructor(list: List) {
    super();
    this.#list = list;
    this.#watcher.observe(list, { aggregations: ['items'] });
  }

  override destroy(): void {
    ResizeHandler.deregister(this.#resizeId);
    clearTimeout(this.#timer);
    this.#watcher.disconnect();
    // The watcher has stopped reporting, so the items that are still there are passed to its
    // handler as if they were removed.
    for (const child of this.#list.getItems()) {
      this.#onItemChange({ mutation: 'remove', child });
    }
    super.destroy();
  }

  #onItemChange({ mutation, child }: Pick<Change, 'mutation' | 'child'>): void {
    const chart = child instanceof ListContentItem ? child.getMicrochart() : undefined;
    if (mutation === 'insert') {
      chart?.addEventDelegate(this.#delegate);
    } else {
      chart?.removeEventDelegate(this.#delegate);
    }
  }

  #scheduleResize(): void {
    // Charts that render in one go share a single measurement, since each clears the timer of the
    // one before.
    clearTimeout(this.#timer);
    this.#timer = setTimeout(() => this.#resize(), 0);
  }

  #resize(): void {
    const blocks = [
      ...(this.#list.getDomRef()?.querySelectorAll('.kawUiIntMicrochartChart') ?? []),
    ];
    if (blocks.length === 0) {
      return;
    }
    // Registered once, at the first resize that finds a chart; a list without charts needs no
    // handler.
    this.#resizeId ??= ResizeHandler.register(this.#list, () => this.#resize());

    // A block that isn't displayed measures 0 and is left out, or it would shrink all the others.
    // Widths of 120, 0 and 90 give 90px. If none is left, Math.min() answers Infinity, and the
    // loop below gets an empty list.
    const widths = blocks.map((block) => Geometry.boxOf(block).width).filter(Boolean);
    const narrowest = Math.min(...widths);
    for (const block of widths.length > 0 ? blocks : []) {
      const inner = block.querySelector<HTMLElement>('.kawUiIntMicrochartChartInner');
      inner?.style.setProperty('max-width', `${narrowest}px`);
    }
  }
}

export default MicrochartsResizeHelper;
