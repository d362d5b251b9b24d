import ApiTemplate from '../../../../api/env/Template.ts';
import ExtensionTemplate from '../../../../extapi/env/Template.ts';
import VizUtils from '../../../common/utils/VizUtils.ts';

const GHOST = 'incomplete_ghost';
const EMPTY = 'empty';
/** These are never the user's. */
const OWN_TEMPLATES: readonly string[] = [GHOST, EMPTY];

/**
 * All charts of the page share the present template. One that shows placeholders asks for a template of
 * its own, so that of the user is remembered until there is data.
 */
export class TemplateSwitch {
  /** Whether the last data was real, and no placeholders. */
  hasRealData = false;

  private readonly _onOther: (id: string) => void;
  private _users = 'default';
  private _pending: string | undefined;

  /** Tells when the user has chosen another template. */
  constructor(onOther: (id: string) => void) {
    this._onOther = onOther;
    ExtensionTemplate.addListener(this._follow);
  }

  destroy(): void {
    this._pending = undefined;
    ExtensionTemplate.removeListener(this._follow);
  }

  templateFor(data: unknown): string {
    const id = ApiTemplate.get();
    if (id && !OWN_TEMPLATES.includes(id)) {
      this._users = id;
    }
    this.hasRealData = !VizUtils.hasFakeData(data);
    return this.hasRealData ? this._users : GHOST;
  }

  /** Draws once the template for the data is there, unless a later chart wants another by then. */
  drawWith(data: unknown, draw: () => void): void {
    const id = this.templateFor(data);
    const drawIfPending = () => {
      if (this._pending === id) {
        draw();
      }
    };
    this._pending = id;
    // a template that cannot be had is no reason to show nothing, or the look of placeholders
    ApiTemplate.set(id, drawIfPending, () => ApiTemplate.set(EMPTY, drawIfPending));
  }

  private readonly _follow = (): void => {
    const id = ApiTemplate.get();
    if (id && !OWN_TEMPLATES.includes(id) && id !== this._users) {
      this._onOther(id);
    }
  };
}
export default TemplateSwitch;
