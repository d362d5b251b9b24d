/** Asks the application for the items of a combo box that has none, and holds back what needs them. */
import { Timers } from '../../base/util/Timers.ts';
import type { ListBinding } from '../../ui/model/ListBinding.ts';
import type { ComboBoxBase } from '../ComboBoxBase.ts';

export interface LoadOptions {
  /** A request takes the place of a waiting one of the same name. */
  name?: string;
  busyIndicator?: boolean;
}

/** Milliseconds that loading may take before the list shows that it is busy. */
const BUSY_DELAY = 300;

export class ItemsLoading {
  isRunning = false;

  private readonly box: ComboBoxBase;
  private readonly timers = new Timers();
  private readonly waiting = new Map<string | symbol, () => void>();

  constructor(box: ComboBoxBase) {
    this.box = box;
  }

  /** Calls back at once where nothing has to be loaded. */
  request(callback: (() => void) | undefined, { name, busyIndicator = true }: LoadOptions): void {
    const { box } = this;
    box.getBinding<ListBinding>('items')?.retry();
    if (!box.hasLoadItemsEventListeners() || box.getItems().length) {
      callback?.();
      return;
    }
    if (callback) {
      this.waiting.set(name ?? Symbol(), callback);
    }
    if (busyIndicator && !this.timers.isPending('busy')) {
      this.timers.restart('busy', () => this.showBusy(true), BUSY_DELAY);
    }
    if (!this.isRunning) {
      this.isRunning = true;
      box.fireLoadItems();
    }
  }

  /** Runs once, as soon as there are items: an answer without any leaves it for the next. */
  whenFilled(name: string, action: () => void): void {
    const attempt = () => (this.box.getItems().length ? action() : this.waiting.set(name, attempt));
    this.request(attempt, { name });
  }

  /** An item was added, and others may follow in the same turn. */
  finishSoon(): void {
    if (this.isRunning || this.waiting.size) {
      this.timers.restart('finish', () => this.finish());
    }
  }

  finish(): void {
    const callbacks = [...this.waiting.values()];
    this.waiting.clear();
    this.timers.stopAll();
    this.isRunning = false;
    this.showBusy(false);
    for (const callback of callbacks) {
      callback();
    }
  }

  destroy(): void {
    this.timers.stopAll();
    this.waiting.clear();
  }

  private showBusy(isBusy: boolean): void {
    const { box } = this;
    box
      ._getList()
      ?.setBusy(isBusy)
      .setShowNoData(!isBusy && !box.getItems().length);
    if (isBusy) {
      box.getFocusDomRef()?.setAttribute('aria-busy', 'true');
    } else {
      box.getFocusDomRef()?.removeAttribute('aria-busy');
    }
  }
}

export default ItemsLoading;
