/** How many avatars of a group fit into a width. Sizes in here are in rem. */
import type { AvatarSize } from '../../m/library.ts';
import Rem from '../../ui/dom/Rem.ts';
import type { AvatarGroup } from '../AvatarGroup.ts';

const WIDTHS: Record<AvatarSize, number> = { XS: 2, S: 3, M: 4, L: 5, XL: 7, Custom: 3 };

/** The share of an avatar that the next one covers, in a group that is one whole. */
const OVERLAP = 0.4;
/** Between individual avatars. */
const GAP = 0.125;

const avatarFit = {
  SIZES: Object.keys(WIDTHS),

  /** None where all fit, so that no more button is needed. */
  countBeforeMoreButton(group: AvatarGroup, pixels: number): number | undefined {
    const width = widthOf(group);
    const netWidth = group.getGroupType() === 'Group' ? width * (1 - OVERLAP) : width + GAP;
    const fitting = Math.max(0, Math.floor((pixels / Rem.toPx(1) - width) / netWidth) + 1);
    const total = group.getItems().length;
    // a button with three digits is as wide as two avatars
    const forButton = total - fitting >= 99 ? 2 : 1;
    return total > fitting ? Math.max(0, fitting - forButton) : undefined;
  },

  /** As a margin. */
  getOverlap(group: AvatarGroup): string {
    return `${Number((widthOf(group) * -OVERLAP).toFixed(4))}rem`;
  },
};

export default avatarFit;

function widthOf(group: AvatarGroup): number {
  const size = group.getAvatarDisplaySize();
  const custom = size === 'Custom' ? group.getAvatarCustomDisplaySize() : '';
  const rem = Number.parseFloat(custom) / (custom.endsWith('px') ? Rem.toPx(1) : 1);
  return rem || WIDTHS[size];
}
