/*
 * Provides an empty element whose purpose is to carry a badge. The badge operations come from
 * `BadgeEnabler`, and `init` switches them on. Updates are not handled here but passed to the
 * parent tab, which treats them like those of its own badge.
 */
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { Control } from '../ui/core/Control.ts';
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import BadgeEnabler, { type BadgeOperations } from './BadgeEnabler.ts';
import type { IconTabFilter } from './IconTabFilter.ts';
import type { BadgeState } from './library.ts';
import getText from './shared/getText.ts';
import './library.ts';

export interface IconTabFilterExpandButtonBadge extends BadgeOperations {}

/** The badge at the arrow of a tab, which says that a tab in its list has one. */
// biome-ignore lint/suspicious/noUnsafeDeclarationMerging: BadgeEnabler adds these
export class IconTabFilterExpandButtonBadge extends Control {
  static {
    declareClass(this, 'kaw.m.IconTabFilterExpandButtonBadge', {
      metadata: { library: 'kaw.m', interfaces: ['kaw.m.IBadge'] },
      renderer: {
        apiVersion: 2,
        render(rm: RendererInterface, badge: IconTabFilterExpandButtonBadge): void {
          rm.openStart('div', badge).class('kawMITFExpandButtonBadge').openEnd().close('div');
        },
      },
    });
    // Adds the operations to the prototype while the class is being defined, so that
    // `initBadgeEnablement` is there when `init` calls it. The interface merged with the class
    // only makes them known to the type checker.
    BadgeEnabler.call(this.prototype);
  }

  constructor(...args: Arguments<IconTabFilterExpandButtonBadge>) {
    super(...args);
  }

  override init(): void {
    this.initBadgeEnablement({ style: 'Attention' });
  }

  getAriaLabelBadgeText(): string {
    return getText('ICONTABFILTER_SUB_ITEMS_BADGES');
  }

  onBadgeUpdate(value: string, state: BadgeState, badgeId: string): void {
    this.getParent<IconTabFilter>()?.onBadgeUpdate(value, state, badgeId);
  }
}

export default IconTabFilterExpandButtonBadge;
