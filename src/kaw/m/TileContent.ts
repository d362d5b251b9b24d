/*
 * Holds one control as the body of a tile and adjusts it to the tile around it. Before rendering
 * it lets the tile fit the content, takes over the tile's state unless it has one of its own, and
 * blocks presses while disabled. After rendering it merges the tooltips found inside into one on
 * its root. It also supplies the text that describes it to screen readers. Without a `GenericTile`
 * as parent, the steps that need the tile are skipped.
 */
import Localization from '../base/i18n/Localization.ts';
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { Control } from '../ui/core/Control.ts';
import type { EventDelegate } from '../ui/core/Element.ts';
import jQuery from '../ui/dom/jQuery.ts';
import type { ControlEvent } from '../ui/events/ControlEvent.ts';
import type { GenericTile } from './GenericTile.ts';
import getText from './shared/getText.ts';
import withoutTurns from './shared/withoutTurns.ts';
import TileContentRenderer from './TileContentRenderer.ts';
import './library.ts';

/**
 * Both methods are optional because any control can be the content; callers have to check for
 * them.
 */
interface Content extends Control {
  getAltText?(): string;
  getText?(): string;
}

/** Keeps presses from a disabled content. */
const block = (event: ControlEvent) => event.stopImmediatePropagation(true);
/**
 * One shared object, so that `removeDelegate` is given the very delegate that was added.
 */
const blocker: EventDelegate = { ontap: block, onclick: block, onkawselect: block };

/** The body of a tile: one control, with a unit, a footer and a priority. */
export class TileContent extends Control {
  static {
    declareClass(this, 'kaw.m.TileContent', {
      metadata: {
        library: 'kaw.m',
        properties: {
          footer: { type: 'string', defaultValue: '' },
          unit: { type: 'string', defaultValue: '' },
          priority: { type: 'kaw.m.Priority', defaultValue: 'None' },
          priorityText: { type: 'string', defaultValue: '' },
          state: { type: 'kaw.m.LoadState', defaultValue: 'Loaded' },
          disabled: { type: 'boolean', defaultValue: false },
        },
        defaultAggregation: 'content',
        aggregations: { content: { type: 'kaw.ui.core.Control', multiple: false, bindable: true } },
      },
      renderer: TileContentRenderer,
    });
  }

  /** It has once taken its tile's state, and does so ever after. */
  declare _bStateSetManually: boolean;
  /**
   * Set once in `init` and then kept across renderings until `setRenderFooter` changes it.
   */
  declare _bRenderFooter: boolean;
  declare _bRenderContent: boolean;
  /** The control that is blocked now. */
  declare _blocked: Control | null | undefined;

  constructor(...args: Arguments<TileContent>) {
    super(...args);
  }

  override init(): void {
    this._bRenderFooter = true;
  }

  /** For a tile that has no room for it. */
  setRenderFooter(isRendered: boolean): this {
    this._bRenderFooter = isRendered;
    return this;
  }

  /** The same for the control in it, whose own `visible` stays the application's. */
  setRenderContent(isRendered: boolean): this {
    // Lasts only until the next `onBeforeRendering`, which sets it back to true before calling
    // `_fitContent`. To affect the coming output, the call has to be made after that reset.
    this._bRenderContent = isRendered;
    return this;
  }

  /**
   * Joins the parts that are not empty with line breaks: own text "Sales", unit "EUR" and footer
   * "Today" give three lines. A hidden content adds nothing. Its shown text is read only if its
   * own description is `undefined`; an empty string counts as an answer.
   */
  getAltText(): string {
    const priority = this.getPriority() === 'None' ? '' : this.getPriorityText();
    const content: Content | null | undefined = this.getContent();
    const shown = content?.getVisible() ? content : undefined;
    const own = shown?.getAltText ? shown.getAltText() : shown?.getTooltip_AsString();
    const lines = [
      priority + (own ?? ''),
      shown && own === undefined && this._readContent(shown),
      this.getUnit(),
      this.getFooter(),
    ];
    return lines.filter(Boolean).join('\n');
  }

  override onBeforeRendering(): void {
    const tile = this._getTile();
    this._bRenderContent = true;
    tile?._fitContent(this);

    const tileState = tile?.getState();
    // True for a state that was set here before the first rendering. The flag is needed because
    // `setState` below makes the property non-initial: after taking "Loading" from the tile, the
    // next rendering would otherwise mistake it for an own state and stop following.
    const keepsOwn = !this.isPropertyInitial('state') && !this._bStateSetManually;
    this._bStateSetManually ||= !keepsOwn;
    // Applies even to a content that keeps its own state, which is overwritten here.
    if (tileState === 'Failed' || tileState === 'Disabled') {
      this.setState('Loaded');
    } else if (tileState && !keepsOwn) {
      this.setState(tileState);
    }

    // Released first, because the content may have been replaced or enabled since the last
    // rendering. This also keeps the delegate from being added twice to the same control.
    this._blocked?.removeDelegate(blocker);
    this._blocked = this.getDisabled() ? this.getContent() : null;
    this._blocked?.addDelegate(blocker, true);
  }

  override onAfterRendering(): void {
    const content = this.getContent();
    const root = this.getDomRef();
    if (!content || !root) {
      return;
    }
    const tile = this._getTile();
    tile?._applyCssStyle(this);
    this._gatherTooltips(root, content.getTooltip_AsString() ?? '');
    if (tile?.isA('kaw.m.ActionTile') && content.isA('kaw.m.FormattedText')) {
      content.getDomRef()?.classList.add(...(tile.aCustomStyleClasses ?? []));
    }
  }

  /** Its part of the tile's label. */
  _getAriaAndTooltipText(): string {
    // Only a missing tooltip falls back to the alternative text; an empty one is returned as it
    // is.
    return this.getTooltip_AsString() ?? this.getAltText();
  }

  _getFooterText(): string {
    const parts = [this.getUnit(), this.getFooter()].map(withoutTurns);
    // With both parts, the text pattern joins them, and right-to-left passes them in reverse:
    // "EUR", "Today" becomes "Today", "EUR". With one part, the `join` below returns it alone;
    // with none, an empty string.
    if (parts.every(Boolean)) {
      return getText(
        'TILECONTENT_FOOTER_TEXT',
        ...(Localization.getRTL() ? parts.reverse() : parts),
      );
    }
    return parts.join('');
  }

  _getTile(): GenericTile | undefined {
    const parent = this.getParent<GenericTile>();
    return parent?.isA('kaw.m.GenericTile') ? parent : undefined;
  }

  /** What a content without a text of its own for screen readers shows, in tiles for actions. */
  _readContent(content: Content): string | null | undefined {
    const tile = this._getTile();
    const isActionMode = tile?.getMode() === 'ActionMode';
    if (tile?.isA('kaw.m.ActionTile') || (isActionMode && content.isA('kaw.m.FormattedText'))) {
      // Read from the rendered element, so there is nothing to return before the first rendering.
      return content.getDomRef()?.textContent;
    }
    return isActionMode && content.isA('kaw.m.Text') ? content.getText?.() : undefined;
  }

  /** One tooltip for the whole, in place of those of its parts. */
  _gatherTooltips(root: HTMLElement, contentTooltip: string): void {
    const titled = Array.from(root.querySelectorAll<HTMLElement>('[title]'));
    // Titles equal to the content's tooltip are dropped, as it already leads the text. With root
    // "Tile", content "Chart", inner titles "Chart" and "Zoom" and footer "EUR", the root ends up
    // with the lines "Tile", "Chart Zoom" and "EUR".
    const inner = titled
      .map((element) => element.title)
      .filter((title) => title !== contentTooltip);
    const text = [contentTooltip, ...inner].join(' ').trim();
    if (text) {
      const own = root.title === contentTooltip ? '' : root.title;
      root.title = [own, text, this._getFooterText()].filter((line) => line.trim()).join('\n');
    }
    // Has to come after the titles are collected, since it removes them from all descendants,
    // along with `mouseenter` handlers bound through jQuery.
    jQuery(root).find('*').removeAttr('title').off('mouseenter');
  }
}
export default TileContent;
