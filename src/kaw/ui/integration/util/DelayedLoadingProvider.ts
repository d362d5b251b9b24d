/** The loading state of a whole card, whose placeholders may be held back for a while. */
import { declareClass } from '../../base/declareClass.ts';
import type { Arguments } from '../../base/declared.ts';
import { LoadingProvider } from './LoadingProvider.ts';

export class DelayedLoadingProvider extends LoadingProvider {
  static {
    declareClass(this, 'kaw.ui.integration.util.DelayedLoadingProvider', {
      metadata: {
        library: 'kaw.ui.integration',
        properties: { delayed: { type: 'boolean', defaultValue: false } },
      },
    });
  }

  declare _delayTimer: ReturnType<typeof setTimeout> | undefined;

  constructor(...args: Arguments<DelayedLoadingProvider>) {
    super(...args);
  }

  /** Is delayed for that many milliseconds from now, whatever was left of an earlier delay. */
  applyDelay(delay?: number): void {
    if (delay) {
      clearTimeout(this._delayTimer);
      this.setDelayed(true);
      this._delayTimer = setTimeout(() => this.setDelayed(false), delay);
    }
  }

  override exit(): void {
    clearTimeout(this._delayTimer);
  }
}

export default DelayedLoadingProvider;
