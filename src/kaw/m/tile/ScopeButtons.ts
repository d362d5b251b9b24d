/** The more and the remove button of a tile that is being personalised, and what presses mean then. */
import type { Control } from '../../ui/core/Control.ts';
import type { ControlEvent } from '../../ui/events/ControlEvent.ts';
import PseudoEvents from '../../ui/events/PseudoEvents.ts';
import { Button } from '../Button.ts';
import type { GenericTileScope } from '../library.ts';
import getText from '../shared/getText.ts';

/**
 * Keeps the two buttons of a tile and turns taps and keys on it into the parameters of a press.
 * The scope of the owner decides through one table both which buttons are visible and what an
 * event may mean. The owner has to call update before it renders, since the reading of events
 * compares their target with the DOM of the buttons made there.
 */
export interface PressParameters {
  scope: GenericTileScope;
  action: 'Press' | 'Remove' | 'More';
  domRef: HTMLElement | null | undefined;
}

interface Owner extends Control {
  getScope(): GenericTileScope;
}

/**
 * Read anew from the owner's scope at each use, so a button left over from an earlier scope has no
 * effect.
 */
const OFFERS: Record<GenericTileScope, { more: boolean; remove: boolean }> = {
  Display: { more: false, remove: false },
  Actions: { more: true, remove: true },
  ActionMore: { more: true, remove: false },
  ActionRemove: { more: false, remove: true },
};

export class ScopeButtons {
  more: Button | undefined;
  remove: Button | undefined;
  private readonly owner: Owner;
  private readonly classPrefix: string;
  private isMoreProminent = false;

  constructor(owner: Owner, classPrefix: string) {
    this.owner = owner;
    this.classPrefix = classPrefix;
  }

  /** Before a rendering. A prominent more button looks like a button, and Tab reaches it. */
  update(isMoreProminent = false): void {
    const offers = OFFERS[this.owner.getScope()];
    // The look is fixed when the button is created, so a change discards it. The next lines make a
    // new one if the scope offers any button.
    if (isMoreProminent !== this.isMoreProminent) {
      this.isMoreProminent = isMoreProminent;
      this.more?.destroy();
      this.more = undefined;
    }
    // If one button is offered both are created, and the other is merely made invisible.
    if (offers.more || offers.remove) {
      this.more ??= this.createMore();
      this.more.setVisible(offers.more);
      this.more.setTooltip(isMoreProminent ? getText('GENERICTILE_MORE_ACTIONBUTTON_TEXT') : '');
      this.remove ??= this.create(
        'remove',
        'kaw-icon://decline',
        'kawUiSizeCompact',
        'RemoveButton',
      );
      this.remove.setVisible(offers.remove).setTooltip(getText('GENERICTILE_REMOVEBUTTON_TEXT'));
    }
  }

  destroy(): void {
    this.more?.destroy('KeepDom');
    this.remove?.destroy('KeepDom');
  }

  isOnMore({ target }: ControlEvent): boolean {
    return !!this.more?.getDomRef()?.contains(target);
  }

  /** What a tap or a select key means. Only on icon tiles is "more" an action of its own. */
  pressOf(event: ControlEvent, isIconTile = false): PressParameters {
    const scope = this.owner.getScope();
    // Removal is checked first, so in the scope Actions a tap on the remove button is never taken
    // for a press of the tile.
    if (OFFERS[scope].remove && this.remove?.getDomRef()?.contains(event.target)) {
      return this.removal();
    }
    if (!OFFERS[scope].more) {
      return { scope, action: 'Press', domRef: this.owner.getDomRef() };
    }
    // In the scope Actions, a tap on the more button gives 'More' on an icon tile and 'Press' on
    // others. The DOM reference is the more button in either case, even if the tap was elsewhere
    // on the tile.
    const action = isIconTile && this.isOnMore(event) ? 'More' : 'Press';
    return { scope, action, domRef: this.more?.getDomRef() };
  }

  /** What a key that comes up means, if anything. */
  pressOfKey(event: ControlEvent, isIconTile = false): PressParameters | undefined {
    const { kawselect, kawdelete, kawbackspace } = PseudoEvents.events;
    // A select key goes through pressOf, so on the remove button it means removal. The erasing
    // keys mean removal wherever the event's target is, provided that the scope offers it.
    if (kawselect.fnCheck(event)) {
      return this.pressOf(event, isIconTile);
    }
    const erases = kawdelete.fnCheck(event) || kawbackspace.fnCheck(event);
    return erases && OFFERS[this.owner.getScope()].remove ? this.removal() : undefined;
  }

  private removal(): PressParameters {
    const domRef = this.remove?.getPopupAnchorDomRef();
    return { scope: this.owner.getScope(), action: 'Remove', domRef };
  }

  private createMore(): Button {
    const button = this.create('more', 'kaw-icon://overflow', 'kawMPointer', 'MoreIcon');
    if (!this.isMoreProminent) {
      return button.setType('Unstyled');
    }
    // Reverses what create has set, so that Tab stops here.
    button._bExcludeFromTabChain = false;
    button.ontouchstart = () => this.owner.getDomRef()?.blur();
    return button.setType('Transparent').addStyleClass(`${this.classPrefix}ActionMoreButton`);
  }

  /**
   * The parent is set without an aggregation name, so the fields of this class are what update and
   * destroy use to reach the buttons.
   */
  private create(action: string, icon: string, commonClass: string, ownClass: string): Button {
    const button = new Button(this.owner.getId(`action-${action}`), { icon });
    button._bExcludeFromTabChain = true;
    button.addStyleClass(`${commonClass} ${this.classPrefix}${ownClass}`);
    return button.setParent(this.owner, null, true);
  }
}

export default ScopeButtons;
