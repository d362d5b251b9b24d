/** The frame of a card: a header, a content and a footer, which a subclass supplies. */
import './library.ts';
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { Control } from '../ui/core/Control.ts';
import type { CustomData } from '../ui/core/CustomData.ts';
import { InvisibleText } from '../ui/core/InvisibleText.ts';
import { Lib } from '../ui/core/Lib.ts';
import type { ControlEvent } from '../ui/events/ControlEvent.ts';
import CardBaseRenderer from './CardBaseRenderer.ts';
import type { HeaderPosition } from './library.ts';

/** Custom data that the card shows as a badge. */
export interface CardBadge extends CustomData {
  getVisible(): boolean;
  setVisible(visible: boolean): unknown;
  getIcon?(): string | null;
  getState?(): string;
  getAnnouncementText?(): string;
  getVisibilityMode?(): string;
}

export abstract class CardBase extends Control {
  static {
    declareClass(this, 'kaw.f.CardBase', {
      metadata: {
        library: 'kaw.f',
        abstract: true,
        interfaces: ['kaw.f.ICard', 'kaw.m.IBadge'],
        properties: {
          width: { type: 'kaw.ui.core.CSSSize', defaultValue: '100%' },
          height: { type: 'kaw.ui.core.CSSSize', defaultValue: 'auto' },
          /** The whole card can be pressed. */
          interactive: { type: 'boolean', defaultValue: false },
          semanticRole: { type: 'kaw.f.cards.SemanticRole', defaultValue: 'Region' },
        },
        aggregations: {
          _ariaText: { type: 'kaw.ui.core.InvisibleText', multiple: false, visibility: 'hidden' },
        },
        events: { press: { parameters: { originalEvent: { type: 'object' } } } },
      },
      renderer: CardBaseRenderer,
    });
  }

  declare _gridItemRole: string | undefined;

  constructor(...args: Arguments<CardBase>) {
    super(...args);
  }

  override init(): void {
    this.setAggregation('_ariaText', new InvisibleText(this.getId('ariaText')));
    this.setRoleDescription();
  }

  abstract getCardHeader(): (Control & { getTitleId?(): string }) | null;
  abstract getCardContent(): Control | null;
  abstract getCardFooter(): Control | null;

  getCardHeaderPosition(): HeaderPosition {
    return 'Top';
  }

  /** The hidden text that says what kind of card this is; headers name it in their labels. */
  getAriaText(): InvisibleText {
    return this.getAggregation('_ariaText')!;
  }

  /** The ids of what names the card among others, separated by blanks. */
  getNameIds(): string {
    const titleId = this.getCardHeader()?.getTitleId?.();
    return [this.getAriaText().getId(), titleId].filter(Boolean).join(' ');
  }

  setRoleDescription(kind?: string): void {
    const card = Lib.getResourceBundleFor('kaw.f').getText('ARIA_ROLEDESCRIPTION_CARD');
    this.getAriaText().setText(kind ? `${kind} ${card}` : card);
  }

  /** The role that a grid gives the card as one of its items. */
  setGridItemRole(role: string | undefined): void {
    this._gridItemRole = role;
    this.invalidate();
  }

  getGridItemRole(): string | undefined {
    return this._gridItemRole;
  }

  isRoleListItem(): boolean {
    return (this._gridItemRole ?? this.getSemanticRole()).toLowerCase() === 'listitem';
  }

  /** Whether the card takes the focus as a whole. */
  isFocusStop(): boolean {
    return !!this._gridItemRole || (this.getInteractive() && this.isRoleListItem());
  }

  getBadges(): CardBadge[] {
    return this.getCustomData().filter((data): data is CardBadge =>
      data.isA('kaw.m.BadgeCustomData'),
    );
  }

  override getFocusDomRef(): HTMLElement | null {
    return (!this.isFocusStop() && this.getCardHeader()?.getFocusDomRef()) || this.getDomRef();
  }

  override ontap(event: ControlEvent): void {
    if (!event.isMarked()) {
      this._press(event);
    }
  }

  /** Who has no pointer presses the card where it takes the focus, which may be its header. */
  override onkawselect(event: ControlEvent): void {
    const isAtStop = [this.getDomRef(), this.getFocusDomRef()].includes(event.target);
    if (isAtStop && !event.isMarked() && this._press(event)) {
      event.preventDefault();
    }
  }

  override onfocusin(): void {
    for (const badge of this.getBadges()) {
      if (badge.getVisibilityMode?.() === 'Disappear') {
        badge.setVisible(false);
      }
    }
  }

  /** A badge tells that it has changed. */
  _updateBadgeProperty(_id: string, _name: string, _value: unknown): void {
    this.invalidate();
  }

  _press(event: ControlEvent): boolean {
    if (!this.getInteractive()) {
      return false;
    }
    event.setMarked();
    this.firePress({ originalEvent: event });
    return true;
  }
}

export default CardBase;
