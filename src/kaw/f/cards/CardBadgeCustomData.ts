/*
 * Keeps what a card badge shows and passes changes on to the card it belongs to. The setters
 * written out here store the new value, read the property back and compare it with what was there
 * before. Only a real difference goes to the parent, together with the badge's id, and only if
 * that parent is a card. A badge that has no card yet simply keeps its values.
 */
import '../library.ts';
import { BadgeCustomData } from '../../m/BadgeCustomData.ts';
import { declareClass } from '../../ui/base/declareClass.ts';
import type { Arguments } from '../../ui/base/declared.ts';
import { CardBase } from '../CardBase.ts';

/** A badge of a card. Its value is its text, and it tells the card of every change. */
export class CardBadgeCustomData extends BadgeCustomData {
  static {
    declareClass(this, 'kaw.f.cards.CardBadgeCustomData', {
      metadata: {
        library: 'kaw.f',
        properties: {
          icon: { type: 'kaw.ui.core.URI', defaultValue: null },
          visibilityMode: { type: 'kaw.f.CardBadgeVisibilityMode', defaultValue: 'Disappear' },
          /** An indication colour. */
          state: { type: 'string', defaultValue: 'Indication05' },
          visible: { type: 'boolean', defaultValue: true },
          /** What screen readers say for the badge. */
          announcementText: { type: 'string', defaultValue: '' },
        },
      },
    });
  }

  constructor(...args: Arguments<CardBadgeCustomData>) {
    super(...args);
  }

  /**
   * The value is reported under the name 'text', because that is what it means to the card.
   */
  override setValue(value: unknown): this {
    const former = this.getValue();
    super.setValue(value);
    return this._report('text', former, this.getValue());
  }

  override setVisible(visible: boolean | null | undefined): this {
    return this._store('visible', visible);
  }

  setIcon(icon: string | null | undefined): this {
    return this._store('icon', icon);
  }

  setState(state: string | null | undefined): this {
    return this._store('state', state);
  }

  /**
   * Reported as 'stateAnnouncementText', which differs from the name of the property it is stored
   * in.
   */
  setAnnouncementText(text: string | null | undefined): this {
    return this._store('announcementText', text, 'stateAnnouncementText');
  }

  /**
   * Reads the property on both sides of the write, so the comparison sees the stored value and not
   * the raw argument, which may be null or undefined.
   */
  _store(property: string, value: unknown, reportedName = property): this {
    const former = this.getProperty(property);
    this.setProperty(property, value, true);
    return this._report(reportedName, former, this.getProperty(property));
  }

  _report(name: string, former: unknown, current: unknown): this {
    const card = this.getParent();
    // Setting 'Indication05' over 'Indication05' stops here. The instanceof check also covers a
    // badge without a parent.
    if (current !== former && card instanceof CardBase) {
      card._updateBadgeProperty(this.getId(), name, current);
    }
    return this;
  }
}

export default CardBadgeCustomData;
