/** What a button makes of its badge: the range of the numbers shown, and words for screen readers. */
import Log from '../../base/Log.ts';
import ControlBehavior from '../../ui/core/ControlBehavior.ts';
import { InvisibleText } from '../../ui/core/InvisibleText.ts';
import type { Button } from '../Button.ts';
import type { BadgeState } from '../library.ts';
import getText from '../shared/getText.ts';

const MIN_VALUE = 1;
const MAX_VALUE = 9999;

export class ButtonBadge {
  private readonly button: Button;
  private min = MIN_VALUE;
  private max = MAX_VALUE;
  private text: InvisibleText | undefined;
  private isShown = false;

  constructor(button: Button) {
    this.button = button;
  }

  /** The text to show, or false for what is no number. A number below the minimum hides the badge. */
  format(value: string): string | false {
    const number = Number.parseInt(value, 10);
    if (Number.isNaN(number)) {
      return false;
    }
    this.button.getBadgeCustomData()?.setVisible(number >= this.min);
    if (number > this.max && !value.includes('+')) {
      return this.max < 1000 ? `${this.max}+` : '999+';
    }
    return value;
  }

  setMin(value: number): void {
    if (value >= MIN_VALUE && value <= this.max && Number(value) !== this.min) {
      this.min = Number(value);
      this.format(this.button.getBadgeCustomData()?.getValue() ?? '');
      this.button.invalidate();
    } else {
      Log.warning(
        `minValue is not valid (it is is less than minimum allowed badge value [${MIN_VALUE}] or greater than maximum badge value [${this.max}])`,
      );
    }
  }

  setMax(value: number): void {
    if (value <= MAX_VALUE && value >= this.min && Number(value) !== this.max) {
      this.max = Number(value);
      this.button.invalidate();
    } else {
      Log.warning(
        `maxValue is not valid (it is is greater than than maximum allowed badge value [${MAX_VALUE}] or less than minimum badge value [${this.min}])`,
      );
    }
  }

  /** The id of the text that describes the badge; empty while there is nothing to describe. */
  getTextId(): string {
    return this.isShown && this.text ? this.text.getId() : '';
  }

  onUpdate(value: string, state: BadgeState): void {
    this.text ??= new InvisibleText(this.button.getId('badgeText')).toStatic();
    this.text.setText(describe(value.trim()));

    this.isShown = value !== '' && state !== 'Disappear';
    this.updateReference(this.text.getId());
  }

  destroy(): void {
    this.text?.destroy();
  }

  /** In place: a rendering would cut the badge's animation short. */
  private updateReference(textId: string): void {
    const root = ControlBehavior.isAccessibilityEnabled() ? this.button.getDomRef() : null;
    const others = root
      ?.getAttribute('aria-describedby')
      ?.split(' ')
      .filter((id) => id !== textId);
    const ids = [...(others ?? []), this.getTextId()].join(' ').trim();
    if (ids) {
      root?.setAttribute('aria-describedby', ids);
    } else {
      root?.removeAttribute('aria-describedby');
    }
  }
}

function describe(value: string): string {
  if (value.includes('+')) {
    return getText('BUTTON_BADGE_MORE_THAN_ITEMS', value.split('+')[0]);
  }
  return (
    value && getText(value === '1' ? 'BUTTON_BADGE_ONE_ITEM' : 'BUTTON_BADGE_MANY_ITEMS', value)
  );
}

export default ButtonBadge;
