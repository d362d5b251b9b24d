/**
 * Keeps the labels and tooltips in the document of a generic tile. Under the mouse the tile has one
 * tooltip in place of those of its parts: its own, else the texts that are cut off.
 */
import ControlBehavior from '../../ui/core/ControlBehavior.ts';
import Geometry from '../../ui/dom/Geometry.ts';
import jQuery from '../../ui/dom/jQuery.ts';
import type { GenericTile } from '../GenericTile.ts';
import getText from '../shared/getText.ts';
import tileTexts from './tileTexts.ts';

/** These keep their labels, and are there only while the tile is being personalised. */
const SCOPE_BUTTONS = '.kawMGTRemoveButton, .kawMGTActionMoreButton';

export class TileLabels {
  private readonly tile: GenericTile;

  constructor(tile: GenericTile) {
    this.tile = tile;
    tile.attachBrowserEvent('mouseenter', () => this.showTooltip());
    tile.attachBrowserEvent('mouseleave', () => tile.getDomRef()?.removeAttribute('title'));
  }

  onRendered(): void {
    const { tile } = this;
    const more = tile._scopeButtons.more?.getDomRef();
    // what a formatted text says is read from the document
    if (tile.getMode() === 'ActionMode' || tile.isA('kaw.m.ActionTile')) {
      this.updateLabel();
    }
    if (more && tile._isIconModeOfTypeTwoByHalf()) {
      this.labelMoreButton(more);
    } else if (!tile._isIconMode()) {
      more?.firstElementChild?.classList.remove('kawMBtnHoverable', 'kawMFocusable');
    }
  }

  /** A slide tile speaks for the tiles in it. */
  updateLabel(): void {
    const { tile } = this;
    if (!tile._getSlideTile()) {
      setLabel(tile.getDomRef(), tile._getAriaText());
    }
  }

  private showTooltip(): void {
    const { tile } = this;
    this.updateLabel();
    tile.$().find('*').not(SCOPE_BUTTONS).removeAttr('aria-label title').off('mouseenter');

    const cutOff = [
      this.isHeaderCutOff() && tile.getHeader(),
      overflows(tile.getDomRef('subHdr-text') ?? tile.getDomRef('subTitle')) && tile.getSubheader(),
    ];
    const tooltip = tile.getTooltip_AsString() ?? cutOff.filter(Boolean).join('\n');
    if (tooltip) {
      tile.getDomRef()?.setAttribute('title', tooltip);
    }
  }

  private isHeaderCutOff(): boolean {
    const { tile } = this;
    const { title } = tile._parts;
    const inner = title.getDomRef('inner');
    if (!inner) {
      // a single line
      return overflows(title.getDomRef() ?? tile.getDomRef('hdr-text'));
    }
    const room = title.getClampHeight(inner);
    return room > 0 && room < inner.scrollHeight;
  }

  private labelMoreButton(button: HTMLElement): void {
    setLabel(button, tileTexts.moreButtonLabel(this.tile));
    jQuery(button)
      .removeAttr('title aria-describedby')
      .off('.tileTooltip')
      .on('mouseenter.tileTooltip', () => {
        button.title = getText('GENERICTILE_MORE_ACTIONBUTTON_TEXT');
      })
      .on('mouseleave.tileTooltip', () => button.removeAttribute('title'));
  }
}

function setLabel(element: HTMLElement | null, label: string): void {
  if (ControlBehavior.isAccessibilityEnabled()) {
    element?.setAttribute('aria-label', label);
  }
}

function overflows(element: HTMLElement | null): boolean {
  const width = element ? Math.ceil(Geometry.boxOf(element).width) : 0;
  return !!element && width > 0 && width < element.scrollWidth;
}

export default TileLabels;
