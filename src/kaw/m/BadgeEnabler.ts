/**
 * Gives a class of elements a badge, which shows the value of their `BadgeCustomData`. Applied to the
 * prototype of the class, `BadgeEnabler.call(Button.prototype)`; `init` calls `initBadgeEnablement`.
 */
import type { CustomData } from '../ui/core/CustomData.ts';
import type { Element } from '../ui/core/Element.ts';
import { BadgeCustomData } from './BadgeCustomData.ts';
import { Badge, type BadgeConfig, type BadgeHooks } from './badge/Badge.ts';
import type { BadgeAnimationType } from './library.ts';

/** What the classes have after the call. */
export interface BadgeOperations {
  initBadgeEnablement(config: BadgeConfig): void;
  getBadgeCustomData(): BadgeCustomData | undefined;
  /** Answers whether the badge is visible. */
  updateBadgeValue(value: string): boolean;
  updateBadgeVisibility(visible: boolean): this;
  updateBadgeAnimation(type: BadgeAnimationType): this;
  getBadgeAnimationClass(type: BadgeAnimationType): string;
  _oBadgeConfig: BadgeConfig;
  /** Made with the first badge data: most controls never have any. */
  _badge?: Badge;
}

export type BadgeOwner = Element & BadgeOperations & BadgeHooks;

const operations = {
  initBadgeEnablement(config: BadgeConfig) {
    this._oBadgeConfig = config;
  },

  getBadgeCustomData() {
    return this.getCustomData().find((data) => data instanceof BadgeCustomData);
  },

  updateBadgeValue(value: string) {
    return this._badge?.update(value) ?? false;
  },

  updateBadgeVisibility(visible: boolean) {
    if (visible) {
      this._badge?.attach();
    } else {
      this._badge?.remove();
    }
    return this;
  },

  updateBadgeAnimation(type: BadgeAnimationType) {
    this._badge?.setAnimation(type);
    return this;
  },

  getBadgeAnimationClass(type: BadgeAnimationType) {
    return `kawMBadgeAnimationType${type}`;
  },

  addCustomData(data: CustomData) {
    return this.insertCustomData(data, Number.POSITIVE_INFINITY);
  },

  /** Badge data takes the place of the one before. */
  insertCustomData(data: CustomData, index: number) {
    if (!(data instanceof BadgeCustomData)) {
      return this.insertAggregation('customData', data, index);
    }
    const former = this.getBadgeCustomData();
    if (former) {
      this.removeAggregation('customData', former, true);
    }
    this.addAggregation('customData', data, true);
    this._badge ??= new Badge(this);
    return this.updateBadgeVisibility(data.getVisible());
  },
} satisfies Record<string, unknown> & ThisType<BadgeOwner>;

function BadgeEnabler(this: Element): void {
  Object.assign(this, operations);
}

export default BadgeEnabler;
