/*
 * Holds a badge's value, visibility and animation as custom data, and passes changes on to the
 * parent. Each setter compares first, stores the property without a rendering, and then calls the
 * matching update method of the parent. Without a parent, or with one that lacks the method, the
 * value is just stored. For parents with BadgeEnabler, visibility is applied when the data is
 * added.
 */
import Log from '../base/Log.ts';
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { CustomData } from '../ui/core/CustomData.ts';
import type { BadgeOperations } from './BadgeEnabler.ts';
import type { BadgeAnimationType } from './library.ts';
import './library.ts';

/** The value of a control's badge. Every change goes to that control at once, without a rendering. */
export class BadgeCustomData extends CustomData {
  static {
    declareClass(this, 'kaw.m.BadgeCustomData', {
      metadata: {
        library: 'kaw.m',
        properties: {
          visible: { type: 'boolean', group: 'Appearance', defaultValue: true },
          animation: {
            type: 'kaw.m.BadgeAnimationType',
            group: 'Appearance',
            defaultValue: 'Full',
          },
        },
      },
    });
  }

  constructor(...args: Arguments<BadgeCustomData>) {
    super(...args);
  }

  override setParent(...args: Parameters<CustomData['setParent']>): this {
    const [parent] = args;
    // This only warns: the data is attached to the parent all the same.
    if (parent && !parent.isA('kaw.m.IBadge')) {
      Log.warning(
        'BadgeCustomData must be attached only to controls, which implement kaw.m.IBadge',
      );
    }
    return super.setParent(...args);
  }

  override setValue(value: unknown): this {
    // Values are compared as text, so 3 after '3' is no change, and null and undefined both become
    // the empty text.
    const text = String(value ?? '');
    if (text !== this.getValue()) {
      this.setProperty('value', text, true);
      this._getOwner()?.updateBadgeValue?.(text);
    }
    return this;
  }

  setVisible(visible: boolean | null | undefined): this {
    // A missing value counts as true, the default, so passing undefined to a visible badge does
    // nothing.
    if ((visible ?? true) !== this.getVisible()) {
      this.setProperty('visible', visible, true);
      // Reads the property back, so the owner gets a boolean even if null was passed.
      this._getOwner()?.updateBadgeVisibility?.(this.getVisible());
    }
    return this;
  }

  setAnimation(animation: BadgeAnimationType | null | undefined): this {
    if (animation !== this.getAnimation()) {
      this.setProperty('animation', animation, true);
      // The owner gets the stored animation, not the raw argument, which may be null.
      this._getOwner()?.updateBadgeAnimation?.(this.getAnimation());
    }
    return this;
  }

  /** A badge has no key. */
  override setKey(): this {
    return this;
  }

  /** Controls that draw their badges in their own way have none of the operations. */
  _getOwner(): Partial<BadgeOperations> | null {
    return this.getParent() as Partial<BadgeOperations> | null;
  }
}

export default BadgeCustomData;
