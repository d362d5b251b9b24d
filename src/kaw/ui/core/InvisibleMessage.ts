/**
 * Announces to screen readers what has changed on the page: an entry was chosen, a table is up to
 * date. There is one instance, which owns two regions in the static area: one whose texts wait until
 * the user pauses, and one whose texts interrupt.
 */
import Log from '../../base/Log.ts';
import { declareClass } from '../base/declareClass.ts';
import { ManagedObject } from '../base/ManagedObject.ts';
import library, { type InvisibleMessageMode } from './library.ts';
import StaticArea from './StaticArea.ts';

const { Polite, Assertive } = library.InvisibleMessageMode;

/** Milliseconds until an announced text goes, so that nobody finds it on the page later. */
const LIFETIME = 3000;

let instance: InvisibleMessage | undefined;

export class InvisibleMessage extends ManagedObject {
  static {
    declareClass(this, 'kaw.ui.core.InvisibleMessage', { metadata: { library: 'kaw.ui.core' } });
  }

  constructor(...args: ConstructorParameters<typeof ManagedObject>) {
    super(...args);
    if (instance) {
      Log.warning(
        'This is a singleton, therefore you are not able to create another instance of this class.',
      );
      // biome-ignore lint/correctness/noConstructorReturn: there is only one
      return instance;
    }
    instance = this;
  }

  static getInstance(): InvisibleMessage {
    return instance ?? new InvisibleMessage('__invisiblemessage', {});
  }

  override init(): void {
    if (!instance && !this._insertRegions()) {
      kaw.ui.requireSync('kaw/ui/core/Core').ready(() => this._insertRegions());
    }
  }

  announce(text: string, mode?: InvisibleMessageMode): void {
    const area = getStaticArea();
    const polite = area?.querySelector('.kawUiInvisibleMessagePolite');
    const assertive = area?.querySelector('.kawUiInvisibleMessageAssertive');
    if (!polite || !assertive) {
      return;
    }

    const region = mode === Assertive ? assertive : polite;
    // a text that is there already is announced again
    region.textContent = '';
    region.textContent = text;
    if (mode !== Assertive && mode !== Polite) {
      Log.info(
        'You have entered an invalid mode. Valid values are: "Polite" and "Assertive". The framework will automatically set the mode to "Polite".',
      );
    }
    setTimeout(() => {
      if (region.textContent === text) {
        region.textContent = '';
      }
    }, LIFETIME);
  }

  getPoliteInstance(): string {
    return this._getRegion(Polite);
  }

  getAssertiveInstance(): string {
    return this._getRegion(Assertive);
  }

  _getRegion(mode: InvisibleMessageMode): string {
    const politeness = mode.toLowerCase();
    const id = this.getId(politeness);
    return `<span id="${id}" data-kaw-ui="${id}" class="kawUiInvisibleMessage${mode}" role="status" aria-live="${politeness}"></span>`;
  }

  /** Answers false as long as the page has no static area. */
  _insertRegions(): boolean {
    const markup = this.getPoliteInstance() + this.getAssertiveInstance();
    const area = getStaticArea();
    area?.insertAdjacentHTML('beforeend', markup);
    return !!area;
  }
}
export default InvisibleMessage;

function getStaticArea(): HTMLElement | undefined {
  try {
    return StaticArea.getDomRef();
  } catch {
    // the page is still being loaded
    return undefined;
  }
}
