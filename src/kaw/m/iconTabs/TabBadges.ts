/*
 * Carries the news of a tab's badge to whatever stands in for that tab: the tab above it, the
 * overflow button that hides it, and its row in a list. A badge change enters through `onUpdate`,
 * which corrects the label, has those owners recount and announces a badge that appears. Selection
 * starts a timer that later hides the badge, and that change is expected to be passed to the same
 * entry.
 */
import { InvisibleMessage } from '../../ui/core/InvisibleMessage.ts';
import { BadgeCustomData } from '../BadgeCustomData.ts';
import type { IconTabFilter } from '../IconTabFilter.ts';
import { IconTabFilterExpandButtonBadge } from '../IconTabFilterExpandButtonBadge.ts';
import type { BadgeState } from '../library.ts';
import getText from '../shared/getText.ts';
import tabTree from './tabTree.ts';

/** Milliseconds for which a selected tab keeps its badge. */
const HIDE_DELAY = 3000;

/** The badge of a tab, and the one by which it tells of badges that are out of sight behind it. */
export class TabBadges {
  private readonly tab: IconTabFilter;
  private hideTimer: number | undefined;

  constructor(tab: IconTabFilter) {
    this.tab = tab;
  }

  getExpandBadge(): IconTabFilterExpandButtonBadge {
    let badge = this.tab.getAggregation('_expandButtonBadge');
    if (!badge) {
      badge = new IconTabFilterExpandButtonBadge(this.tab.getId('expandButtonBadge'));
      this.tab.setAggregation('_expandButtonBadge', badge, true);
    }
    return badge;
  }

  /** Hears of both badges. */
  onUpdate(state: BadgeState, badgeId: string): void {
    const { tab } = this;
    const header = tab._getIconTabHeader();
    if (!header || state === 'Updated') {
      return;
    }
    this.label(badgeId, state === 'Appear');
    // News of the expand badge ends here, as does that of a copied row, so only a real tab's own
    // badge makes the owners recount.
    if (!header._bIsRendered || tab._oRealItem || badgeId !== tab.getId('badge')) {
      return;
    }

    const root = tab._getRootTab();
    const button = header._overflow.findButtonOf(root);
    // The outermost comes first, because the announcement names it. A sub-tab whose root is hidden
    // gives [button, root]; a root that stands in the strip gives an empty list and the plain
    // message.
    const owners = [button, root].filter((owner) => !!owner).filter((owner) => owner !== tab);
    for (const owner of owners) {
      owner._badges.updateExpandBadge();
    }
    if (tab._oCloneInList) {
      showBadge(tab._oCloneInList, state === 'Appear');
    }
    if (state === 'Appear') {
      this.announce(owners[0]);
    }
  }

  updateExpandBadge(): void {
    const { tab } = this;
    const side = tab._overflowSide;
    const behind = side ? tab._getIconTabHeader()?._overflow.getHidden(side) : tabTree.itemsOf(tab);
    const hasBadge = tabTree
      .flatten(behind ?? [])
      .filter(tabTree.isFilter)
      .some((each) => each.getBadgeCustomData()?.getVisible() && tabTree.isReachable(each));

    // An expand badge is not created merely to be hidden.
    if (hasBadge || tab.getAggregation('_expandButtonBadge')) {
      showBadge(this.getExpandBadge(), hasBadge);
    }
  }

  startHiding(): void {
    if (this.tab.getBadgeCustomData()?.getVisible()) {
      // A running timer is kept: selecting the tab again after two seconds still hides the badge
      // one second later.
      this.hideTimer ??= window.setTimeout(() => this.hide(), HIDE_DELAY);
    }
  }

  hide(): void {
    this.stopHiding();
    this.tab.getBadgeCustomData()?.setVisible(false);
  }

  stopHiding(): void {
    window.clearTimeout(this.hideTimer);
    this.hideTimer = undefined;
  }

  private label(badgeId: string, isShown: boolean): void {
    const element = this.tab.getDomRef();
    const ids = element?.getAttribute('aria-labelledby')?.split(' ') ?? [];
    // Taking the id out first keeps it from appearing twice; the check for an empty id covers an
    // empty attribute.
    const others = ids.filter((id) => id && id !== badgeId);
    element?.setAttribute('aria-labelledby', (isShown ? [badgeId, ...others] : others).join(' '));
  }

  /** `owner` is what the user sees in place of the tab. */
  private announce(owner: IconTabFilter | undefined): void {
    const { tab } = this;
    const text = owner
      ? getText('ICONTABFILTER_SUB_ITEM_BADGE', tab.getText(), owner.getText())
      : getText('ICONTABFILTER_BADGE_MSG', tab.getText());
    const element = (owner && tab._oCloneInList?.getDomRef()) ?? tab.getDomRef();

    element?.classList.add('kawMITBFilterBadgeMotion');
    InvisibleMessage.getInstance().announce(text, 'Assertive');
  }
}

export default TabBadges;

function showBadge(owner: IconTabFilter | IconTabFilterExpandButtonBadge, isShown: boolean): void {
  const data = owner.getBadgeCustomData();
  if (data) {
    data.setVisible(isShown);
  } else if (isShown) {
    owner.addCustomData(new BadgeCustomData());
  }
}
