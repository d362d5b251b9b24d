/*
 * Draws an action sheet whose entries may be links as well as buttons. The sheet supplies the
 * filtered entries, each gets style classes by its kind, and the base renderer then writes the
 * entry and finally the cancel button.
 */
import ActionSheetRenderer from '../../../m/ActionSheetRenderer.ts';
import writeTooltip from '../../../m/shared/writeTooltip.ts';
import type { RendererInterface } from '../../../ui/core/rendering/RendererInterface.ts';
import type { LinkActionSheet } from './LinkActionSheet.ts';

const LinkActionSheetRenderer = {
  ...ActionSheetRenderer,

  render(rm: RendererInterface, sheet: LinkActionSheet): void {
    const entries = sheet._getAllButtons();
    rm.openStart('div', sheet).class('kawMActionSheet').class('kawUILinkActionSheet');
    // One entry with an icon is enough to mark the whole sheet as mixed.
    rm.class(entries.some((entry) => entry.getIcon()) ? 'kawMActionSheetMixedButtons' : '');
    writeTooltip(rm, sheet);
    rm.openEnd();
    for (const entry of entries) {
      // Comes before the entry is drawn, so that the classes are in its markup.
      entry.addStyleClass(
        entry.isA('kaw.m.Link')
          ? 'kawUILinkActionSheetLink'
          : 'kawMActionSheetButton kawUILinkActionSheetButton',
      );
      ActionSheetRenderer.renderEntry(rm, sheet, entry);
    }
    ActionSheetRenderer.renderCancelButton(rm, sheet);
    rm.close('div');
  },
};

export default LinkActionSheetRenderer;
