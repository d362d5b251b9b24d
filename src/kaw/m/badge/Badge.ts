/**
 * The element that shows the badge of a control. No renderer writes it: it is added after each
 * rendering, and changed in place so that its animations can run.
 */
import type { BadgeOwner } from '../BadgeEnabler.ts';
import type { BadgeAnimationType, BadgeState, BadgeStyle } from '../library.ts';
import animation from '../shared/animation.ts';

export interface BadgeConfig {
  position?: keyof typeof POSITION_CLASSES;
  /** The part of the control that holds the badge, by the suffix of its id or a selector; else the root. */
  selector?: { suffix?: string; selector?: string };
  style?: BadgeStyle;
  accentColor?: string;
  /** The owner hears of a badge also while it is not in the document, to show it elsewhere. */
  reportsUnseen?: boolean;
}

/** What a control with a badge may offer. */
export interface BadgeHooks {
  /** The text to show for a value; false for none. */
  badgeValueFormatter?(value: string): string | false;
  onBadgeUpdate?(value: string, state: BadgeState, badgeId: string): void;
  getAriaLabelBadgeText?(): string;
}

const POSITION_CLASSES = {
  topLeft: 'kawMBadgeTopLeft',
  topRight: 'kawMBadgeTopRight',
  inline: 'kawMBadgeInline',
};

const ADD = 'kawMBadgeAnimationAdd';
const UPDATE = 'kawMBadgeAnimationUpdate';
const REMOVE = 'kawMBadgeAnimationRemove';

export class Badge {
  private readonly owner: BadgeOwner;
  private element: HTMLElement | undefined;
  private isAttached = false;
  private animationClass = '';
  private stopHiding: (() => void) | undefined;

  constructor(owner: BadgeOwner) {
    this.owner = owner;
    owner.addDelegate({
      onBeforeRendering: () => this.discard(),
      onAfterRendering: () => this.attach(),
    });
  }

  /** Shows the badge, if it is visible and its control is in the document. */
  attach(): void {
    const data = this.owner.getBadgeCustomData();
    const container = this.findContainer();
    if (!data?.getVisible() || !container) {
      if (!data && this.isAttached) {
        this.remove();
      } else if (data?.getVisible() && this.owner._oBadgeConfig.reportsUnseen) {
        this.notify(data.getValue() ?? '', 'Appear');
      }
      return;
    }
    const value = this.format(data.getValue() ?? '');
    // the formatter may have hidden it
    if (!data.getVisible()) {
      return;
    }

    const { style = 'Default', position, accentColor } = this.owner._oBadgeConfig;
    this.discard();
    this.element = document.createElement('div');
    this.element.id = this.getId();
    this.element.classList.add('kawMBadgeIndicator', `kawMBadge${style}`, ADD);
    this.write(this.element, value);
    container.append(this.element);
    container.classList.add('kawMBadge', POSITION_CLASSES[position ?? 'topRight']);
    if (accentColor) {
      container.classList.add(`kawMBadge${accentColor}`);
    }
    this.isAttached = true;
    this.setAnimation(data.getAnimation());
    this.notify(value, 'Appear');
  }

  /** Answers whether the badge is visible. */
  update(rawValue: string): boolean {
    const value = this.format(rawValue);
    if (!this.owner.getBadgeCustomData()?.getVisible()) {
      return false;
    }
    if (this.element) {
      this.write(this.element, value);
      restart(this.element, [UPDATE], UPDATE);
    }
    this.notify(value, 'Updated');
    return true;
  }

  remove(): void {
    const { element } = this;
    if (element && this.isAttached) {
      restart(element, [UPDATE, ADD], REMOVE);
      element.removeAttribute('aria-label');
      this.stopHiding = animation.whenEnded(element, () => {
        element.style.display = 'none';
      });
    }
    this.isAttached = false;
    this.notify('', 'Disappear');
  }

  setAnimation(type: BadgeAnimationType): void {
    const classes = this.element?.parentElement?.classList;
    if (this.animationClass) {
      classes?.remove(this.animationClass);
    }
    this.animationClass = this.owner.getBadgeAnimationClass(type);
    classes?.add(this.animationClass);
  }

  /** Takes the element out of the document at once. */
  discard(): void {
    this.stopHiding?.();
    this.element?.remove();
    this.element = undefined;
  }

  private getId(): string {
    return this.owner.getId('badge');
  }

  private findContainer(): Element | null | undefined {
    const { suffix, selector } = this.owner._oBadgeConfig.selector ?? {};
    return selector
      ? this.owner.getDomRef()?.querySelector(selector)
      : this.owner.getDomRef(suffix);
  }

  private format(value: string): string {
    return (this.owner.badgeValueFormatter?.(value) ?? value) || '';
  }

  private write(element: HTMLElement, value: string): void {
    element.setAttribute('data-badge', value);
    element.setAttribute('aria-label', this.owner.getAriaLabelBadgeText?.() ?? value);
  }

  private notify(value: string, state: BadgeState): void {
    this.owner.onBadgeUpdate?.(value, state, this.getId());
  }
}

/** An animation starts only where its class was missing when styles were last worked out. */
function restart(element: HTMLElement, formerClasses: string[], name: string): void {
  element.classList.remove(...formerClasses);
  element.getBoundingClientRect();
  element.classList.add(name);
}

export default Badge;
